#pragma once

#include <string>
#include <string_view>
#include <vector>

/// Cuts SF packets out of received bytes. A packet may arrive in any number of pieces, as long as its "PREA"
/// comes in one. Not locked.
class FusionProtocolParser {
public:
    void parse(std::string_view received);

    /// With their framing and a right checksum, in the order of arrival. Whoever reads them empties the list.
    std::vector<std::string> packets;

private:
    void processData();
    void addIfIntact(std::string_view packet);

    std::string buffer_;  // between two calls empty, or the beginning of a packet
};
