#pragma once

#include <functional>
#include <memory>
#include <string>

#include "foundation/threads/AParallelFunction.h"
#include "net/ICommunicationEndpoint.h"
#include "net/RS232.h"

/// A receiver's serial port. It is tried once a second until it opens, and again after its plug has slipped.
/// That may take seconds, so a thread does it. Main thread only.
class ReceiverPort final : public ICommunicationEndpoint {
public:
    /// `open` runs on the thread. `tellOfFailure` is called once, when the first try has failed.
    ReceiverPort(std::string device, std::function<void(RS232&)> open, std::function<void()> tellOfFailure);

    /// Doesn't wait for the thread: that closes the port as soon as it has opened it.
    ~ReceiverPort() override;

    int recv(char* buffer, unsigned size) override;
    bool send(const char*, unsigned) override { return false; }

private:
    bool tryToOpen();

    const std::string device_;
    std::function<void()> tellOfFailure_;                            // null when the first try is over
    const std::shared_ptr<RS232> port_ = std::make_shared<RS232>();  // the thread's while that runs
    LambdaParallelFunction opening_;
    double lastTrySecs_ = 0;
};
