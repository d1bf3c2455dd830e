#include "devices/gdl90/GDL90Sensor.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <type_traits>
#include <utility>

#include "devices/gdl90/GDL90SensorFactory.h"
#include "devices/readingLimits.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "sensors/core/ISensorHost.h"
#include "sensors/records/TrafficElement.h"

/// The type of an aircraft's address where a ground station relays it. Lower ones are those of aircraft that
/// are heard themselves. What radar tracks, vehicles and beacons have instead are numbers of other kinds.
constexpr int relayedAddressType = 2;

static std::uint32_t getTrafficKey(const TrafficGDL90Message& message) {
    const int kind = message.addressType <= relayedAddressType ? 0 : message.addressType;
    return message.address | static_cast<std::uint32_t>(kind) << 24;
}

/// A receiver that nobody has told the transponder's address makes one up, out of those that no state has.
static bool isTransponders(const OwnShipGDL90Message& message) {
    constexpr std::uint32_t firstOfNoState = 0xF00000;
    return message.addressType == 0 && message.address < firstOfNoState;
}

/// Zeros alone, as a wrong baud rate gives them, would make a heartbeat.
static bool hasValues(const GDL90Message& message) {
    return !std::holds_alternative<UnknownGDL90Message>(message) &&
           !std::holds_alternative<HeartbeatGDL90Message>(message);
}

static HeardTraffic::PositionSource getPositionSource(const TrafficGDL90Message& message) {
    using enum HeardTraffic::PositionSource;
    if (!message.posAvail) return None;
    return message.addressType < relayedAddressType ? Aircraft : Relayed;
}

static TrafficElement makeTrafficElement(const TrafficGDL90Message& message) {
    const auto toInt = [](double value) { return static_cast<int>(std::lround(value)); };
    TrafficElement target;
    target.icaoAddress = message.address;
    if (message.posAvail) {
        target.longitude = Angle0to360(message.pos.longitude);
        target.latitude = Latitudinize(message.pos.latitude);
    }
    if (message.altitudeValid) target.altitude = toInt(message.pressureAltitude / metresPerFoot);
    if (message.velocityAvailable) target.velocity = toInt(message.velocity);
    if (message.verticalSpeedAvailable) target.climbRate = toInt(message.verticalSpeed * 60 / metresPerFoot);
    // Receivers that know only how near a target is tell it here.
    const int accuracy = message.navigationAccuracyCategoryPosition;
    if (accuracy >= 13 && accuracy <= 15) target.capabilityIndex = accuracy - 5;
    // Some senders leave out the kind of a good one.
    if (message.miscId != 0 || message.track != 0) target.track = static_cast<float>(message.track);
    target.name = message.callSign.get();
    return target;
}

/// All that such devices may send.
static constexpr std::array supTypes = {ISensorData::GPS,
                                        ISensorData::ATTITUDE,
                                        ISensorData::HEADING,
                                        ISensorData::ACCELERATION,
                                        ISensorData::POSITION,
                                        ISensorData::ALTITUDE,
                                        ISensorData::GROUND_SPEED,
                                        ISensorData::VERTICAL_SPEED,
                                        ISensorData::TURN_RATE,
                                        ISensorData::AIR_SPEED,
                                        ISensorData::INSIDE_PRESSURE,
                                        ISensorData::OUTSIDE_PRESSURE,
                                        ISensorData::OUTSIDE_TEMPERATURE,
                                        ISensorData::TRAFFIC,
                                        ISensorData::UAT_UPLINK,
                                        ISensorData::ANGLE_OF_ATTACK,
                                        ISensorData::EXTENDED_HEADING};

std::vector<ISensorData::Type> GDL90Sensor::getTypes() { return {supTypes.begin(), supTypes.end()}; }

GDL90Sensor::GDL90Sensor(ISensorHost& host, const SensorManager& sensors, GDL90Links links, Flavor flavor,
                         SensorClock clock)
    : RecordSensor(sensors, getTypes(), std::move(clock)),
      host_(host),
      flavor_(flavor),
      listener_(std::move(links.listener)),
      silenceText_(links.portInUse
                       ? L"UDP port " + std::to_wstring(*links.portInUse) + L" is in use by another program."
                       : L"Connection lost."),
      buffer_(65536),
      lastMessageSecs_(-std::numeric_limits<double>::infinity()),
      trim_{.flavor = flavor},
      flightData_(messages_, records_, trim_, flavor),
      traffic_(records_) {
    for (auto& endpoint : links.endpoints) links_.push_back({std::move(endpoint), {}});
}

GDL90Sensor::~GDL90Sensor() { host_.removeMessage(this); }

