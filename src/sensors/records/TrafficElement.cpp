#include "sensors/records/TrafficElement.h"

#include <algorithm>
#include <cmath>
#include <iostream>

#include "foundation/text/strings.h"
#include "sensors/records/SensorRecord.h"
#include "sensors/records/plausibility.h"

namespace {

constexpr std::size_t nameSize = 9;

auto numbersOf(auto& element) {
    return std::tie(element.icaoAddress, element.longitude, element.latitude, element.altitude,
                    element.velocity, element.climbRate, element.squawk, element.capabilityIndex,
                    element.track);
}

}  // namespace

bool TrafficElement::hasPosition() const {
    constexpr double same = 1e-8;
    return std::abs(longitude - invalidAngle) >= same && std::abs(latitude - invalidAngle) >= same;
}

void TrafficElement::write(ByteWriter& image) const {
    writeFields(image, numbersOf(*this));
    std::array<char, nameSize> paddedName = {};
    std::copy_n(name.begin(), std::min(name.size(), nameSize), paddedName.begin());
    writeField(image, paddedName);
}

void TrafficElement::read(ByteReader& image) {
    readFields(image, numbersOf(*this));
    if (!isPosition(longitude, latitude)) longitude = latitude = invalidAngle;
    if (!areMeasurements(track)) track = invalidAngle;
    const std::string_view paddedName = image.text(nameSize);
    name = paddedName.substr(0, paddedName.find('\0'));
}

void TrafficElement::print() const {
    std::cout << "-> name: " + name + ", icaoAddress: " + convertToString(icaoAddress) +
                     ", longitude: " + roundToString(longitude, 6) +
                     ", latitude: " + roundToString(latitude, 6) +
                     ", altitude: " + convertToString(altitude) + ", velocity: " + convertToString(velocity) +
                     ", climbRate: " + convertToString(climbRate) + ", squawk: " + convertToString(squawk) +
                     ", capabilityIndex: " + convertToString(capabilityIndex) + "\n";
}
