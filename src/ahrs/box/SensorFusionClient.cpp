/*
 * Finds the sensor box, follows its status and records, and brings the user's calibration commands
 * to it. Update() drives all of this once per call: it looks for announcements, repeats a pending
 * calibration decision, opens the data port if need be, and then sorts the received packets into
 * the fields that the getters read. Commands take the control link and may be dropped, so the
 * fallback speed and the last decision are remembered and sent again. A silence of the data marks
 * all types as wrong until new status packets judge them.
 */
#include "ahrs/box/SensorFusionClient.h"

#include <algorithm>
#include <optional>

#include "foundation/files/ByteReader.h"
#include "foundation/files/Logger.h"
#include "foundation/text/strings.h"
#include "sensors/records/UATUplink_Data.h"

namespace {

constexpr double bindIntervalSecs = 3;
constexpr double nodrixSilenceSecs = 2;

// Types come as plain numbers from packets and callers and serve as indices into arrays of
// typeCount elements, so they have to pass this test first.
bool isDataType(int type) { return type >= 0 && type < ISensorData::typeCount; }

/// What the box only passes on. It need not vouch for that, as it does for what it measures itself.
constexpr ISensorData::Type passedOnTypes[] = {ISensorData::TRAFFIC, ISensorData::LOCALIZER,
                                               ISensorData::GLIDESLOPE, ISensorData::UAT_UPLINK};

/// A length and a text. The length may reach into the packet's trailer, which is no part of the text.
std::optional<std::string_view> readPacketText(ByteReader& payload) {
    // With 10 bytes left after the length, a length of 15 is accepted and yields 10 characters,
    // while 16 is refused.
    const std::size_t length = payload.little<std::uint32_t>();
    if (!payload.ok() || length > payload.left() + sfTrailerSize) return {};
    return payload.text(std::min(length, payload.left()));
}

void readMessagePacket(ByteReader& payload, std::string& message, int& durationMs, bool& isWarning) {
    const bool flag = payload.little<std::uint8_t>() != 0;
    const int duration = payload.little<std::int32_t>();
    // Both numbers must have been read before an output changes. If only the text is bad, flag and
    // duration are set and the message stays as it was.
    if (!payload.ok()) return;
    isWarning = flag;
    durationMs = duration;
    if (const auto text = readPacketText(payload)) message = *text;
}

}  // namespace

SensorFusionClient::SensorFusionClient(Surroundings surroundings, const NodrixAddress& address)
    : surroundings_(std::move(surroundings)),
      usualHost_(address.host),
      discoveryEndSecs_(getSecs() + address.discoverySecs),
      link_(address.controlPort, address.dataPort) {
    constexpr int highestPort = 65535;
    warnings_.fill(ISensor::MAYBE_WRONG);
    // A port above the limit skips the socket altogether. If the bind fails, the socket is given
    // up and the usual host is tried at once, as nothing could be discovered.
    if (address.discoveryPort <= highestPort && announcements_.emplace().bind(address.discoveryPort, false))
        return;
    announcements_.reset();
    link_.connect(usualHost_);
}

SensorFusionClient::~SensorFusionClient() {
    surroundings_.setMessage(this, L"", IScreen::GREEN, 1);  // "disconnected" would stay for ever
    // Waits because link_ is destroyed right after this body, and the packet has to leave before
    // that.
    if (link_.isConnected()) link_.registerListener(false, true);
}

void SensorFusionClient::discover() {
    constexpr int hintMs = 120000;
    // The listening goes on after this, so a late announcement can still replace the usual host
    // until the first packet arrives. The deadline was taken from the global getSecs() and must be
    // compared with that clock, not with the one in surroundings_.
    if (link_.getAddress().empty() && getSecs() >= discoveryEndSecs_) link_.connect(usualHost_);
    char datagram[512];
    for (int size; (size = announcements_->recv(datagram, sizeof datagram, false)) > 0;) {
        if (std::string_view(datagram, size).find("Aurilon-Nodrix") == std::string_view::npos) continue;
        const std::string sender = announcements_->getLastDatagramAddress()->getAddressAsString();
        surroundings_.setMessage(&hintOwner_,
                                 L"Hint: Enter " + convertStringToWString(sender) +
                                     L" in your browsers address line for Nodrix configuration.",
                                 IScreen::GREY, hintMs);
        // The sender was copied before the socket goes, and the return keeps the loop from calling
        // recv() on the emptied optional.
        announcements_.reset();
        return link_.connect(sender);
    }
}

