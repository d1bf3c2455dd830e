#include "ahrs/fusion/ResultWriter.h"

#include "ahrs/series/ticks.h"

using enum ISensorData::Type;

ResultWriter::ResultWriter(const FusionSettings& settings, double now) : settings_(settings) {
    Raw_Data& raw = results_.records.raw;
    raw.acc = accAtRest;
    raw.mag = forwardAxis;
    raw.deltaT0 = now;
}

WarningLevels& ResultWriter::resetWarnings(const RawSample& sample, const GnssPath& gnss) {
    WarningLevels& levels = results_.warnings;
    levels.fill(ISensor::WRONG);
    for (const auto type : {GPS, POSITION, ALTITUDE, GROUND_SPEED, VERTICAL_SPEED})
        levels[type] = gnss.warningLevel();
    for (const auto type : {INSIDE_PRESSURE, INSIDE_TEMPERATURE, RAW, TRAFFIC, LOCALIZER, GLIDESLOPE})
        levels[type] = ISensor::GOOD;
    if (sample.gyro) levels[TURN_RATE] = ISensor::GOOD;
    return levels;
}

const FusionResults& ResultWriter::write(const RawSample& sample, const GnssPath& gnss,
                                         const InertialLists& lists, const References& references,
                                         double time) {
    writeGnss(gnss);
    if (settings_.attitudeEnabled) {
        writeAttitude(sample, lists, references);
    } else {
        writeAttitudeFromTrack(gnss, time);
    }
    if (!sample.gyro && !sample.mag && !gnss.fix().positionAvailable)
        results_.warnings[HEADING] = ISensor::WRONG;
    writeRaw(sample);
    writeSensors(sample, lists, time);

    IMUData& records = results_.records;
    records.attitude.timeStamp = records.heading.timeStamp = records.turnRate.timeStamp = tickOf(time);
    return results_;
}

void ResultWriter::writeGnss(const GnssPath& gnss) {
    IMUData& records = results_.records;
    const GPS_Data& fix = gnss.publishedFix();
    records.gps = fix;
    if (fix.positionAvailable) records.position = {fix.longitude, fix.latitude, fix.timeStamp};
    if (fix.altitudeAvailable) records.altitude = {fix.altitude, fix.timeStamp};
    if (gnss.isVelocityKnown()) records.verticalSpeed.verticalSpeed = gnss.velocity().value.Y;
    records.verticalSpeed.timeStamp = tickOf(gnss.velocity().time);
    if (gnss.fix().speedAvailable) records.groundSpeed = {gnss.fix().groundSpeed, gnss.fix().timeStamp};

    hasPosition_ |= fix.positionAvailable;
    hasAltitude_ |= fix.altitudeAvailable;
    hasGroundSpeed_ |= gnss.fix().speedAvailable;
    WarningLevels& levels = results_.warnings;
    if (!hasPosition_) levels[POSITION] = ISensor::WRONG;
    if (!hasAltitude_) levels[ALTITUDE] = levels[VERTICAL_SPEED] = ISensor::WRONG;
    if (!hasGroundSpeed_) levels[GROUND_SPEED] = ISensor::WRONG;
}

void ResultWriter::writeAttitude(const RawSample& sample, const InertialLists& lists,
                                 const References& references) {
    IMUData& records = results_.records;
    ISensor::WarningLevel& level = results_.warnings[ATTITUDE];
    if (sample.gyro && settings_.estimationMode != EstimationMode::EstimatorOnly) {
        records.attitude.orientation = sample.integrated;
    } else if (!references.attitudes.empty()) {
        records.attitude.orientation = references.attitudes.front();
    } else {
        level = std::max(level, ISensor::MAYBE_WRONG);  // the last one stays
    }
    // The estimators answer all the same, with a level attitude or from their last samples.
    if (!sample.acc) level = ISensor::WRONG;

    const Vector3d nose = records.attitude.orientation.getForwardVector();
    records.heading.heading = Angle0to360(std::atan2(nose.X, nose.Z) * degreesPerRadian);
    const Vector3d& rates = lists.bluredGyro();
    records.turnRate.turnRate = (rates.Y - settings_.rollContribution * rates.Z) * degreesPerRadian;
}

void ResultWriter::writeAttitudeFromTrack(const GnssPath& gnss, double time) {
    IMUData& records = results_.records;
    const double trackDeg = gnss.fix().groundTrack;
    if (gnss.isFixNew()) track_.add(trackDeg, time, TrackHistory::turnRateResolutionSecs);
    results_.warnings[ATTITUDE] = ISensor::WRONG;
    records.attitude.orientation = headingRotation(trackDeg);
    records.heading.heading = trackDeg;
    records.turnRate.turnRate = track_.degreesPerSec;
}

void ResultWriter::writeRaw(const RawSample& sample) {
    Raw_Data& raw = results_.records.raw;
    raw.gps = sample.fix;
    raw.nmea = sample.nmea;
    raw.acc = sample.acc.value_or(raw.acc);
    raw.gyr = sample.gyro.value_or(raw.gyr);
    raw.mag = sample.mag.value_or(raw.mag);
    raw.accAvail = sample.acc.has_value();
    raw.gyrAvail = sample.gyro.has_value();
    raw.magAvail = sample.mag.has_value();
    raw.gpsAvail = sample.gnssSource != nullptr;
    raw.integratedMatrix = sample.integrated;
    raw.deltaMatrix = raw.deltaMatrix * sample.delta.rotation;  // since the start: readers skip passes
    raw.deltaT1 = sample.delta.t1;
}

void ResultWriter::writeSensors(const RawSample& sample, const InertialLists& lists, double time) {
    IMUData& records = results_.records;
    const Vector3d& acc = lists.bluredAcc();
    records.acceleration = {acc.X, acc.Y, acc.Z};
    records.acceleration.timeStamp = sample.acc ? tickOf(time) : 0;
    const double pressure = sample.pressure ? pressure_.add(*sample.pressure, time) : Pressure_Data::missing;
    records.pressure = {pressure, true, tickOf(time)};
    records.temperature = {sample.temperature.value_or(Temperature_Data::missing), true, tickOf(time)};
}
