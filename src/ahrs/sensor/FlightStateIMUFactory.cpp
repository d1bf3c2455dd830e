/*
 * Turns a section of the settings into the mode and the fusion settings of an attitude sensor.
 * Loading or a confirmed setup dialog fills the factory's fields, and Create() hands them to each
 * new sensor. Sensors that exist already keep the copies they were made with.
 */
#include "ahrs/sensor/FlightStateIMUFactory.h"

#include <algorithm>

#include "ahrs/screens/AttitudeSetupDialog.h"
#include "foundation/text/IniFile.h"

/// By FlightStateIMU::ConfigMode.
constexpr std::array<std::string_view, 6> configModeStrings = {
    "ASK_USER", "NODRIX", "INTERNAL_AHRS", "INTERNAL_GNSS_ONLY", "EXT_GNSS_AND_AHRS", "EXT_GNSS_ONLY"};

/// `entry` is a position in the list of modes of the setup dialog.
static EstimationMode getEstimationMode(int entry) {
    // With n for typeCount, the list holds one automatic entry, n estimators with gyro, the same n
    // without it, and then the particle modes. If n were 5, entry 7 would be EstimatorOnly and
    // entry 11 SpeedParticles. Whatever lies beyond the known entries becomes ParticleGrid.
    constexpr int count = IRotationEstimationFactory::typeCount;
    if (entry == 0) return EstimationMode::Automatic;
    if (entry <= count) return EstimationMode::GyroAndEstimator;
    if (entry <= 2 * count) return EstimationMode::EstimatorOnly;
    if (entry == 2 * count + 1) return EstimationMode::SpeedParticles;
    return entry == 2 * count + 2 ? EstimationMode::Combined : EstimationMode::ParticleGrid;
}

static IRotationEstimationFactory::Type getEstimatorType(int entry) {
    // Both blocks list the estimators in the same order, so the remainder finds the type: if
    // typeCount were 5, entries 2 and 7 would both give type 1. Entry 0 wraps to the largest
    // unsigned number instead of -1, which keeps the remainder in range.
    const std::uint32_t position = static_cast<std::uint32_t>(entry) - 1;
    return static_cast<IRotationEstimationFactory::Type>(position % IRotationEstimationFactory::typeCount);
}

FusionSettings readFusionSettings(const IniFile& ini, const std::string& section) {
    const auto number = [&](const char* key) { return ini.getDouble(section, key); };
    // Fields that aren't named here keep the defaults of FusionSettings. The keys have to stay as
    // they are spelled, including "Threshhold", or values in existing files are no longer found.
    // One entry, lmodeSelected, gives both the mode and the estimator.
    return {.timeoutMs = ini.getInt(section, "timeout"),
            .slerpPerSecond = number("slerpPerSecond"),
            .rollContribution = number("RollContribution"),
            .fallbackSpeedKnots = number("FallbackSpeed"),
            .accSigma = number("AccSigma"),
            .magSigma = number("MagSigma"),
            .angularSigma = number("AngularSigma"),
            .useGPSFilter = ini.getFlag(section, "UseGPSFilter"),
            .maxAccG = number("MaxAcc"),
            .gpsK = number("gpsK"),
            .estimationMode = getEstimationMode(ini.getInt(section, "lmodeSelected")),
            .estimatorType = getEstimatorType(ini.getInt(section, "lmodeSelected")),
            .autoCalibFactor = number("autoCalibFactor"),
            .restAccThreshold = number("restAccThreshhold"),
            .restGyrThreshold = number("restGyrThreshhold"),
            .autoCalibRecoveryTime = number("autoCalibRecoveryTime")};
}

FlightStateIMU::ConfigMode readConfigMode(const IniFile& ini, const std::string& section) {
    const auto found = std::ranges::find(configModeStrings, std::string_view(ini.get(section, "configMode")));
    // A missing or unknown mode leads to the question instead of an error.
    if (found == configModeStrings.end()) return FlightStateIMU::ASK_USER;
    // The position in the table is the enum's value, so both have to keep the same order:
    // "EXT_GNSS_ONLY" is at 5 in each.
    return static_cast<FlightStateIMU::ConfigMode>(found - configModeStrings.begin());
}

void FlightStateIMUFactory::loadSetupFromIni(const IniFile& ini, const std::string& section) {
    settings_ = readFusionSettings(ini, section);
    configMode_ = readConfigMode(ini, section);
}

bool FlightStateIMUFactory::setup(IniFile& ini, const std::string& section) {
    // A cancelled dialog leaves the factory's fields alone. Otherwise they are read back from the
    // section, the one way from the dialog to here.
    if (!AttitudeSetupDialog(context_, estimators_).run(ini, section)) return false;
    loadSetupFromIni(ini, section);
    return true;
}

std::unique_ptr<ISensor> FlightStateIMUFactory::Create() {
    // The estimators go in by reference, so this factory has to outlive the sensors it makes.
    return std::make_unique<FlightStateIMU>(configMode_, context_, estimators_, settings_, nodrix_,
                                            nodrixClock_);
}

std::vector<ISensorData::Type> FlightStateIMUFactory::getSupportedDataTypes() const {
    using enum ISensorData::Type;
    return {GPS,          ATTITUDE,       HEADING,    ACCELERATION, POSITION,           ALTITUDE,
            GROUND_SPEED, VERTICAL_SPEED, TURN_RATE,  RAW,          INSIDE_TEMPERATURE, INSIDE_PRESSURE,
            TRAFFIC,      LOCALIZER,      GLIDESLOPE, UAT_UPLINK};
}

bool FlightStateIMUFactory::isDataTypeSupported(ISensorData::Type type) const {
    // The two beams are in the list below but are denied before it is searched, so the two methods
    // differ on purpose of this line.
    if (type == ISensorData::LOCALIZER || type == ISensorData::GLIDESLOPE) return false;
    return std::ranges::count(getSupportedDataTypes(), type) > 0;
}
