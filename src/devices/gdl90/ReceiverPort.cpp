#include "devices/gdl90/ReceiverPort.h"

#include <unistd.h>

#include <map>
#include <utility>

#include "foundation/clock.h"

/// The port of a device that was given up while a thread was opening it. Null when that is done.
static std::weak_ptr<RS232>& getFormerPort(const std::string& device) {
    static std::map<std::string, std::weak_ptr<RS232>> ports;
    return ports[device];
}

ReceiverPort::ReceiverPort(std::string device, std::function<void(RS232&)> open,
                           std::function<void()> tellOfFailure)
    : device_(std::move(device)),
      tellOfFailure_(std::move(tellOfFailure)),
      opening_(0, [port = port_, open = std::move(open), former = getFormerPort(device_)] {
          // It would still set its own baud rate.
          while (!former.expired()) delay(10);
          open(*port);
      }) {
    if (!tryToOpen()) std::exchange(tellOfFailure_, nullptr)();
}

ReceiverPort::~ReceiverPort() {
    if (opening_.isFinished())
        port_->close();
    else
        getFormerPort(device_) = port_;
}

int ReceiverPort::recv(char* buffer, unsigned size) {
    constexpr double periodSecs = 1;
    if (!opening_.isFinished()) return 0;
    const auto tellOfFailure = std::exchange(tellOfFailure_, nullptr);
    if (port_->isOpen()) return port_->recv(buffer, size);
    if (tellOfFailure) tellOfFailure();
    if (getSecs() - lastTrySecs_ >= periodSecs) tryToOpen();
    return 0;
}

/// False when there is nothing to open.
bool ReceiverPort::tryToOpen() {
    lastTrySecs_ = getSecs();
    return access(device_.c_str(), R_OK | W_OK) == 0 && opening_.execute(nullptr);
}
