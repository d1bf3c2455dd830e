#pragma once

#include <array>
#include <memory>

#include "ahrs/FusionSettings.h"
#include "ahrs/ISensorFusion.h"
#include "ahrs/box/NodrixAddress.h"
#include "ahrs/box/RadioClient.h"
#include "devices/SensorClock.h"
#include "gui/Question.h"

class Context;

/// The attitude sensor. It hands on what its source knows, which is the sensor box or the fusion engine, and
/// what the radio box receives. Without a source its Update() asks the user for one.
class FlightStateIMU final : public ISensor {
public:
    enum ConfigMode { ASK_USER, NODRIX, INTERNAL_AHRS, INTERNAL_GNSS_ONLY, EXT_GNSS_AND_AHRS, EXT_GNSS_ONLY };
    static constexpr char name[] = "Official SensorFusion";

    /// The mode decides the three flags of the settings. The estimators' factories have to outlive the
    /// sensor.
    FlightStateIMU(ConfigMode mode, Context& context, const RotationEstimationFactories& estimators,
                   const FusionSettings& settings, const NodrixAddress& nodrix,
                   const SensorClock& nodrixClock);
    ~FlightStateIMU() override;

    std::string getName() const override { return name; }
    bool Update() override;
    bool lastTimeUpdated(ISensorData::Type type) const override;
    ISensorData* getData(ISensorData::Type type) override;
    bool isDataTypeSupported(ISensorData::Type type) const override;
    std::vector<ISensorData::Type> getSupportedDataTypes() const override;
    WarningLevel getWarning(ISensorData::Type type) const override;
    std::string getSensorDetails() const override { return source_ ? source_->getSensorDetails() : "n/A"; }
    bool isUsableForAutomaticLogging() const override { return true; }

    bool OnCalibrate() override;

    /// Whether its source is the sensor box, even if that is silent.
    bool usesNodrix() const;

private:
    bool connectToNodrix();
    void startEngine(bool withAttitude);
    void askForSource();
    void offerCalibration();
    void updateRadios();

    Context& context_;
    const RotationEstimationFactories& estimators_;
    FusionSettings settings_;
    const NodrixAddress nodrix_;
    const SensorClock nodrixClock_;
    bool mustFindNodrix_;  // not while the sensors are being made, so that the others fly on meanwhile

    RadioClient radio_;
    std::array<ISensorData*, ISensorData::typeCount> radioRecords_ = {};
    std::unique_ptr<ISensorFusion> source_;  // never replaced
    bool mayOfferCalibration_ = false;       // once, for an attitude from the computer's own sensors
    Question calibration_;
};
