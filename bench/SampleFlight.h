#pragma once

#include <filesystem>
#include <memory>

#include "Receiver.h"
#include "shell/Context.h"

/// The program on its page of instruments, and a receiver that sends to it.
class SampleFlight {
public:
    explicit SampleFlight(irr::IrrlichtDevice& device);
    ~SampleFlight();

    /// Has the receiver send what the next frame takes in.
    void report();

    Context& getContext() { return *context_; }

private:
    std::filesystem::path prepareHome() const;

    const int port_;
    const std::filesystem::path home_;
    std::unique_ptr<Context> context_;
    Receiver receiver_;
};
