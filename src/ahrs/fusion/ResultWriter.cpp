/*
 * Turns one pass of the fusion into the records and warning levels that readers get. write() first
 * copies the GNSS fix and feeds its track to track_, then takes heading and turn rate either from
 * the attitude or, when none is known, from the ground track. Raw and smoothed sensor values
 * follow. The levels come last, because judge() reads the flags that writeGnss() sets. All passes
 * share results_, so what one pass leaves alone still holds the value of an earlier one.
 */
#include "ahrs/fusion/ResultWriter.h"

#include "ahrs/series/ticks.h"

using enum ISensorData::Type;

ResultWriter::ResultWriter(const FusionSettings& settings, double now) : settings_(settings) {
    Raw_Data& raw = results_.records.raw;
    // These two stand in until the first real reading, because writeRaw() falls back on the value
    // already stored.
    raw.acc = accAtRest;
    raw.mag = forwardAxis;
    raw.deltaT0 = now;
}

const FusionResults& ResultWriter::write(const RawSample& sample, const GnssPath& gnss,
                                         const InertialLists& lists, const References& references,
                                         double time) {
    writeGnss(gnss);
    // Has to come before writeTrack(), which takes its turn rate from track_. A pass without a new
    // fix would only add the same track again.
    if (gnss.isFixNew()) track_.add(gnss.fix().groundTrack, time, TrackHistory::turnRateResolutionSecs);
    if (isAttitudeKnown(sample, gnss, references)) {
        writeAttitude(sample, lists, references, time);
    } else {
        writeTrack(gnss, time);
    }
    writeRaw(sample);
    writeSensors(sample, lists, time);
    judge(sample, gnss, references);
    return results_;
}

/// In flight only a gyroscope tells a turn from level flight. Without one, gravity shows the attitude of an
/// aircraft that certainly stands still.
bool ResultWriter::isAttitudeKnown(const RawSample& sample, const GnssPath& gnss,
                                   const References& references) const {
    if (!settings_.attitudeEnabled) return false;
    // This case uses the integrated rotation and needs no reference attitude. The last line must
    // ask for one, because writeAttitude() then calls front() on that list.
    if (sample.gyro && settings_.estimationMode != EstimationMode::EstimatorOnly) return true;
    const bool isStanding = sample.acc && gnss.quality() == GnssPath::Quality::Good && gnss.isSlow();
    return !references.attitudes.empty() && (sample.gyro || isStanding);
}

void ResultWriter::judge(const RawSample& sample, const GnssPath& gnss, const References& references) {
    WarningLevels& levels = results_.warnings;
    // Every level starts at the worst and is raised only where this pass gives a reason.
    levels.fill(ISensor::WRONG);
    for (const auto type : {INSIDE_PRESSURE, INSIDE_TEMPERATURE, RAW, TRAFFIC, LOCALIZER, GLIDESLOPE})
        levels[type] = ISensor::GOOD;
    if (sample.acc) levels[ACCELERATION] = ISensor::GOOD;
    if (sample.gyro) levels[TURN_RATE] = ISensor::GOOD;

    levels[GPS] = gnss.warningLevel();
    // The three flags stay set, so once a position has come, its level is GOOD or MAYBE_WRONG and
    // no longer WRONG.
    if (hasPosition_) levels[POSITION] = gnss.warningLevel();
    if (hasAltitude_) levels[ALTITUDE] = levels[VERTICAL_SPEED] = gnss.warningLevel();
    if (hasGroundSpeed_) levels[GROUND_SPEED] = gnss.warningLevel();

    // The same question as in write(), so the heading level belongs to the source that the heading
    // was taken from.
    if (isAttitudeKnown(sample, gnss, references)) {
        // Without acceleration the estimators answer all the same, from their last samples.
        if (sample.acc) levels[ATTITUDE] = references.levels[ATTITUDE];
        levels[HEADING] = references.levels[HEADING];
    } else if (gnss.fix().trackAvailable) {
        levels[HEADING] = gnss.warningLevel();
    }
}

