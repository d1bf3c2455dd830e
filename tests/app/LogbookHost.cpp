/*
 * Checks how the logbook host rates the height above ground. The test writes one terrain tile into
 * a program home, puts positions and altitudes straight into the records of the default sensor,
 * and asks the host for its answer.
 */
#include "app/LogbookHost.h"

#include <gtest/gtest.h>

#include "foundation/clock.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/Position_Data.h"
#include "shell/modalLoop.h"
#include "support/RunningProgram.h"
#include "support/terrain.h"
#include "terrain/TerrainManager.h"

TEST(LogbookHost, KnowsTheHeightOnlyOverKnownGround) {
    using enum ILogbookHost::Height;
    TestWindow window;
    const ProgramHome home;
    // The ground is 600 throughout the tile at 8/47, so 8.5/47.5 lies on it and 7.5/47.5 lies west
    // of it.
    addTerrain(getTerrainFolder(home), 8, 47, [](ChartPosition) { return 600; });
    Application context(&window.device, home.program.c_str(), true);
    const LogbookHost host(context);

    const auto isAt = [&](double longitude, double altitudeMetres, ILogbookHost::Height height) {
        ISensor& sensor = *context.sensorManager->getDefaultSensor(ISensorData::POSITION);
        dynamic_cast<Position_Data&>(*sensor.getData(ISensorData::POSITION)) = {longitude, 47.5, 0};
        dynamic_cast<Altitude_Data&>(*sensor.getData(ISensorData::ALTITUDE)).altitude = altitudeMetres;
        return updateTerrainUntil(*context.terrainManager, [&] { return host.getHeight() == height; });
    };
    // Over ground at 600, an altitude of 2000 leaves 1400 below the aircraft, but 690 leaves just
    // 90.
    EXPECT_TRUE(isAt(8.5, 2000, High));
    EXPECT_TRUE(isAt(8.5, 690, Low));
    EXPECT_TRUE(isAt(7.5, 2000, Unknown)) << "beside the only tile";
    // The altitude of 2000 stays from the last call, so High must follow once the ground is known.
    // The deadline ends the modal loop after 60 seconds if that never happens.
    const double end = getSecs() + 60;
    const auto isWaiting = [&] { return host.getHeight() == Unknown && getSecs() < end; };
    ISensor& sensor = *context.sensorManager->getDefaultSensor(ISensorData::POSITION);
    dynamic_cast<Position_Data&>(*sensor.getData(ISensorData::POSITION)).longitude = 8.5;
    EXPECT_TRUE(runModalLoop(context, {.isOpen = isWaiting}));
    EXPECT_EQ(host.getHeight(), High) << "a dialog is open";
    context.sensorManager->unload();
    EXPECT_EQ(host.getHeight(), Unknown) << "the last altitude may be from before the descent";
}
