/*
 * Each pass connects if there is no link, reads what has arrived, feeds it to the parser character
 * by character and closes a link that stays silent. A pass that can't connect reads nothing. Fix
 * and raw text stay in members, from which the getters answer.
 */
#include "ahrs/sources/ExternalRawDataSource.h"

constexpr int retryIntervalMs = 1000;
constexpr int warmUpMs = 10000;  // a receiver may be silent for this much longer after it was reached

// socket_ works on a raw pointer into link_, so link_ has to be declared first: it's then built
// earlier and destroyed later.
ExternalRawDataSource::ExternalRawDataSource(const BluetoothDevice& device, std::unique_ptr<IComSocket> link,
                                             int bufferSize, int dataTimeoutMs, int nmeaTimeoutMs)
    : name_("Bluetooth device: " + device.name + " | " + device.address),
      address_(device.address),
      dataTimeoutMs_(dataTimeoutMs),
      link_(std::move(link)),
      socket_(link_.get()),
      buffer_(std::max(bufferSize, 0)),
      parser_(NMEA_Parser::ANY_TALKER, nmeaTimeoutMs) {}

void ExternalRawDataSource::receiveAndLockData(std::uint32_t nowMs) {
    if (!isConnected_) connect(nowMs);
    if (!isConnected_) return;
    read(nowMs);
    closeIfSilent(nowMs);
}

bool ExternalRawDataSource::getGPS(GPS_Data& fix) {
    if (fix_) fix = *fix_;
    return fix_.has_value();
}

void ExternalRawDataSource::connect(std::uint32_t nowMs) {
    if (lastAttemptMs_ && TimeDiff(nowMs, *lastAttemptMs_) <= retryIntervalMs) return;
    lastAttemptMs_ = nowMs;
    isConnected_ = socket_.tryConnectSocket(address_) == ConcurrentComSocket::JustConnected;
    // Silence counts from the new connection, not from the last data of the link before.
    if (isConnected_) connectedMs_ = lastReceivedMs_ = nowMs;
}

void ExternalRawDataSource::read(std::uint32_t nowMs) {
    const int count = socket_.recv(buffer_.data(), static_cast<int>(buffer_.size()));
    // A negative count gives an empty text, like 0.
    rawText_.assign(buffer_.begin(), buffer_.begin() + std::max(count, 0));
    for (const char c : rawText_)
        if (parser_.doStep(c)) fix_ = parser_.getGPSData();
    if (count > 0) lastReceivedMs_ = nowMs;
}

void ExternalRawDataSource::closeIfSilent(std::uint32_t nowMs) {
    if (TimeDiff(nowMs, lastReceivedMs_) <= dataTimeoutMs_) return;
    // With a dataTimeoutMs of 5000 even a mute link lives for 15 s; later, more than 5 s of
    // silence end it.
    if (TimeDiff(nowMs, connectedMs_) - warmUpMs <= dataTimeoutMs_) return;
    hasTimedOut_ = true;
    isConnected_ = false;
    socket_.closeSocket();
    // Makes the next attempt wait for the retry interval too.
    lastAttemptMs_ = nowMs;
}
