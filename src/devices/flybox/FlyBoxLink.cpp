#include "devices/flybox/FlyBoxLink.h"

#include <utility>

constexpr int passPeriodMs = 10;
constexpr int connectTimeOutMs = 1000;
constexpr double reconnectSecs = 2;
constexpr double silenceSecs = 2;       // after which the connection is lost
constexpr double longestRouteSecs = 2;  // after which nobody looks after the route any more
constexpr double longestSendPauseSecs = 1.5;
constexpr double shortestSendPauseSecs = 0.1;

FlyBoxLink::FlyBoxLink(const SensorManager& sensors, std::vector<IPv4Address> addresses, SensorClock clock)
    : addresses_(std::move(addresses)),
      clock_(std::move(clock)),
      records_(sensors, FlyBoxDecoder::getTypes()),
      buffer_(65536),
      lastAttemptSecs_(clock_.getSecs() - reconnectSecs),
      lastSentSecs_(clock_.getSecs() - longestSendPauseSecs),
      shared_{.records = {sensors, FlyBoxDecoder::getTypes()}},
      thread_([this](const std::stop_token& end) { FlyBoxConnectMain(end); }) {}

FlyBoxLink::News FlyBoxLink::takeNews(SensorRecords& records) {
    const std::lock_guard lock(mutex_);
    return {shared_.isConnected, records.takeNewsFrom(shared_.records), shared_.qnh};
}

void FlyBoxLink::setRoute(const ProcedureData& route) {
    const std::lock_guard lock(mutex_);
    shared_.route = route;
    shared_.routeSecs = clock_.getSecs();
}

void FlyBoxLink::FlyBoxConnectMain(const std::stop_token& end) {
    while (!end.stop_requested()) {
        exchangeWithSensor();
        const double now = clock_.getSecs();
        if (socket_) {
            sendIfDue(now);
            receive(now);
        } else {
            connectIfDue(now);
        }
        delay(passPeriodMs);
    }
}

void FlyBoxLink::exchangeWithSensor() {
    const std::lock_guard lock(mutex_);
    const bool wasActive = route_.active;
    route_ = clock_.getSecs() - shared_.routeSecs <= longestRouteSecs ? shared_.route : ProcedureData();
    sendSoon_ |= wasActive && !route_.active;
    shared_.isConnected = socket_ != nullptr;
    shared_.records.takeNewsFrom(records_);
    shared_.qnh = decoder_ ? decoder_->getQNH() : std::nullopt;
}

void FlyBoxLink::connectIfDue(double now) {
    if (now - lastAttemptSecs_ < reconnectSecs) return;
    lastAttemptSecs_ = now;
    socket_ = connectSocketForAddressList(addresses_, connectTimeOutMs);
    if (!socket_) return;
    decoder_.emplace(records_);
    lastReceivedSecs_ = clock_.getSecs();
    sendSoon_ = true;
}

void FlyBoxLink::sendIfDue(double now) {
    if (now - lastSentSecs_ <= (sendSoon_ ? shortestSendPauseSecs : longestSendPauseSecs)) return;
    lastSentSecs_ = now;
    sendSoon_ = false;
    const std::string sentences = route_.createSentences();
    socket_->send(sentences.data(), static_cast<unsigned>(sentences.size()));  // only silence ends the link
}

void FlyBoxLink::receive(double now) {
    const int size = socket_->recv(buffer_.data(), static_cast<unsigned>(buffer_.size()));
    if (size > 0) {
        lastReceivedSecs_ = now;
        sendSoon_ |=
            decoder_->decode({buffer_.data(), static_cast<std::size_t>(size)}, now, clock_.getTicks());
    } else if (now - lastReceivedSecs_ > silenceSecs) {
        socket_.reset();
        decoder_.reset();
        lastAttemptSecs_ = now;
    }
}
