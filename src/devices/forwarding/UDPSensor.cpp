#include "devices/forwarding/UDPSensor.h"

#include <algorithm>

#include "devices/forwarding/SDatRecord.h"
#include "devices/forwarding/UDPForwarder.h"
#include "devices/readingLimits.h"
#include "devices/simulators/simulatedFix.h"
#include "foundation/files/Logger.h"
#include "sensors/core/ISensorHost.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/faultReports.h"
#include "sensors/records/allDataTypes.h"

constexpr std::size_t largestDatagram = 65536;

UDPSensor::UDPSensor(ISensorHost& host, const SensorManager& sensors, const Settings& settings,
                     SensorClock clock)
    : RecordSensor(sensors, getAllDataTypes(), std::move(clock)),
      host_(host),
      sensors_(sensors),
      settings_(settings),
      buffer_(largestDatagram),
      lastReceivedMs_(clock_.getMilliSecs()) {
    host_.setMessage(this, networkHint, ISensorHost::GREY, networkHintMs);
}

UDPSensor::~UDPSensor() { host_.removeMessage(this); }

std::int64_t UDPSensor::getSilenceMs() const {
    return static_cast<std::int64_t>(clock_.getMilliSecs() - lastReceivedMs_);
}

ISensor::WarningLevel UDPSensor::getWarning(ISensorData::Type type) const {
    return port_ && port_->isOpen() && getSilenceMs() < settings_.timeOutMs ? records_.getWarning(type)
                                                                            : WRONG;
}

std::string UDPSensor::getSensorDetails() const {
    const std::int64_t silence = getSilenceMs();
    return (silence < settings_.timeOutMs ? "Last Update: " : "Timeout: ") + std::to_string(silence) + " ms";
}

/// Simulators claim more satellites than anybody hears. A receiver's own display calls its fix wrong when
/// there is none, or it tells nothing but the time, and only then. For a recording the pilot says how sure it
/// is. One that he has called good looks like a flight, but its time is still that of the weather in it.
bool UDPSensor::tellsRealTime() const {
    const auto& gps = records_.get<GPS_Data>(ISensorData::GPS);
    const bool isSimulated = gps.satellites == makeSimulatedFix().satellites;
    const bool isWrong = records_.getWarning(ISensorData::GPS) == WRONG;
    const bool isTimeOnly = !gps.hasFix() && !gps.hasSatelliteCount();
    const bool isRecorded = isWrong ? gps.fixQuality != 0 && gps.status != 0 : isTimeOnly;
    return !isSimulated && !isRecorded;
}

bool UDPSensor::Update() {
    if (!port_) {
        writeLog("Creating server socket...\n");
        port_.emplace((settings_.ipv6 ? "UDP IPv6 " : "UDP IPv4 ") + std::to_string(settings_.bindPort),
                      [this] { return openSocket(); });
        return false;
    }
    records_.clearNews();

    bool hasReceived = false;
    for (int left = maxBytesPerFrame; left > 0;) {
        const int size = port_->recv(buffer_.data(), static_cast<unsigned>(buffer_.size()));
        if (size <= 0) break;
        left -= std::max(size, costOfReading);
        const UDPOrigin& origin = port_->getLastOrigin();
        if (isOwnEcho(origin)) continue;
        hasReceived |= readDatagram({buffer_.data(), static_cast<std::size_t>(size)}, origin.host);
    }
    if (hasReceived) {
        lastReceivedMs_ = clock_.getMilliSecs();
        host_.removeMessage(this);  // there is a network
    }
    return hasReceived;
}

SharedPort::Receive UDPSensor::openSocket() const {
    OwnedSocket socket = settings_.ipv6 ? CreateIpv6UDPSocket(true) : CreateIpv4UDPSocket(true);
    if (BindSocket(socket.get(), settings_.bindPort) == -1) {
        writeLog(socket ? "Socket bind failed.\n" : "Socket creation failed.\n");
        return nullptr;
    }
    SetSocketBuffer(socket.get(), settings_.bufferSize, settings_.bufferSize);
    if (settings_.ipv6) AddIpv6MulticastMembership(socket.get(), "FF02::2");
    return SharedPort::from(std::move(socket));
}

bool UDPSensor::isOwnEcho(const UDPOrigin& origin) const {
    for (std::size_t i = 0; i < sensors_.getSensorForwarderCount(); ++i) {
        const auto* const forwarder = dynamic_cast<const UDPForwarder*>(&sensors_.getSensorForwarder(i));
        if (forwarder && forwarder->hasSent(origin)) return true;
    }
    return false;
}

bool UDPSensor::readDatagram(std::string_view datagram, const std::string& host) {
    bool hasMagic = false;
    while (datagram.size() > SDatRecord::magic.size()) {
        if (datagram.starts_with(SDatRecord::magic)) {
            hasMagic = true;
            if (const auto record = SDatRecord::read(datagram)) readSDatPacket(*record, host);
        } else {
            datagram.remove_prefix(1);
        }
    }
    return hasMagic;
}

void UDPSensor::readSDatPacket(const SDatRecord& record, const std::string& host) {
    Source& source = sources_[record.type];
    const std::uint64_t now = clock_.getMilliSecs();
    const bool isUseful = record.warning != WRONG;
    if (host != source.host) {
        const auto withoutValueMs = static_cast<std::int64_t>(now - source.lastUsefulMs);
        if (!source.host.empty() && (withoutValueMs < settings_.timeOutMs || !isUseful)) return;
        source = {host, {}, 0};
    }
    // An uplink that others have overtaken still tells something else.
    if (!source.sequence.accept(record.sequenceNumber, now) && record.type != ISensorData::UAT_UPLINK) return;
    if (record.isChecksumRight) {
        if (records_.read(record.type, record.image, record.warning) && isUseful) source.lastUsefulMs = now;
    } else if (mayReportFault()) {
        writeLog("Wrong checksum\n");
    }
}
