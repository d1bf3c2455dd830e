#pragma once

#include <array>
#include <bitset>
#include <functional>
#include <memory>
#include <optional>

#include "ahrs/ISensorFusion.h"
#include "ahrs/box/BoxLink.h"
#include "ahrs/box/NodrixAddress.h"
#include "foundation/clock.h"
#include "net/sockets/IPv4UDPSocket.h"
#include "shell/IScreen.h"

class ByteReader;

/// Takes finished records from the Nodrix sensor box, which does its own fusion.
class SensorFusionClient final : public ISensorFusion {
public:
    struct Surroundings {
        /// As IScreen::setMessage(); an empty text takes the message back.
        std::function<void(const void* owner, const std::wstring& text, IScreen::MESSAGECOLOR, int timeoutMs)>
            setMessage;
        std::function<std::unique_ptr<ISensorData>(ISensorData::Type)> createSensorData;
        /// Returns when the box has had the time to calibrate its gyroscope.
        std::function<void()> waitForGyroCalibration;
        std::function<double()> getSecs = ::getSecs;
    };

    /// Returns at once. Update() looks for the box.
    SensorFusionClient(Surroundings surroundings, const NodrixAddress& address);
    /// Takes up to a second to sign off at a box that is connected.
    ~SensorFusionClient() override;

    /// True when a record has come.
    bool Update(std::string& message, int& durationMs, bool& isWarning) override;

    bool isNew(ISensorData::Type type) const override { return isDataTypeSupported(type) && news_[type]; }
    ISensorData* getData(ISensorData::Type type) override;
    bool isDataTypeSupported(ISensorData::Type type) const override;
    std::vector<ISensorData::Type> getSupportedDataTypes() const override { return supportedTypes_; }
    ISensor::WarningLevel getWarning(ISensorData::Type type) const override;
    std::string getSensorDetails() const override { return details_; }

    void setFallbackSpeed(double knots) override;

    void OnCalibrationEvent(CALIBRATION_EVENT event, std::span<const double> values) override;
    int getCalibrationVersion() const override { return calibrationVersion_; }
    InstallationAngles getInstallationCalibration() const override { return angles_; }
    bool manualGyroCalibrationDone() const override { return isGyroCalibrated_; }

    /// Empty until the box has announced itself or the time for that is over.
    const std::string& getIPAddress() const { return link_.getAddress(); }
    /// Only then it takes commands. Its data may come before, after a former registration.
    bool isConnected() const { return link_.isConnected(); }
    bool dataReceived() const { return !supportedTypes_.empty(); }

    /// Takes back the message that tells the address of a discovered box.
    void removeHint() { surroundings_.setMessage(&hintOwner_, L"", IScreen::GREEN, 1); }

private:
    void discover();
    void tryToOpenDataPort(double now);
    void watchConnection(bool hasPackets, double now);
    void readStatus(ByteReader& payload);
    void readRecord(ByteReader& payload);
    void sendDecision();
    /// False when it is dropped.
    bool sendCalibration(CALIBRATION_EVENT event, std::span<const double> values);

    const Surroundings surroundings_;
    const char hintOwner_ = 0;
    const std::string usualHost_;
    const double discoveryEndSecs_;               // of the real time
    std::optional<IPv4UDPSocket> announcements_;  // until the box is known
    double fallbackSpeedKnots_ = 120;
    double lastBindTime_ = 0;
    double lastPacketTime_ = 0;
    bool isDisconnected_ = false;

    std::array<std::unique_ptr<ISensorData>, ISensorData::typeCount> records_;
    std::bitset<ISensorData::typeCount> news_;
    std::array<ISensor::WarningLevel, ISensorData::typeCount> warnings_;
    std::bitset<ISensorData::typeCount> isJudged_;   // by the box, since it was silent
    std::vector<ISensorData::Type> supportedTypes_;  // in the order of their first records
    std::string details_ = "Details not received yet.\n";
    int calibrationVersion_ = 0;
    InstallationAngles angles_;
    bool isGyroCalibrated_ = false;

    /// To keep the angles on trial, or to give them up.
    struct Decision {
        CALIBRATION_EVENT event;
        std::vector<double> angles;
        std::optional<double> sentTime;
    };
    std::vector<double> trialAngles_;   // since the last decision
    std::optional<Decision> decision_;  // until the link has outlasted it

    BoxLink link_;
};
