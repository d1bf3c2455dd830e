#include "sensors/records/Raw_Data.h"

#include <iostream>

#include "foundation/text/strings.h"
#include "sensors/core/faultReports.h"

namespace {

std::string toLine(const char* name, const irr::core::vector3d<double>& vector) {
    return std::string(name) + ": " + convertToString(vector.X) + ", " + convertToString(vector.Y) + ", " +
           convertToString(vector.Z) + "\n";
}

}  // namespace

void Raw_Data::write(ByteWriter& image) {
    const std::string_view fix = gps.serialize();
    image.little<std::int32_t>(static_cast<std::int32_t>(fix.size()));
    image.text(fix);
    image.little<std::int32_t>(static_cast<std::int32_t>(nmea.size()));
    image.text(nmea);
    writeFields(image, fields());
}

bool Raw_Data::deserialize(std::string_view image) {
    ByteReader reader(image);
    const auto fixSize = reader.little<std::int32_t>();
    if (fixSize < 0 || static_cast<std::size_t>(fixSize) > image.size()) {
        if (mayReportFault())
            std::cout << "Length error len: " + convertToString(image.size()) +
                             " length: " + convertToString(fixSize) + "\n";
        return false;
    }
    const std::string_view fix = reader.text(fixSize);
    const std::string_view sentences = reader.text(reader.little<std::uint32_t>());
    if (fix.size() < GPS_Data::imageSize || reader.left() < fieldsSize) return false;

    const bool isFix = gps.deserialize(fix);
    nmea = sentences;
    readFields(reader, fields());
    gpsAvail = gpsAvail && isFix;
    return true;
}

std::string Raw_Data::toString() const {
    const auto flag = [](bool available) { return available ? "1" : "0"; };
    std::string text = toLine("acc", acc) + toLine("gyr", gyr) + toLine("mag", mag);
    text += std::string("accAvail: ") + flag(accAvail) + ",  gyrAvail: " + flag(gyrAvail);
    text += std::string(",  magAvail: ") + flag(magAvail) + "\n";
    text += "m: \n" + integratedMatrix.toString() + "\n";
    text += "delta: \n" + deltaMatrix.toString() + "\n";
    text += "deltaT0: " + convertToString(deltaT0) + " deltaT1: " + convertToString(deltaT1);
    return text;
}

void Raw_Data::print() const { std::cout << toString() << "\n"; }
