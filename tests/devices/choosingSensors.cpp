// The way from the main menu to a sensor at work.

#include "devices/gdl90/receiver.h"
#include "foundation/clock.h"
#include "net/sockets/udp.h"
#include "sensors/core/SensorManager.h"
#include "support/RunningProgram.h"

using namespace irr;

// Plays the program from its menu. The new receiver is expected at index 1, behind the one sensor
// that is there from the start.
class ChoosingSensors : public RunningProgram {
protected:
    /// Other programs may listen to the same port, and each datagram reaches only one.
    bool receivesDatagrams() {
        const std::string heartbeat = frameFromHex("00 81 41 DBD0 0802");
        // With 5 ms a try this goes on for at least 1.5 s, and stops at the first heartbeat that
        // the receiver gets.
        for (int tries = 0; tries < 300; ++tries) {
            const OwnedSocket socket = CreateIpv4UDPSocket(false);
            SetUDPSocketTarget(socket.get(), "127.0.0.1", 4000);
            hlp_send(socket.get(), heartbeat.data(), static_cast<int>(heartbeat.size()));
            // The datagram gets time to arrive before the manager updates its sensors.
            delay(5);
            context.sensorManager->Update();
            if (context.sensorManager->getSensorInterface(1).getSensorDetails() == " connected") return true;
        }
        return false;
    }
};

TEST_F(ChoosingSensors, MakesAReceiverTheSourceOfAllItDelivers) {
    ASSERT_EQ(context.sensorManager->getSensorInterfaceCount(), 1U);
    tapInDialog({L"Stratux or Compatible\nGDL90 Device"});
    type(KEY_F7);
    // This must hold before index 1 is used below.
    ASSERT_EQ(context.sensorManager->getSensorInterfaceCount(), 2U);
    const ISensor* const receiver = &context.sensorManager->getSensorInterface(1);
    EXPECT_EQ(context.sensorManager->getDefaultSensor(ISensorData::POSITION), receiver);
    EXPECT_TRUE(receivesDatagrams());

    // The choice must also be in the stored settings, where S1 is the section of the sensor at
    // index 1.
    const IniFile stored(home.path("data/config.ini"));
    EXPECT_EQ(stored.get("", "SensorCount"), "2");
    EXPECT_EQ(stored.get("S1", "FactoryIndex"), "6");
    EXPECT_EQ(stored.get("S1", "port"), "4000");
    EXPECT_EQ(stored.get("", "D4"), "1");
}
