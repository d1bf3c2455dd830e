// The program in flight, with data coming in.

#include "app/frame.h"
#include "bench/SampleFlight.h"
#include "bench/support.h"
#include "sensors/core/ISensor.h"
#include "sensors/core/SensorManager.h"
#include "support/TestWindow.h"

TEST(PageFrame, AllocatesNothingAndOpensNoFile) {
    TestWindow window;
    SampleFlight flight(window.device);
    long own = 0, files = 0;
    const auto runFrames = [&] {
        own = files = 0;
        for (int i = 0; i < 60; ++i) {
            flight.report();
            const long ownBefore = allocations - irrlichtAllocations, filesBefore = openedFiles;
            runFrame(flight.getContext());
            own += allocations - irrlichtAllocations - ownBefore;
            files += openedFiles - filesBefore;
        }
    };
    EXPECT_GT(openedFiles, 0) << "its start";
    runFrames();
    runFrames();
    // What is shown for the first time allocates, and after a stall that may be the marks of old data.
    for (int more = 0; more < 3 && (own > 0 || files > 0); ++more) runFrames();
    EXPECT_EQ(own, 0) << "apart from those of Irrlicht's GUI elements";
    EXPECT_EQ(files, 0);
    const SensorManager& sensors = *flight.getContext().sensorManager;
    EXPECT_LT(sensors.getDataAge(ISensorData::ATTITUDE), 0.5) << "and data did come in";
}
