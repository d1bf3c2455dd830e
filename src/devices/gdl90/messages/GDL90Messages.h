#pragma once

#include <concepts>
#include <limits>
#include <tuple>

#include "devices/gdl90/messages/GDL90Message.h"

/// For how many seconds a message tells the present.
template <class Message>
inline constexpr double gdl90PacketTimeout = 3;
template <>
inline constexpr double gdl90PacketTimeout<HeartbeatGDL90Message> = 2;
template <>
inline constexpr double gdl90PacketTimeout<OwnShipGDL90Message> = 3.25;
template <>
inline constexpr double gdl90PacketTimeout<OwnShipGeoAltGDL90Message> = 3.25;
template <>
inline constexpr double gdl90PacketTimeout<FFAHRSMessage> = 1;
template <>
inline constexpr double gdl90PacketTimeout<FFIdMessage> = 20;
template <>
inline constexpr double gdl90PacketTimeout<StratuxHeartbeatMessage> = 2;
template <>
inline constexpr double gdl90PacketTimeout<StratuxAHRSMessage> = 1;
template <>
inline constexpr double gdl90PacketTimeout<TalosGPSMessage> = 3.5;
template <>
inline constexpr double gdl90PacketTimeout<LevilGPSStatus> = 3.5;

/// The latest message of each kind. Times are those of getSecs().
class GDL90Messages {
public:
    /// Messages of a Talos are ignored when invalid or late, and smoothed.
    template <class Message>
    void store(Message message, double now);

    /// Null when there was none lately.
    template <class Message>
    const Message* getMsgIfValid(double now) const {
        const auto& latest = std::get<Latest<Message>>(messages_);
        return now - latest.time < gdl90PacketTimeout<Message> ? &latest.message : nullptr;
    }

    /// When the latest one came.
    template <class Message>
    double getTime() const {
        return std::get<Latest<Message>>(messages_).time;
    }

private:
    template <class Message>
    struct Latest {
        Message message;
        double time = -std::numeric_limits<double>::infinity();
    };
    template <class... Message>
    using LatestOf = std::tuple<Latest<Message>...>;

    LatestOf<HeartbeatGDL90Message, OwnShipGDL90Message, OwnShipGeoAltGDL90Message, FFIdMessage,
             FFAHRSMessage, StratuxHeartbeatMessage, StratuxAHRSMessage, LevilAoAMessage, LevilGPSStatus,
             TalosPressureMessage, TalosTemperatureMessage, TalosGPSMessage, TalosGyroMessage,
             TalosAccMessage, TalosAoAMessage, TalosAttitudeMessage, TalosCompassMessage>
        messages_;
};

template <class Message>
void GDL90Messages::store(Message message, double now) {
    auto& latest = std::get<Latest<Message>>(messages_);
    if constexpr (std::derived_from<Message, ATalosMessage>) {
        if (!message.valid) return;
        // Two links may bring the same message. After a pause the device may have started anew, with its
        // clock.
        const bool isPause = now - latest.time > gdl90PacketTimeout<Message> / 2;
        if (!isPause && !(latest.message.timeStamp < message.timeStamp)) return;
        if constexpr (requires { message.smooth(latest.message); }) {
            if (getMsgIfValid<Message>(now)) message.smooth(latest.message);
        }
    }
    latest = {message, now};
}
