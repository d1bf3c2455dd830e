#include "sensors/records/UATUplink_Data.h"

#include <algorithm>
#include <iostream>
#include <iterator>

#include "foundation/files/ByteReader.h"
#include "foundation/text/strings.h"

namespace {

constexpr std::size_t numberSize = 4;  // in front of the packages, and of each of them

}

void UATUplink_Data::write(ByteWriter& image) {
    std::size_t size = numberSize;
    for (const UATUplinkPackage& package : packages) size += numberSize + package.size();
    if (size > imageCapacity_) {
        imageCapacity_ = std::max(2 * imageCapacity_, size);
        std::cout << "realloc bufLen: " + convertToString(imageCapacity_) + "\n";
    }
    image.reserve(imageCapacity_);

    image.little<std::uint32_t>(static_cast<std::uint32_t>(packages.size()));
    for (const UATUplinkPackage& package : packages) {
        image.little<std::uint32_t>(static_cast<std::uint32_t>(package.size()));
        image.bytes(package);
    }
}

bool UATUplink_Data::deserialize(std::string_view image) {
    ByteReader reader(image);
    const std::size_t count = reader.little<std::uint32_t>();
    packages.assign(std::min(count, reader.left() / numberSize), {});
    for (UATUplinkPackage& package : packages) {
        const auto bytes = reader.bytes(reader.little<std::uint32_t>());
        package.assign(bytes.begin(), bytes.end());
    }
    return true;
}

void UATUplink_Data::print() const {
    std::cout << "UAT Package Count: " + convertToString(packages.size()) + "\n";
    for (std::size_t i = 0; i < packages.size(); ++i) {
        std::cout << "UAT Package " + convertToString(i) + " has length " +
                         convertToString(packages[i].size()) + "\n";
    }
}

bool readImage(ISensorData& record, std::string_view image, bool isNew) {
    auto* const uplinks = isNew ? dynamic_cast<UATUplink_Data*>(&record) : nullptr;
    if (!uplinks) return record.deserialize(image);
    UATUplink_Data next;
    const bool isRead = next.deserialize(image);
    std::ranges::move(next.packages, std::back_inserter(uplinks->packages));
    return isRead;
}
