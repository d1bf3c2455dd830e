#pragma once

#include <cstdint>

/// Sorts out records that others have overtaken on the network.
class SDatSequence {
public:
    /// False, with a line in the log, for a number that lies too far back. After many such in a row the
    /// sender must have started anew, and any number is accepted. So it is after a pause: nothing is under
    /// way for so long, and the numbers of a sender that has little to send go round meanwhile.
    bool accept(std::uint8_t number, std::uint64_t nowMs);

private:
    std::uint8_t last_ = 0;  // accepted
    std::uint64_t lastMs_ = 0;
    int rejections_ = 0;  // since then
};
