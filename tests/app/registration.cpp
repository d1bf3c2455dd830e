// Settings know factories by their positions, and an empty position is skipped in silence.

#include "procedures/ProcedureManager.h"
#include "sensors/core/SensorManager.h"
#include "support/RunningProgram.h"

using Registration = RunningProgram;

TEST_F(Registration, FillsEveryPosition) {
    const auto& sensors = context.sensorManager->getSensorFactories();
    ASSERT_EQ(sensors.size(), 8u);
    for (std::size_t i = 0; i < sensors.size(); ++i) EXPECT_TRUE(sensors[i]) << "sensor " << i;
    EXPECT_EQ(context.sensorManager->getForwarderFactoryCount(), 2u);
    EXPECT_EQ(context.procedureManager->getProcedureFactoryCount(), 5);
    for (unsigned type = 0; type < context.getChartElementFactories().size(); ++type)
        EXPECT_TRUE(context.getChartElementFactories()[type] && context.getChartElementRenderer(type))
            << type;
}
