#pragma once

#include <cstdint>

/// Sorts out records that others have overtaken on the network.
class SDatSequence {
public:
    /// False, with a line in the log, for a number that lies too far back. After many such in a row the
    /// sender must have started anew, and any number is accepted.
    bool accept(std::uint8_t number);

private:
    std::uint8_t last_ = 0;  // accepted
    int rejections_ = 0;     // since then
};
