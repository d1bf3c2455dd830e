#include "sensors/uat/UATUplinkHeader.h"

#include <cstdio>

#include "sensors/uat/BitReader.h"

void UATUplinkHeader::print() const {
    std::printf(
        "UATUplinkHeader: \npositionValid: %i\nutcCoupled: %i\nappDataValid: %i\nsitePos: %f, %f\n"
        "slotId: %i\ntisbSiteId: %i\n",
        positionValid, utcCoupled, appDataValid, longitude, latitude, slotId, tisbSiteId);
}

UATUplinkHeader readUATUplinkHeader(const UATUplinkPackage& package) {
    constexpr double unit = 360. / (1 << 24);  // degrees
    BitReader bits(package);
    UATUplinkHeader header;
    header.latitude = bits.take(23) * unit;
    if (header.latitude > 90) header.latitude -= 180;
    header.longitude = bits.take(24) * unit;
    header.positionValid = bits.take(1);
    header.utcCoupled = bits.take(1);
    bits.take(1);
    header.appDataValid = bits.take(1);
    header.slotId = static_cast<int>(bits.take(5));
    header.tisbSiteId = static_cast<int>(bits.take(4));
    return header;
}
