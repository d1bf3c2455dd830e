#pragma once

#include "ahrs/series/DeltaRotationList.h"
#include "ahrs/sources/IRawSource.h"
#include "devices/SensorClock.h"
#include "sensors/records/Raw_Data.h"

/// Raw measurements that were taken elsewhere and come as whole records; until the first, those of a level
/// device at rest. Not locked: whoever feeds it and whoever reads it must take turns.
class ForwardedRawDataSource final : public IRawSource {
public:
    explicit ForwardedRawDataSource(SensorClock clock = {});

    /// Its rotation rate counts for all the time since the record before. Null changes nothing.
    void setData(const Raw_Data* record);

    std::string getName() const override { return "ForwardedRawDataSource"; }

    void receiveAndLockData(std::uint32_t) override {}
    void unLock() override {}

    bool getGPS(GPS_Data& fix) override;
    std::string getRawNMEA() override { return record_.nmea; }

    bool getAcc(Vector3d& acc) override;
    bool getGyro(Vector3d& radiansPerSec) override;
    bool getMag(Vector3d& mag) override;
    /// Always that of a level device: a record has the corrected one only.
    bool receiveUnCorrectedAcc(Vector3d& acc) override;

    /// As it was handed in, without what the gyroscope has felt since.
    bool getIntegratedMatrix(Matrix3x3& attitude) override;
    /// The times tell nothing: they stay at a marker, at most a microsecond apart.
    bool getDeltaMatrix(Matrix3x3& rotation, double& t0, double& t1) override;

    void setInterpolatedMatrix(const Matrix3x3& attitude) override { interpolated_ = attitude; }

private:
    static constexpr double noTime = -9999;

    const SensorClock clock_;
    double lastDataTime_;
    Raw_Data record_;
    Matrix3x3 interpolated_;
    DeltaRotation delta_{{}, noTime, noTime};
};
