// All panels of a new installation, together.

#include "panels/instruments/Flight.h"
#include "support/RunningProgram.h"

class StandardPanels : public RunningProgram {
protected:
    /// Returns how many pages there are.
    int showAllPages() {
        // Counts until nextPage returns to page 0. It has to start there too, or the count would
        // be too small.
        int pages = 0;
        do {
            frame();
            tap({400, 200});
            ++pages;
            panels.nextPage();
        } while (panels.getCurrentPage() != 0);
        return pages;
    }
};

TEST_F(StandardPanels, StayWhenTheirSensorsGoAndComeBack) {
    // Works on the sensors of the running program, so its panels see what is done here.
    Flight flight(*context.sensorManager);
    const int pages = showAllPages();
    for (int round = 0; round < 2; ++round) {
        // Types for which no record can be made are skipped.
        for (int type = 0; type < ISensorData::typeCount; ++type)
            if (auto record = flight.sensors.createSensorData(static_cast<ISensorData::Type>(type)))
                flight.sensor->records[record->getType()] = std::move(record);
        flight.pass(1);
        EXPECT_EQ(showAllPages(), pages);
        flight.sensors.unload();
        EXPECT_EQ(showAllPages(), pages);
        // Has to come before the next round, which writes to flight.sensor again.
        flight.load();
        EXPECT_EQ(showAllPages(), pages);
    }
}
