#include "sensors/uat/informationFrames.h"

static unsigned getFrameHeader(std::size_t offset, const UATUplinkPackage& package) {
    if (package.size() < uatIFrameHeaderSize || offset > package.size() - uatIFrameHeaderSize) return 0;
    return package[offset] << 8 | package[offset + 1];
}

unsigned getUATIFrameLength(std::size_t offset, const UATUplinkPackage& package) {
    return getFrameHeader(offset, package) >> 7;
}

unsigned getUATIFrameType(std::size_t offset, const UATUplinkPackage& package) {
    return getFrameHeader(offset, package) & 15;
}

std::size_t getNextUATIFrameOffset(std::size_t offset, const UATUplinkPackage& package) {
    const std::size_t next = offset + uatIFrameHeaderSize + getUATIFrameLength(offset, package);
    if (next + uatIFrameHeaderSize >= package.size()) return 0;
    return getUATIFrameLength(next, package) == 0 ? package.size() : next;
}