bool SensorFusionClient::Update(std::string& message, int& durationMs, bool& isWarning) {
    const double now = surroundings_.getSecs();
    message.clear();
    durationMs = 0;
    isWarning = false;
    news_.reset();
    if (announcements_) discover();
    // Comes before the test of the data port, as commands need only the control link.
    sendDecision();
    if (!link_.isDataPortOpen()) {
        tryToOpenDataPort(now);
        return false;
    }

    const std::vector<std::string>& packets = link_.receive();
    watchConnection(!packets.empty(), now);
    for (const std::string& packet : packets) {
        ByteReader payload(getSFPayload(packet));
        switch (getSFType(packet)) {
            case PacketFromBox::Status:
                readStatus(payload);
                break;
            case PacketFromBox::SensorRecord:
                readRecord(payload);
                break;
            case PacketFromBox::Details:
                if (const auto text = readPacketText(payload))
                    details_.assign("External Nodrix:\n").append(*text);
                break;
            case PacketFromBox::Message:
                // When several messages come in one call, the later one overwrites the earlier.
                readMessagePacket(payload, message, durationMs, isWarning);
                break;
        }
    }
    // Only records count here. Status, details and messages take effect without making the result
    // true.
    return news_.any();
}

void SensorFusionClient::tryToOpenDataPort(double now) {
    if (now - lastBindTime_ <= bindIntervalSecs) return;
    // Set before the attempt, so that a failure also waits: after a try at 10 s the next one comes
    // later than 13 s, and the log gets no line per frame.
    lastBindTime_ = now;
    if (!link_.openDataPort()) writeLog("SensorFusionClient: Bind UDP Socket failed.\n");
}

void SensorFusionClient::watchConnection(bool hasPackets, double now) {
    constexpr int connectedMessageMs = 30000, forEver = -1;
    if (hasPackets) {
        announcements_.reset();
        lastPacketTime_ = now;
        // Lets only the first packet after a silence through. As lastPacketTime_ starts at 0, a
        // first silent frame on a clock beyond 2 s already counts as a disconnection, so the first
        // contact is greeted too.
        if (!std::exchange(isDisconnected_, false)) return;
        setFallbackSpeed(fallbackSpeedKnots_);  // the box may have started anew
        surroundings_.setMessage(this,
                                 L"External Nodrix connected.\nHint: Calibrate for the installation error "
                                 L"(difference of the aircraft vs Nodrix orientation).",
                                 IScreen::GREEN, connectedMessageMs);
    } else if (!isDisconnected_ && now - lastPacketTime_ > nodrixSilenceSecs) {
        isDisconnected_ = true;
        if (dataReceived())  // else whoever looks for the box tells the user
            surroundings_.setMessage(this, L"\nWarning: External Nodrix disconnected.\n", IScreen::RED,
                                     forEver);
        details_ = "External Nodrix: DISCONNECTED\n";
        warnings_.fill(ISensor::WRONG);
        // Without this, a passed-on type that the box had judged before the silence would stay
        // WRONG if the next status did not mention it.
        isJudged_.reset();
    }
}

void SensorFusionClient::readStatus(ByteReader& payload) {
    // The fixed part takes 30 bytes: two single ones, four reserved and three doubles. With 25 to
    // 29 bytes, pitch and yaw are taken and the roll keeps its former value.
    constexpr std::size_t shortestPayload = 25, reservedBytes = 4;
    if (payload.left() < shortestPayload) return;
    isGyroCalibrated_ = payload.little<std::uint8_t>() != 0;
    calibrationVersion_ = payload.little<std::uint8_t>();
    payload.bytes(reservedBytes);
    angles_.pitch = payload.little<double>();
    angles_.yaw = payload.little<double>();
    if (const double roll = payload.little<double>(); payload.ok()) angles_.roll = roll;
    while (payload.left() >= 2) {
        const int type = payload.little<std::uint8_t>();
        // A level above WRONG is lowered to it, so that the cast yields no value beyond the known
        // ones.
        const int level = std::min<int>(payload.little<std::uint8_t>(), ISensor::WRONG);
        // Both bytes of the pair have been read by now, so skipping an unknown type leaves the
        // following pairs aligned.
        if (!isDataType(type)) continue;
        warnings_[type] = static_cast<ISensor::WarningLevel>(level);
        isJudged_.set(type);
    }
    for (const ISensorData::Type type : passedOnTypes)
        if (!isJudged_[type]) warnings_[type] = ISensor::GOOD;
}

