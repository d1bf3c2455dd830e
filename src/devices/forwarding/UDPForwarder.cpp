#include "devices/forwarding/UDPForwarder.h"

#include <algorithm>
#include <iostream>
#include <utility>

#include "devices/forwarding/SDatRecord.h"
#include "foundation/files/Logger.h"
#include "sensors/core/ISensorHost.h"

constexpr int forwardPeriodMs = 37;
constexpr std::size_t datagramLimitStep = 1024;

UDPForwarder::UDPForwarder(ISensorHost& host, Target target, const DataSources& sources, SensorClock clock)
    : PeriodicForwarder(sources, forwardPeriodMs, std::move(clock)),
      host_(host),
      target_(std::move(target)),
      datagramLimit_(datagramLimitStep) {
    host_.setMessage(this, networkHint, ISensorHost::GREY, networkHintMs);
}

UDPForwarder::~UDPForwarder() { host_.removeMessage(this); }

void UDPForwarder::forward(ISensor& sensor) {
    if (!std::exchange(isSocketCreated_, true)) {
        writeLog("Creating server socket...\n");
        return setupSocket();
    }
    if (!socket_) return;

    const auto periodMs = static_cast<std::uint64_t>(std::max(getForwardPeriod(), 1));
    const auto sequenceNumber = static_cast<std::uint8_t>(clock_.getMilliSecs() / periodMs);
    for (const ISensorData::Type type : takeDueTypes(sensor))
        pack({type, sensor.getWarning(type), sequenceNumber, sensor.getData(type)->serialize()});
    sendPending();
}

void UDPForwarder::setupSocket() {
    writeLog("finalTargetAddress: " + target_.address + "\n");
    socket_ = target_.ipv6 ? CreateIpv6UDPSocket(true) : CreateIpv4UDPSocket(true);
    if (!socket_) std::cout << "Socket creation failed.\n";
    SetUDPSocketTarget(socket_.get(), target_.address, target_.port);
}

void UDPForwarder::pack(const SDatRecord& record) {
    if (pending_.getBytes().size() + record.size() >= datagramLimit_) sendPending();
    while (record.size() >= datagramLimit_) datagramLimit_ += datagramLimitStep;
    record.write(pending_);
}

void UDPForwarder::sendPending() {
    const std::string& bytes = pending_.getBytes();
    if (!bytes.empty() && hlp_send(socket_.get(), bytes.data(), static_cast<int>(bytes.size())) >= 0)
        host_.removeMessage(this);  // there is a network
    pending_.clear();
}
