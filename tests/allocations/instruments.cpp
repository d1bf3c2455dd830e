// Instruments whose needles and numbers change allocate nothing.

#include "bench/support.h"
#include "panels/instruments/Altimeter.h"
#include "panels/instruments/AttitudeIndicator.h"
#include "panels/instruments/Compass.h"
#include "panels/instruments/InstrumentWindow.h"
#include "panels/instruments/SpeedIndicator.h"
#include "panels/instruments/VerticalSpeedIndicator.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"

using namespace irr;

class InstrumentFrame : public InstrumentWindow {};

TEST_F(InstrumentFrame, AllocatesNothing) {
    AttitudeIndicator attitude(context);
    Altimeter altimeter(context, nullptr);
    // The compass gets a fixed 45.0 from this function, so nothing but its heading changes.
    Compass compass(context, [] { return std::optional(45.0); });
    VerticalSpeedIndicator verticalSpeed(context);
    SpeedIndicator speed(context, SpeedIndicatorFactory::getDial(nullptr));
    IPanel* const instruments[] = {&attitude, &altimeter, &compass, &verticalSpeed, &speed};

    flight.measure(Attitude_Data());
    // These references lead to the records that the sensor holds. Changing them in place gives new
    // values without new records, whose allocations would be counted too.
    auto& verticalSpeedData = flight.sensor->add(VerticalSpeed_Data(1, 1));
    auto& altitude = flight.sensor->add(Altitude_Data(1000, 1));
    auto& heading = flight.sensor->add(Heading_Data(100, 1));
    auto& airSpeed = flight.sensor->add(AirSpeed_Data(100, 1));
    // The values change before time passes and the frame is drawn, so that no frame repeats the
    // numbers of the one before. The altitude, for example, is 1003 after the three uncounted
    // frames and 1013 at the end. The attitude stays as it was measured.
    const auto drawFrame = [&] {
        ++altitude.altitude;
        ++heading.heading;
        ++verticalSpeedData.verticalSpeed;
        ++verticalSpeedData.timeStamp;
        ++airSpeed.airSpeed;
        flight.pass(0.04);
        engine::beginFrame(window.driver, 0xFF000000);
        s32 x = 0;
        // Five instruments of 160 pixels stand side by side and fill a width of 800.
        for (IPanel* instrument : instruments) {
            instrument->render({x, 0, x + 160, 160});
            x += 160;
        }
        window.driver.endScene();
    };
    for (int i = 0; i < 3; ++i) drawFrame();
    const long before = allocations;
    for (int i = 0; i < 10; ++i) drawFrame();
    EXPECT_EQ(allocations - before, 0);
}
