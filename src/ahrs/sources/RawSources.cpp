/*
 * Merges the sources into the one sample that a pass of the fusion works on. read() clears what
 * belongs to a single pass, then locks one source after the other, notes its connection, and takes
 * the fix from the first that offers one and the sensors from the internal one. Numbers that
 * aren't finite are stopped here: a sensor value becomes empty, while fix and attitude keep their
 * last good state.
 */
#include "ahrs/sources/RawSources.h"

#include <utility>

#include "ahrs/series/ticks.h"

// The square makes this false for 1e200 too, which is finite but overflows when squared.
static bool isFinite(double value) { return std::isfinite(value * value); }

static bool isFinite(const GPS_Data& fix) {
    return isFinite(Vector3d(fix.longitude, fix.latitude, fix.altitude)) && isFinite(fix.groundSpeed) &&
           isFinite(fix.groundTrack);
}

/// A single value that is no number would stay in every filter behind it.
template <class Value>
static std::optional<Value> readFinite(IRawSource& source, bool (IRawSource::*get)(Value&)) {
    Value value{};
    // One bad component drops the whole vector.
    if (!(source.*get)(value) || !isFinite(value)) return {};
    return value;
}

// The order matters: the receiver is asked for a fix first, and internal() relies on its source
// being the last entry. NotYetConnected differs from both states that checkConnection() can find,
// so the first pass reports the receiver either way.
RawSources::RawSources(std::unique_ptr<IRawSource> externalReceiver, std::unique_ptr<IRawSource> internal) {
    if (externalReceiver) entries_.push_back({std::move(externalReceiver), ConnectionState::NotYetConnected});
    entries_.push_back({std::move(internal), ConnectionState::Connected});
}

const RawSample& RawSources::read(double time) {
    const IRawSource* previousGnssSource = std::exchange(sample_.gnssSource, nullptr);
    sample_.nmea.clear();
    sample_.connectionNews.clear();
    sample_.areAllConnected = true;
    sample_.isConnectionLost = false;

    bool isAttitudeSound = true;
    for (Entry& entry : entries_) {
        const RawSourceLock lock(*entry.source, tickOf(time));
        // checkConnection() stands on the left so that it runs for each source, even when a fix
        // has been found.
        if (checkConnection(entry) && !sample_.gnssSource) readFix(*entry.source);
        if (entry.source.get() != &internal()) continue;
        readSensors(internal());
        isAttitudeSound = readRotations(internal(), time);
    }
    // Gives the source the last good attitude to go on from. This waits until the loop has
    // released the lock, because setters take it themselves.
    if (!isAttitudeSound) internal().setInterpolatedMatrix(sample_.integrated);

    if (!sample_.gnssSource) sample_.fix = {};
    sample_.hasGnssSourceChanged = sample_.gnssSource != previousGnssSource;
    return sample_;
}

bool RawSources::checkConnection(Entry& entry) {
    const bool isConnected = entry.source->getConnectivity();
    const ConnectionState state = isConnected ? ConnectionState::Connected : ConnectionState::Lost;
    if (std::exchange(entry.state, state) != state) {
        sample_.connectionNews += isConnected ? "Connection established: " : "Connection lost: ";
        sample_.connectionNews += entry.source->getName() + '\n';
        if (!isConnected) sample_.isConnectionLost = true;
    }
    if (!isConnected) sample_.areAllConnected = false;
    return isConnected;
}

void RawSources::readFix(IRawSource& source) {
    sample_.nmea = source.getRawNMEA();
    GPS_Data fix;
    if (!source.getGPS(fix)) return;
    // Set even when the numbers turn out bad, so that one such fix neither passes the turn to the
    // next source nor counts as a change of source.
    sample_.gnssSource = &source;
    if (isFinite(fix)) sample_.fix = fix;  // else the last one ages
}

void RawSources::readSensors(IRawSource& source) {
    sample_.samplePeriod = readFinite(source, &IRawSource::getSamplePeriod);
    sample_.temperature = readFinite(source, &IRawSource::getTemperature);
    sample_.pressure = readFinite(source, &IRawSource::getPressure);
    sample_.acc = readFinite(source, &IRawSource::getAcc);
    sample_.gyro = readFinite(source, &IRawSource::getGyro);
    sample_.mag = readFinite(source, &IRawSource::getMag);
    sample_.unCalibratedMag =
        sample_.mag ? readFinite(source, &IRawSource::getUnCalibratedMag) : std::nullopt;
}

bool RawSources::readRotations(IRawSource& source, double time) {
    DeltaRotation delta;
    source.getDeltaMatrix(delta.rotation, delta.t0, delta.t1);
    if (!isFinite(delta.rotation) || !isFinite(delta.t1 - delta.t0)) delta = {};
    // The source's clock may differ from the fusion's, so only the length of its span counts. From
    // 100.00 to 100.02 there becomes 4.98 to 5.00 at time 5.
    sample_.delta = {delta.rotation, time - (delta.t1 - delta.t0), time};

    // Starts with the last good attitude, which stays if the source writes none.
    Matrix3x3 integrated = sample_.integrated;
    source.getIntegratedMatrix(integrated);
    if (!isFinite(integrated)) return false;
    sample_.integrated = integrated;
    return true;
}
