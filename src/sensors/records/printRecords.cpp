// The texts in which the records that hold a few numbers are written to standard output.

#include <iostream>

#include "foundation/text/strings.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/AngleOfAttack_Data.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/ExtendedHeading_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/LocGs_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/Temperature_Data.h"
#include "sensors/records/TurnRate_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"

namespace {

// Numbers with six significant digits, or with six after the decimal point.

std::string general(double value) { return convertToString(value); }
std::string general(float value) { return convertToString(value); }
std::string fixed(double value) { return roundToString(value, 6); }

/// Ends a line.
std::string stamp(std::uint32_t timeStamp) { return "timeStamp: " + convertToString(timeStamp) + "\n"; }

}  // namespace

void Attitude_Data::print() const {
    orientation.print();
    std::cout << stamp(timeStamp);
    switch (resetMode) {
        case 1:
            std::cout << "Reset to Unit Matrices\n";
            break;
        case 2:
            std::cout << "Reset Installation Matrix\n";
            break;
        case 3:
            std::cout << "Reset Orientation Matrix\n";
            break;
        default:
            std::cout << "No Reset\n";
    }
}

void Heading_Data::print() const {
    std::cout << "Heading: " << general(heading) << "°  " << stamp(timeStamp);
}

void Acceleration_Data::print() const {
    std::cout << "Acceleration: X=" << general(X) << ", Y=" << general(Y) << ", Z=" << general(Z) << "  "
              << stamp(timeStamp);
}

void Position_Data::print() const {
    std::cout << "Longitude: " << general(longitude) << " Latitude: " << general(latitude) << " "
              << stamp(timeStamp);
}

void Altitude_Data::print() const {
    std::cout << "Altitude: " << general(altitude) << "meters above MSL   " << stamp(timeStamp);
}

void GroundSpeed_Data::print() const {
    std::cout << "GroundSpeed: " << general(groundSpeed) << "Knots  " << stamp(timeStamp);
}

void VerticalSpeed_Data::print() const {
    std::cout << "Vertical Speed: " << fixed(verticalSpeed) << " m/s    " << stamp(timeStamp);
}

void TurnRate_Data::print() const {
    std::cout << "TurnRate: " << fixed(turnRate) << " °/s    " << stamp(timeStamp);
}

void AirSpeed_Data::print() const {
    std::cout << "AirSpeed: " << fixed(airSpeed) << " Knots    " << stamp(timeStamp);
}

void Pressure_Data::print() const {
    std::cout << (inside ? "Inside" : "Outside") << "Pressure: " << fixed(pressure) << " mbars    "
              << stamp(timeStamp);
}

void Temperature_Data::print() const {
    std::cout << (inside ? "Inside" : "Outside") << "Temperature: " << fixed(temperature) << " °C    "
              << stamp(timeStamp);
}

void LocGs_Data::print() const {
    std::cout << (localizer_ ? "Localizer" : "Glideslope") << " data: amplitude90Hz: " << fixed(amplitude90Hz)
              << ", amplitude150Hz: " << fixed(amplitude150Hz) << "\n";
}

void AngleOfAttack_Data::print() const {
    const char* const suffix = unit == DEGREES ? "°" : " parts";
    std::cout << "AngleOfAttack: " << general(angle) << suffix << " maxAngle: " << general(maxAngle) << suffix
              << "  " << stamp(timeStamp);
}

void ExtendedHeading_Data::print() const {
    std::cout << "True Heading: " << general(trueHeading)
              << "°  Magnetic Heading: " << general(magneticHeading) << "°  " << stamp(timeStamp);
}
