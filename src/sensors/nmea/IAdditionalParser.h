#pragma once

#include <string_view>
#include <vector>

/// Gets the sentences that an NMEA_Parser doesn't take itself.
class IAdditionalParser {
public:
    virtual ~IAdditionalParser() = default;

    /// `fields` is never empty: the first one is the address, such as "GPRMC", or an empty text between two
    /// sentences. They are gone when the call returns. True when the sentence was taken.
    virtual bool parse(const std::vector<std::string_view>& fields, bool checksumValid) = 0;
};
