#include "devices/serial/SerialSensor.h"

#include <algorithm>

#include "foundation/math/angles.h"

constexpr int largestBuffer = 65536;  // more than the system keeps for a line

SerialSensor::SerialSensor(const SensorManager& sensors, std::vector<ISensorData::Type> types,
                           const SerialSettings& settings, SensorClock clock)
    : RecordSensor(sensors, std::move(types), std::move(clock)),
      settings_(settings),
      lastSignOfLifeMs_(clock_.getTicks()),
      isOpen_(port_.open(settings.baudRate, settings.device, false, false)),
      buffer_(static_cast<std::size_t>(std::clamp(settings.bufferSize, 0, largestBuffer))) {}

bool SerialSensor::Update() {
    const int size = isOpen_ ? port_.recv(buffer_.data(), static_cast<unsigned>(buffer_.size())) : 0;
    hasNewData_ = size > 0 && take({buffer_.data(), static_cast<std::size_t>(size)});
    return hasNewData_;
}

bool SerialSensor::isConnected() const {
    return isOpen_ && TimeDiff(clock_.getTicks(), lastSignOfLifeMs_) < settings_.timeoutMs;
}
