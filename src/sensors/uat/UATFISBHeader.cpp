#include "sensors/uat/UATFISBHeader.h"

#include <cstdio>

#include "sensors/uat/BitReader.h"
#include "sensors/uat/fisbProducts.h"
#include "sensors/uat/informationFrames.h"

void UATFISBHeader::print() const {
    std::printf("UATFISBHeader:\na_flag: %i g_flag: %i p_flag: %i s_flag: %i", a_flag, g_flag, p_flag,
                s_flag);
    std::printf("monthday_valid: %i seconds_valid: %i\n", monthday_valid, seconds_valid);
    std::printf("product_id: %i product name: %s format: %s\n", product_id, getFISBProductName(product_id),
                FISBFormatText[getFISBProductFormat(product_id)]);
    std::printf("month: %i day: %i hours: %i minutes: %i seconds: %i\n", month, day, hours, minutes, seconds);
    std::printf("length: %zu\n", payload.size());
}

bool readUATFISBHeader(UATFISBHeader& header, std::size_t offset, const UATUplinkPackage& package) {
    if (package.size() < uatIFrameHeaderSize || offset > package.size() - uatIFrameHeaderSize) {
        std::fputs("currentIFrameOffset at end of package.\n", stderr);
        return false;
    }
    const std::size_t length = getUATIFrameLength(offset, package);
    if (length < 4) return false;
    if (length > package.size() - offset - uatIFrameHeaderSize) {
        std::fputs("IFrame length > remaining uat uplink package length.\n", stderr);
        return false;
    }
    const auto frame = std::span(package).subspan(offset + uatIFrameHeaderSize, length);

    UATFISBHeader read = header;
    BitReader bits(frame);
    read.a_flag = bits.take(1);
    read.g_flag = bits.take(1);
    read.p_flag = bits.take(1);
    read.product_id = static_cast<std::uint16_t>(bits.take(11));
    read.s_flag = bits.take(1);
    read.monthday_valid = bits.take(1);
    read.seconds_valid = bits.take(1);
    const std::size_t headerSize = 4 + read.monthday_valid + read.seconds_valid;
    if (length < headerSize) return false;

    const auto take = [&bits](int width) { return static_cast<std::uint8_t>(bits.take(width)); };
    if (read.monthday_valid) {
        read.month = take(4);
        read.day = take(5);
    }
    read.hours = take(5);
    read.minutes = take(6);
    if (read.seconds_valid) read.seconds = take(6);
    read.payload = frame.subspan(headerSize);
    header = read;
    return true;
}