void SensorFusionClient::readRecord(ByteReader& payload) {
    const auto type = static_cast<ISensorData::Type>(payload.little<std::uint8_t>());
    if (!payload.ok() || !isDataType(type)) return;
    std::unique_ptr<ISensorData>& record = records_[type];
    if (!record) {
        record = surroundings_.createSensorData(type);
        // A type for which no object can be made stays unsupported, and the next record of it asks
        // again.
        if (!record) return;
        supportedTypes_.push_back(type);
    }
    // The last argument tells whether this type has already had a record in the current Update().
    // The object is reused for later records, so pointers from getData() stay valid.
    if (readImage(*record, payload.text(payload.left()), news_[type])) news_.set(type);
}

ISensorData* SensorFusionClient::getData(ISensorData::Type type) {
    return isDataType(type) ? records_[type].get() : nullptr;
}

bool SensorFusionClient::isDataTypeSupported(ISensorData::Type type) const {
    return isDataType(type) && records_[type];
}

ISensor::WarningLevel SensorFusionClient::getWarning(ISensorData::Type type) const {
    return isDataType(type) ? warnings_[type] : ISensor::WRONG;
}

void SensorFusionClient::setFallbackSpeed(double knots) {
    // Kept even if the send is dropped, since watchConnection() sends it again when the box is
    // back.
    fallbackSpeedKnots_ = knots;
    ByteWriter payload;
    payload.little<double>(knots);
    link_.send(PacketToBox::FallbackSpeed, payload.getBytes());
}

void SensorFusionClient::OnCalibrationEvent(CALIBRATION_EVENT event, std::span<const double> values) {
    // A revert discards the angles on trial, so the decision made below carries none. Only a save
    // can hold angles.
    if (event == REVERT_INSTALLATION_ANGLES) trialAngles_.clear();
    if (event == SAVE_INSTALLATION_ANGLES || event == REVERT_INSTALLATION_ANGLES) {
        // Without new angles those stay saved that the box may not have heard yet.
        if (trialAngles_.empty() && decision_ && !decision_->angles.empty())
            decision_->sentTime.reset();
        else
            decision_ = {event, std::exchange(trialAngles_, {}), {}};
        return sendDecision();
    }
    if (event == SET_INSTALLATION_ANGLES) trialAngles_.assign(values.begin(), values.end());
    const bool isSent = sendCalibration(event, values);
    if (isSent && event == GYRO_RATE_CALIBRATION) surroundings_.waitForGyroCalibration();
}

/// What is sent to an unplugged box is lost, at first unnoticed, and one that starts anew forgets its trial.
void SensorFusionClient::sendDecision() {
    if (!decision_) return;
    auto& [event, angles, sentTime] = *decision_;
    const double now = surroundings_.getSecs();
    if (!link_.isConnected()) {
        // The box may not have got what was sent before the link broke, so it all goes out again
        // with the next link.
        sentTime.reset();
    } else if (!sentTime) {
        // The angles must precede the event that saves them. If either packet is dropped, the time
        // stays unset and the next Update() repeats both.
        const bool knowsAngles = angles.empty() || sendCalibration(SET_INSTALLATION_ANGLES, angles);
        if (knowsAngles && sendCalibration(event, {})) sentTime = now;
    } else if (now - *sentTime > 2 * nodrixSilenceSecs) {
        decision_.reset();
    }
}

bool SensorFusionClient::sendCalibration(CALIBRATION_EVENT event, std::span<const double> values) {
    // The event, the number of values and the values themselves: three angles make 2 + 3 * 8 = 26
    // bytes.
    ByteWriter payload;
    payload.little<std::uint8_t>(static_cast<std::uint8_t>(event));
    payload.little<std::uint8_t>(static_cast<std::uint8_t>(values.size()));
    for (const double value : values) payload.little<double>(value);
    return link_.send(PacketToBox::CalibrationEvent, payload.getBytes());
}
