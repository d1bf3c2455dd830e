#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "ahrs/series/DeltaRotationList.h"
#include "ahrs/sources/IRawSource.h"

/// What the sources have in one pass of the fusion thread. All numbers are finite.
struct RawSample {
    GPS_Data fix;
    std::string nmea;
    const IRawSource* gnssSource = nullptr;
    bool hasGnssSourceChanged = false;

    std::optional<Vector3d> acc;
    std::optional<Vector3d> gyro;
    std::optional<Vector3d> mag;
    std::optional<Vector3d> unCalibratedMag;
    Matrix3x3 integrated;
    DeltaRotation delta;  // ends with the pass

    std::optional<double> pressure;
    std::optional<double> temperature;
    std::optional<double> samplePeriod;

    bool areAllConnected = true;
    bool isConnectionLost = false;  // in this pass
    std::string connectionNews;     // lines for the user
};

/// The sources of the fusion engine. The first that is connected and has a fix gives it; all else comes from
/// the internal one.
class RawSources {
public:
    /// The receiver may be null.
    RawSources(std::unique_ptr<IRawSource> externalReceiver, std::unique_ptr<IRawSource> internal);

    /// Valid until the next call.
    const RawSample& read(double time);

    IRawSource& internal() const { return *entries_.back().source; }

private:
    enum class ConnectionState { Connected, NotYetConnected, Lost };

    struct Entry {
        std::unique_ptr<IRawSource> source;
        ConnectionState state;
    };

    bool checkConnection(Entry& entry);
    void readFix(IRawSource& source);
    void readSensors(IRawSource& source);
    /// False when the source's attitude is no number any more.
    bool readRotations(IRawSource& source, double time);

    std::vector<Entry> entries_;
    RawSample sample_;
};
