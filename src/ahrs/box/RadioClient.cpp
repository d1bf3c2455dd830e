/*
 * Turns the radio box's sensor records into two fixed objects, one per receiver, and lists those
 * that are heard. Each Update() first forgets the old news, then reads the packets, and empties
 * the list when the link is down or no record has come for two seconds.
 */
#include "ahrs/box/RadioClient.h"

#include <algorithm>

constexpr double radioSilenceSecs = 2;

RadioClient::RadioClient(const std::string& address, int tcpPort, int udpPort,
                         std::function<double()> getSecs)
    : getSecs_(std::move(getSecs)), link_(tcpPort, udpPort) {
    setIPAddress(address);
}

void RadioClient::Update() {
    news_.reset();
    const bool isLinked = link_.isConnected();
    if (!link_.isDataPortOpen() && !(isLinked && link_.openDataPort())) return;
    for (const std::string& packet : link_.receive())
        if (getSFType(packet) == PacketFromBox::SensorRecord) takeRecord(getSFPayload(packet));
    if (!isLinked || !link_.isConnected() || getSecs_() - lastRecordTime_ > radioSilenceSecs)
        records_.clear();
}

void RadioClient::takeRecord(std::string_view payload) {
    for (ISensorData* record : {&localizer_, &glideslope_}) {
        // The first payload byte is the record type and the rest its content. A record that fails
        // to deserialize counts neither as news nor as a sign of life.
        if (!payload.starts_with(static_cast<char>(record->getType())) ||
            !record->deserialize(payload.substr(1)))
            continue;
        lastRecordTime_ = getSecs_();
        news_.set(record->getType());
        if (std::ranges::find(records_, record) == records_.end()) records_.push_back(record);
    }
}
