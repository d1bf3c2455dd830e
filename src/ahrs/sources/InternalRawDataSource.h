#pragma once

#include "ahrs/sources/IRawSource.h"

/// The sensors built into the computer. This platform reads none of them: there are no samples, so nothing to
/// lock, and the receiver's fix stays empty.
class InternalRawDataSource final : public IRawSource {
public:
    std::string getName() const override { return "Internal Sensors"; }

    void receiveAndLockData(std::uint32_t) override {}
    void unLock() override {}

    bool hasReceiver() const override { return false; }
    bool getGPS(GPS_Data& fix) override {
        fix = {};
        return true;
    }
};
