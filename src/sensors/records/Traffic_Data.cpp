#include "sensors/records/Traffic_Data.h"

#include <iostream>

#include "foundation/files/ByteReader.h"
#include "foundation/text/strings.h"
#include "sensors/core/faultReports.h"

void Traffic_Data::write(ByteWriter& image) {
    image.little<std::uint8_t>(version);
    for (const auto& [address, target] : targets) target.write(image);
}

bool Traffic_Data::deserialize(std::string_view image) {
    targets.clear();
    if (image.empty()) return true;
    ByteReader reader(image);
    version = reader.little<std::uint8_t>();
    while (reader.left() > 0) {
        if (reader.left() < TrafficElement::imageSize) {
            if (mayReportFault()) std::cout << "Error: Wrong traffic format.\n";
            return true;
        }
        TrafficElement target;
        target.read(reader);
        targets.insert_or_assign(target.icaoAddress, std::move(target));
    }
    return true;
}

void Traffic_Data::print() const {
    std::cout << "Traffic data version: " + convertToString(int{version}) + "\n";
    for (const auto& [address, target] : targets) target.print();
}