void ResultWriter::writeGnss(const GnssPath& gnss) {
    IMUData& records = results_.records;
    const GPS_Data& fix = gnss.publishedFix();  // carried on since it was measured
    const std::uint32_t measured = gnss.fix().timeStamp;
    records.gps = fix;
    // The published fix may carry a time stamp that was moved on along with its position. The
    // records state when the fix was measured.
    records.gps.timeStamp = measured;
    const bool hasFix = gnss.fix().hasFix();
    if (hasFix && fix.positionAvailable) records.position = {fix.longitude, fix.latitude, measured};
    if (hasFix && fix.altitudeAvailable) records.altitude = {fix.altitude, measured};
    if (gnss.isVelocityKnown()) records.verticalSpeed.verticalSpeed = gnss.velocity().value.Y;
    records.verticalSpeed.timeStamp = tickOf(gnss.velocity().time);
    if (gnss.fix().speedAvailable) records.groundSpeed = {gnss.fix().groundSpeed, measured};

    hasPosition_ |= fix.positionAvailable;
    hasAltitude_ |= fix.altitudeAvailable;
    hasGroundSpeed_ |= gnss.fix().speedAvailable;
}

void ResultWriter::writeAttitude(const RawSample& sample, const InertialLists& lists,
                                 const References& references, double time) {
    IMUData& records = results_.records;
    const bool isIntegrated = sample.gyro && settings_.estimationMode != EstimationMode::EstimatorOnly;
    // front() relies on isAttitudeKnown(), which lets this case through only with a list that
    // isn't empty.
    records.attitude.orientation = isIntegrated ? sample.integrated : references.attitudes.front();
    const Vector3d nose = records.attitude.orientation.getForwardVector();
    // A nose along +Z gives 0° and one along +X gives 90°. Along -X atan2 gives -90°, which
    // becomes 270°.
    records.heading.heading = Angle0to360(std::atan2(nose.X, nose.Z) * degreesPerRadian);
    const Vector3d& rates = lists.bluredGyro();
    // Part of the roll rate is taken off the yaw rate. With a contribution of 0.1, a yaw of 0.05
    // rad/s and a roll of 0.1 rad/s leave 0.04 rad/s, about 2.3° per second.
    records.turnRate.turnRate = (rates.Y - settings_.rollContribution * rates.Z) * degreesPerRadian;
    records.attitude.timeStamp = records.heading.timeStamp = records.turnRate.timeStamp = tickOf(time);
}

void ResultWriter::writeTrack(const GnssPath& gnss, double time) {
    if (!gnss.isFixNew() || !gnss.fix().trackAvailable) return;
    IMUData& records = results_.records;
    const double trackDeg = gnss.fix().groundTrack;
    // With attitude enabled but unknown at the moment, the last orientation stays. Only when it is
    // switched off does the track replace it.
    if (!settings_.attitudeEnabled) records.attitude.orientation = headingRotation(trackDeg);
    records.heading = {trackDeg, tickOf(time)};
    records.turnRate = {track_.degreesPerSec, tickOf(time)};
}

void ResultWriter::writeRaw(const RawSample& sample) {
    Raw_Data& raw = results_.records.raw;
    raw.gps = sample.fix;
    raw.nmea = sample.nmea;
    // A missing reading leaves the last one in place, so readers need the flags below to tell
    // whether a value is from this pass.
    raw.acc = sample.acc.value_or(raw.acc);
    raw.gyr = sample.gyro.value_or(raw.gyr);
    raw.mag = sample.mag.value_or(raw.mag);
    raw.accAvail = sample.acc.has_value();
    raw.gyrAvail = sample.gyro.has_value();
    raw.magAvail = sample.mag.has_value();
    raw.gpsAvail = sample.gnssSource != nullptr;
    raw.integratedMatrix = sample.integrated;
    raw.deltaMatrix = raw.deltaMatrix * sample.delta.rotation;  // since the start: readers skip passes
    // deltaT0 stays at the time of construction, so the accumulated rotation spans deltaT0 to
    // deltaT1.
    raw.deltaT1 = sample.delta.t1;
}

void ResultWriter::writeSensors(const RawSample& sample, const InertialLists& lists, double time) {
    IMUData& records = results_.records;
    const Vector3d& acc = lists.bluredAcc();
    records.acceleration = {acc.X, acc.Y, acc.Z};
    // The smoothed value is written even without a new reading, and a time stamp of 0 then marks
    // it.
    records.acceleration.timeStamp = sample.acc ? tickOf(time) : 0;
    // A missing reading bypasses the filter, so the marker doesn't distort the smoothed pressure.
    const double pressure = sample.pressure ? pressure_.add(*sample.pressure, time) : Pressure_Data::missing;
    records.pressure = {pressure, true, tickOf(time)};
    records.temperature = {sample.temperature.value_or(Temperature_Data::missing), true, tickOf(time)};
}
