#pragma once

#include <atomic>
#include <mutex>
#include <thread>

#include "ahrs/ISensorFusion.h"
#include "ahrs/box/FusionProtocolParser.h"
#include "ahrs/box/NodrixAddress.h"
#include "ahrs/box/PlayedBox.h"
#include "foundation/clock.h"
#include "foundation/files/ByteReader.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Traffic_Data.h"

/// A sensor box with a thread of its own. It announces itself, obeys calibrations, and tells whoever has
/// registered of a flight to the east at 48° N 11° E, with 100 kt in 1000 ft and one other aircraft ahead.
class FlyingBox {
public:
    struct State {
        bool hasListener = false;
        double fallbackSpeedKnots = 0;
        InstallationAngles trial, saved;
        int gyroCalibrations = 0;
    };

    /// Only its announcement leads to it.
    NodrixAddress getAddress() const {
        return {PlayedBox::stranger, box_.getControlPort(), box_.dataPort, discoveryPort_, 1, 2};
    }
    State getState() const {
        const std::lock_guard lock(mutex_);
        return state_;
    }

    std::atomic<bool> isOn = false;

private:
    void run(const std::stop_token& end) {
        for (; !end.stop_requested(); delay(10)) {
            if (!isOn) continue;
            PlayedBox::sendTo(discoveryPort_, "Aurilon-Nodrix");
            const std::string& heard = box_.listen();
            parser_.parse(std::string_view(heard).substr(std::exchange(parsedBytes_, heard.size())));
            const std::lock_guard lock(mutex_);
            for (const std::string& packet : std::exchange(parser_.packets, {})) obey(packet);
            if (state_.hasListener) box_.send(makeStatus() + makeFlight());
        }
    }

    void obey(const std::string& packet) {
        const auto type = static_cast<PacketToBox>(getSFType(packet));
        ByteReader payload(getSFPayload(packet));
        if (type == PacketToBox::RegisterListener) state_.hasListener = true;
        if (type == PacketToBox::UnregisterListener) state_.hasListener = false;
        if (type == PacketToBox::FallbackSpeed) state_.fallbackSpeedKnots = payload.little<double>();
        if (type != PacketToBox::CalibrationEvent) return;

        const int event = payload.little<std::uint8_t>();
        if (payload.little<std::uint8_t>() == 3)
            state_.trial = {payload.little<double>(), payload.little<double>(), payload.little<double>()};
        if (event == ISensorFusion::GYRO_RATE_CALIBRATION) ++state_.gyroCalibrations;
        if (event == ISensorFusion::REVERT_INSTALLATION_ANGLES) state_.trial = state_.saved;
        if (event == ISensorFusion::SAVE_INSTALLATION_ANGLES) state_.saved = state_.trial;
    }

    std::string makeStatus() const {
        ByteWriter payload;
        payload.text("\x01\x01....");
        for (const double angle : {state_.trial.pitch, state_.trial.yaw, state_.trial.roll})
            payload.little<double>(angle);
        for (std::uint8_t type = 0; type < ISensorData::typeCount; ++type) {
            payload.little<std::uint8_t>(type);
            payload.little<std::uint8_t>(ISensor::GOOD);
        }
        return PlayedBox::packet(PacketFromBox::Status, payload.getBytes());
    }

    std::string makeFlight() {
        ++tick_;
        Traffic_Data traffic;
        TrafficElement& other = traffic.targets[0xABCDEF];
        other.icaoAddress = 0xABCDEF;
        other.longitude = 11.1;
        other.latitude = 48;
        other.name = "DEXYZ";
        return PlayedBox::packet(Position_Data(11, 48, tick_)) +
               PlayedBox::packet(Altitude_Data(304.8, tick_)) +
               PlayedBox::packet(GroundSpeed_Data(100, tick_)) + PlayedBox::packet(Heading_Data(90, tick_)) +
               PlayedBox::packet(std::move(traffic));
    }

    PlayedBox box_;
    const int discoveryPort_ = findFreePort();
    FusionProtocolParser parser_;
    std::size_t parsedBytes_ = 0;
    std::uint32_t tick_ = 0;

    mutable std::mutex mutex_;
    State state_;

    std::jthread thread_{[this](const std::stop_token& end) { run(end); }};
};
