/*
 * Gives sensor tests a manager with its factories, a recording host, and a socket that sends to a
 * free local port. A test makes a sensor on port and clock, passes datagrams in with deliver(),
 * and reads the records with get(). Time stands still until the test changes nowMs.
 */
#pragma once

#include <gtest/gtest.h>

#include <atomic>

#include "devices/SensorClock.h"
#include "foundation/text/UnitConverter.h"
#include "net/LocalServer.h"
#include "net/sockets/IPv4UDPSocket.h"
#include "net/sockets/udp.h"
#include "sensors/core/RecordingHost.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/SensorDataFactory.h"
#include "support/ports.h"

/// What a sensor needs around it, with a free UDP port and a time that only the test moves.
class SensorBench : public testing::Test {
protected:
    SensorBench() {
        addSensorDataFactories(sensors);
        SetUDPSocketTarget(sender_.get(), "127.0.0.1", port);
    }

    void send(std::string_view datagram) {
        hlp_send(sender_.get(), datagram.data(), static_cast<int>(datagram.size()));
    }
    /// Sends a datagram, and has the sensor take it.
    bool deliver(ISensor& sensor, std::string_view datagram) {
        send(datagram);
        // The datagram may arrive after send() has returned, so Update() is repeated until it
        // reports something or the wait ends.
        return waitUntil([&sensor] { return sensor.Update(); });
    }

    template <class Record>
    static const Record& get(ISensor& sensor, ISensorData::Type type) {
        return dynamic_cast<const Record&>(*sensor.getData(type));
    }
    static std::vector<int> getNewTypes(const ISensor& sensor) {
        std::vector<int> types;
        for (int type = 0; type < ISensorData::typeCount; ++type)
            if (sensor.lastTimeUpdated(static_cast<ISensorData::Type>(type))) types.push_back(type);
        return types;
    }

    // Milliseconds, which the clock gives as seconds: 100000 is 100.0. It is atomic, so a sensor's
    // thread may read it while the test moves it.
    std::atomic<std::int64_t> nowMs = 100000;
    const SensorClock clock{[this] { return static_cast<double>(nowMs) / 1000; }};
    RecordingHost host;
    const units::UnitConverter unitConverter{true};
    SensorManager sensors{host, unitConverter};
    const int port = findFreePort();

private:
    const OwnedSocket sender_ = CreateIpv4UDPSocket(false);
};
