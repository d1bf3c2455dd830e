#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "sensors/records/UATUplink_Data.h"

/// A ground uplink with a frame of the text product for each text. It ends with the last frame.
inline UATUplinkPackage makeTextUplink(const std::vector<std::string>& texts) {
    constexpr std::string_view alphabet =
        "~ABCDEFGHIJKLMNOPQRSTUVWXYZ~~~\n| !\"#$%&'()*+,-./0123456789:;<=>?";
    constexpr int textProduct = 413;
    constexpr std::size_t headerSize = 8;
    UATUplinkPackage uplink(headerSize);
    for (const std::string& text : texts) {
        UATUplinkPackage frame = {textProduct >> 6, (textProduct << 2) & 0xFF, 0, 0};
        // Six bits a character, the highest first.
        const std::size_t firstBit = 8 * frame.size();
        frame.resize(frame.size() + (6 * text.size() + 7) / 8);
        for (std::size_t bit = 0; bit < 6 * text.size(); ++bit)
            if (alphabet.find(text[bit / 6]) >> (5 - bit % 6) & 1)
                frame[(firstBit + bit) / 8] |= 0x80 >> bit % 8;
        uplink.push_back(static_cast<std::uint8_t>(frame.size() >> 1));
        uplink.push_back(static_cast<std::uint8_t>(frame.size() << 7));
        uplink.insert(uplink.end(), frame.begin(), frame.end());
    }
    return uplink;
}
