// Small instruments and single values that change allocate nothing.

#include "bench/support.h"
#include "panels/info/OneSegmentPanel.h"
#include "panels/instruments/BatteryPanel.h"
#include "panels/instruments/GMeter.h"
#include "panels/instruments/InstrumentWindow.h"
#include "panels/instruments/SlipIndicator.h"
#include "panels/instruments/TestNavigation.h"
#include "panels/instruments/TurnRateIndicator.h"
#include "panels/instruments/WarningLamp.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/TurnRate_Data.h"

using namespace irr;

class SmallPanelFrame : public InstrumentWindow {};

TEST_F(SmallPanelFrame, AllocatesNothing) {
    TestNavigation navigation;
    navigation.target = L"A WAYPOINT";
    // The value is set here because drawFrame dereferences and lowers it. After 13 frames it is
    // 99987, far from running out.
    navigation.ete = 100000;
    std::vector<std::unique_ptr<IPanel>> panels;
    panels.push_back(std::make_unique<TurnRateIndicator>(context, true));
    panels.push_back(std::make_unique<GMeter>(context));
    panels.push_back(std::make_unique<SlipIndicator>(context, SlipIndicator::Look()));
    panels.push_back(std::make_unique<WarningLamp>(context, navigation, WarningLamp::DEFAULTSENSORS));
    panels.push_back(std::make_unique<BatteryPanel>(context));
    // Each type of value gets a panel of its own, so a new type below typeCount is tested without
    // a change here.
    for (int type = 0; type < SegmentValue::typeCount; ++type)
        panels.push_back(std::make_unique<OneSegmentPanel>(context, navigation, video::SColor(255, 0, 0, 128),
                                                           SegmentValue::Type(type)));

    GPS_Data fix;
    // The fix is marked as complete before it is measured, so that the panels have a position,
    // time and date to work with.
    fix.positionAvailable = fix.timeAvailable = fix.dateAvailable = true;
    flight.measure(fix);
    flight.measure(Pressure_Data(1000, true, 1));
    // As the sensor holds these records, drawFrame can change them through the references without
    // allocating new ones.
    auto& turnRate = flight.sensor->add(TurnRate_Data(1, 1));
    auto& acceleration = flight.sensor->add(Acceleration_Data(1, -9.81, 0));
    auto& altitude = flight.sensor->add(Altitude_Data(1000, 1));
    auto& heading = flight.sensor->add(Heading_Data(100, 1));
    acceleration.timeStamp = 1;
    // Each record above gets a new value in every frame, because a panel that shows the same as
    // before might skip the work that would allocate.
    const auto drawFrame = [&] {
        turnRate.turnRate += 0.1;
        acceleration.X += 0.1;
        acceleration.Y -= 0.1;
        ++altitude.altitude;
        ++heading.heading;
        --*navigation.ete;
        flight.pass(0.04);
        engine::beginFrame(window.driver, 0xFF000000);
        s32 place = 0;
        for (const auto& panel : panels) {
            // The panels stand in rows of eight, 100 pixels apart. Panel 10, for example, has its
            // corner at 10 % 8 * 100 = 200 and 10 / 8 * 100 = 100.
            const core::position2di corner(place % 8 * 100, place / 8 * 100);
            panel->render({corner, corner + core::position2di(100, 100)});
            ++place;
        }
        window.driver.endScene();
    };
    // Three frames go uncounted, for what is made when a panel is first drawn.
    for (int i = 0; i < 3; ++i) drawFrame();
    const long before = allocations;
    for (int i = 0; i < 10; ++i) drawFrame();
    EXPECT_EQ(allocations - before, 0);
}
