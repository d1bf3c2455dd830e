#include "devices/forwarding/SDatRecord.h"

#include <algorithm>

#include "foundation/files/ByteReader.h"

constexpr std::size_t checksumIndex = 12;

std::uint8_t calcCheckSum(std::string_view bytes, std::size_t skipIndex) {
    unsigned sum = 0;
    for (const char byte : bytes) sum += static_cast<std::uint8_t>(byte);
    if (skipIndex < bytes.size()) sum -= static_cast<std::uint8_t>(bytes[skipIndex]);
    return static_cast<std::uint8_t>(sum);
}

std::optional<SDatRecord> SDatRecord::read(std::string_view& bytes) {
    ByteReader reader(bytes);
    reader.text(magic.size());
    const auto type = reader.little<std::int32_t>();
    const auto length = reader.little<std::int32_t>();
    const auto checksum = reader.little<std::uint8_t>();
    const int warning = reader.little<std::uint8_t>();
    const auto sequenceNumber = reader.little<std::uint8_t>();
    const std::string_view image = reader.text(static_cast<std::size_t>(std::max(length, 0)));
    if (!reader.ok()) {
        bytes = {};
        return {};
    }
    if (length < 0 || type < 0 || type >= ISensorData::typeCount) {
        bytes.remove_prefix(magic.size());
        return {};
    }

    SDatRecord record{static_cast<ISensorData::Type>(type),
                      static_cast<ISensor::WarningLevel>(std::min<int>(warning, ISensor::WRONG)),
                      sequenceNumber, image};
    record.isChecksumRight = checksum == calcCheckSum(bytes.substr(0, record.size()), checksumIndex);
    bytes.remove_prefix(record.size());
    return record;
}

void SDatRecord::write(ByteWriter& datagram) const {
    const std::size_t start = datagram.getBytes().size();
    datagram.text(magic);
    datagram.little<std::int32_t>(type);
    datagram.little<std::int32_t>(static_cast<std::int32_t>(image.size()));
    const int sum = calcCheckSum(std::string_view(datagram.getBytes()).substr(start)) + warning +
                    sequenceNumber + calcCheckSum(image);
    datagram.little<std::uint8_t>(static_cast<std::uint8_t>(sum));
    datagram.little<std::uint8_t>(static_cast<std::uint8_t>(warning));
    datagram.little<std::uint8_t>(sequenceNumber);
    datagram.text(image);
}
