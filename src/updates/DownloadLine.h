#pragma once

#include <cstdint>
#include <optional>

#include "foundation/irrlicht.h"
#include "updates/packages/DownloadThread.h"

class Context;

/// The line above the menu that tells what is being fetched, how far and how fast.
class DownloadLine {
public:
    explicit DownloadLine(Context& context) : context_(context) {}

    /// Once a frame. The figures change only as often as one can read them.
    void update(const DownloadThread& downloads, double nowSecs);
    void render() const;
    /// The screen's height while it shows nothing.
    int getTop() const;

private:
    Context& context_;
    irr::core::stringw text_;  // empty while nothing is fetched
    double measuredSecs_ = 0;
    std::uint64_t measuredBytes_ = 0;
};
