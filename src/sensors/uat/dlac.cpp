#include "sensors/uat/dlac.h"

#include <string_view>

#include "sensors/uat/BitReader.h"

constexpr unsigned blankRun = 28;  // the next code counts the blanks

constexpr std::string_view dlacAlphabetClean =
    " ABCDEFGHIJKLMNOPQRSTUVWXYZ \t \n| !\"#$%&'()*+,-./0123456789:;<=>?";
static_assert(dlacAlphabetClean.size() == 64);

std::string decodeDlac(std::span<const std::uint8_t> data) {
    std::string text;
    BitReader bits(data);
    for (std::size_t codes = data.size() * 8 / 6; codes > 0; --codes) {
        const unsigned code = bits.take(6);
        if (code != blankRun) {
            text += dlacAlphabetClean[code];
        } else if (codes > 1) {
            --codes;
            text.append(bits.take(6), ' ');
        }
    }
    return text;
}
