#pragma once

#include <filesystem>
#include <memory>

#include "Receiver.h"
#include "shell/Context.h"

/// The program on a page of the standard layout, and a receiver that sends to it.
class SampleFlight {
public:
    enum Page { ViewAndMap = 0, ViewMapAndSideView = 4, Instruments = 5 };

    /// The sample land takes some seconds to make.
    explicit SampleFlight(irr::IrrlichtDevice& device, Page page = Instruments, bool withLand = false);
    ~SampleFlight();

    /// Has the receiver send what the next frame takes in.
    void report();

    Context& getContext() { return *context_; }

private:
    std::filesystem::path prepareHome(bool withLand) const;

    const int port_;
    const std::filesystem::path home_;
    std::unique_ptr<Context> context_;
    Receiver receiver_;
};