std::string GDL90Sensor::getName() const {
    return flavor_ == Flavor::Talos ? "Talos Radezori Device" : GDL90SensorFactory::name;
}

ISensor::WarningLevel GDL90Sensor::getWarning(ISensorData::Type type) const {
    return isConnected_ ? records_.getWarning(type) : WRONG;
}

std::string GDL90Sensor::getSensorDetails() const {
    return std::string(deviceName_.get()) + (isConnected_ ? " connected" : " disconnected");
}

bool GDL90Sensor::OnCalibrate() {
    host_.trimReceiver(trim_, flavor_, isConnected_);
    return true;
}

void GDL90Sensor::setChoices(const std::any& choices) {
    const auto& trim = std::any_cast<const GDL90Trim&>(choices);
    if (trim.flavor == flavor_) trim_ = trim;
}

bool GDL90Sensor::Update() {
    const double now = clock_.getSecs();
    records_.clearNews();
    removeUplinks();
    bool hasReceived = false;
    for (Link& link : links_) hasReceived |= receive(link, now);
    if (accepted_) hasReceived |= receive(*accepted_, now);
    acceptConnection();

    flightData_.updateDataExceptTrafficAndUAT(now);
    updateConnectionState(now);
    traffic_.forgetLost(now);
    return hasReceived || records_.isNew(ISensorData::TRAFFIC);
}

bool GDL90Sensor::receive(Link& link, double now) {
    bool hasReceived = false;
    for (int left = maxBytesPerFrame; left > 0;) {
        const int size = link.endpoint->recv(buffer_.data(), static_cast<unsigned>(buffer_.size()));
        if (size <= 0) break;
        hasReceived = true;
        left -= std::max(size, costOfReading);
        for (int i = 0; i < size; ++i) {
            if (!link.parser.parse(static_cast<unsigned char>(buffer_[i]))) continue;
            const GDL90Message message = link.parser.createParsedMessage();
            if (link.parser.isChecked() || hasValues(message)) lastMessageSecs_ = now;
            processReceivedGDL90Message(message, now);
        }
    }
    return hasReceived;
}

void GDL90Sensor::processReceivedGDL90Message(const GDL90Message& message, double now) {
    const auto process = [&]<class Message>(const Message& received) {
        if constexpr (std::is_same_v<Message, TrafficGDL90Message>) {
            traffic_.update(getTrafficKey(received), makeTrafficElement(received),
                            getPositionSource(received), now);
        } else if constexpr (std::is_same_v<Message, UATUplinkGDL90Message>) {
            addUplink(received);
            records_.setNew(ISensorData::UAT_UPLINK);
        } else if constexpr (!std::is_same_v<Message, UnknownGDL90Message>) {
            messages_.store(received, now);
        }
        if constexpr (std::is_same_v<Message, OwnShipGDL90Message>) {
            constexpr std::uint32_t unknown = 0;
            if (received.address != unknown)
                traffic_.setOwn(getTrafficKey(received), isTransponders(received)
                                                             ? std::optional(makeTrafficElement(received))
                                                             : std::nullopt);
        }
        if constexpr (std::is_same_v<Message, FFIdMessage>) deviceName_ = received.deviceLongName;
    };
    std::visit(process, message);
}

void GDL90Sensor::addUplink(const UATUplinkGDL90Message& message) {
    UATUplinkPackage package;
    if (!unusedPackages_.empty()) {
        package = std::move(unusedPackages_.back());
        unusedPackages_.pop_back();
    }
    package.assign(message.payload.begin(), message.payload.end());
    records_.get<UATUplink_Data>(ISensorData::UAT_UPLINK).packages.push_back(std::move(package));
}

void GDL90Sensor::removeUplinks() {
    auto& uplinks = records_.get<UATUplink_Data>(ISensorData::UAT_UPLINK);
    std::ranges::move(uplinks.packages, std::back_inserter(unusedPackages_));
    uplinks.deletePackages();
}

void GDL90Sensor::acceptConnection() {
    if (!listener_) return;
    if (auto connection = listener_->accept(0, nullptr)) accepted_ = {std::move(connection), {}};
}

void GDL90Sensor::updateConnectionState(double now) {
    constexpr double longestPauseSecs = 2.5;  // a receiver need not send more than once a second
    constexpr int messageTimeMs = 10000;
    const bool wasConnected = std::exchange(isConnected_, now - lastMessageSecs_ <= longestPauseSecs);
    if (!isConnected_)
        host_.setMessage(this, silenceText_, ISensorHost::RED, -1);
    else if (!wasConnected)
        host_.setMessage(this, L"Connection established.", ISensorHost::GREEN, messageTimeMs);
}
