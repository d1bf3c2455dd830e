#pragma once

#include "devices/serial/ComGPSReceiver.h"
#include "devices/serial/SerialSensorFactory.h"

class ComGPSReceiverFactory final : public SerialSensorFactory {
public:
    ComGPSReceiverFactory(ISensorHost& host, const SensorManager& sensors)
        : SerialSensorFactory(host, sensors, ComGPSReceiver::getTypes(), "GPSReceiver (RS232)",
                              L"/dev/ttyUSB0") {}

    std::unique_ptr<ISensor> Create() override {
        constexpr double widthSecs = 1;
        constexpr double fixesPerSecond = 25;  // more than receivers make
        return std::make_unique<ComGPSReceiver>(sensors_, settings_, widthSecs, fixesPerSecond);
    }
};
