#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "ahrs/sources/IRawSource.h"
#include "net/ConcurrentComSocket.h"
#include "net/bluetooth/BluetoothDevice.h"
#include "sensors/nmea/NMEA_Parser.h"

/// A satellite receiver that sends NMEA sentences over Bluetooth. Keeps trying to reach it. All samples come
/// in receiveAndLockData(), so it needs no lock and belongs to the fusion thread alone.
class ExternalRawDataSource final : public IRawSource {
public:
    ExternalRawDataSource(const BluetoothDevice& device, std::unique_ptr<IComSocket> link, int bufferSize,
                          int dataTimeoutMs, int nmeaTimeoutMs);

    std::string getName() const override { return name_; }

    void receiveAndLockData(std::uint32_t nowMs) override;
    void unLock() override {}

    bool getConnectivity() const override { return isConnected_; }
    bool getCompatibility() const override { return fix_ || !hasTimedOut_; }

    /// The last fix stays when the link is lost.
    bool getGPS(GPS_Data& fix) override;
    std::string getRawNMEA() override { return rawText_; }

private:
    void connect(std::uint32_t nowMs);
    void read(std::uint32_t nowMs);
    void closeIfSilent(std::uint32_t nowMs);

    const std::string name_;
    const std::string address_;
    const int dataTimeoutMs_;

    std::unique_ptr<IComSocket> link_;
    ConcurrentComSocket socket_;
    bool isConnected_ = false;
    bool hasTimedOut_ = false;
    std::optional<std::uint32_t> lastAttemptMs_;
    std::uint32_t connectedMs_ = 0;
    std::uint32_t lastReceivedMs_ = 0;

    std::vector<char> buffer_;
    std::string rawText_;  // of the last pass
    NMEA_Parser parser_;
    std::optional<GPS_Data> fix_;
};
