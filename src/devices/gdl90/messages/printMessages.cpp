// What messages say, in text for developers.

#include <iostream>

#include "devices/gdl90/messages/GDL90Message.h"
#include "foundation/files/files.h"
#include "foundation/math/angles.h"
#include "foundation/text/strings.h"
#include "sensors/uat/UATFISBHeader.h"
#include "sensors/uat/UATUplinkHeader.h"
#include "sensors/uat/dlac.h"
#include "sensors/uat/fisbProducts.h"
#include "sensors/uat/informationFrames.h"
#include "sensors/uat/nexrad.h"

namespace {

struct TalosValue {
    TalosValue(const char* name, double value) : name(name), text(roundToString(value, 6)) {}
    TalosValue(const char* name, int value) : name(name), text(convertToString(value)) {}

    const char* name;
    std::string text;
};

void printTalosMessage(const char* label, const ATalosMessage& message,
                       std::initializer_list<TalosValue> values) {
    std::cout << label << ": \n";
    if (!message.valid) {
        std::cout << "invalid\n";
        return;
    }
    for (const TalosValue& value : values) std::cout << "\t " << value.name << ": " << value.text << "\n";
}

void printUplink(const UATUplinkPackage& package) {
    readUATUplinkHeader(package).print();
    std::size_t offset = firstUATIFrameOffset;
    for (; offset != 0 && offset < package.size(); offset = getNextUATIFrameOffset(offset, package)) {
        const unsigned type = getUATIFrameType(offset, package);
        std::cout << "offset: " << offset << ", frameType: " << type
                  << ", length: " << getUATIFrameLength(offset, package) << "\n";
        UATFISBHeader header;
        if (type != fisbFrameType || !readUATFISBHeader(header, offset, package)) {
            std::cout << "No parsable FISB package.\n";
            continue;
        }
        decode_nexrad(header);
        header.print();
        const FISBFormat format = getFISBProductFormat(header.product_id);
        if (format == FISB_TEXT)
            std::cout << "text: " << std::string(header.payload.begin(), header.payload.end()) << "\n\n";
        if (format == FISB_TEXT_DLAC) std::cout << "Dlac text:\n" << decodeDlac(header.payload) << "\n";
    }
    std::cout << "\n";
}

}  // namespace

void UnknownGDL90Message::print() const {
    std::cout << "UnknownGDL90Message: 0x" << std::hex << int{messageId} << std::dec << " (" << int{messageId}
              << ")\n";
}

void HeartbeatGDL90Message::print() const {
    std::cout << "HeartbeatGDL90Message: messageCount: " << messageCount
              << " secondsSinceMidnight: " << secondsSinceMidnight << "\n";
}

void TrafficGDL90Message::print() const {
    std::cout << "TrafficGDL90Message:\n"
              << "\t trafficAlertStatus: " << trafficAlertStatus << "\n"
              << "\t address: " << address << "\n"
              << "\t pos: " << pos.longitude << ", " << pos.latitude << " posAvail: " << posAvail << "\n"
              << "\t pressureAltitude: " << pressureAltitude << " altitudeValid: " << altitudeValid << "\n"
              << "\t miscId: " << miscId << "\n"
              << "\t isExtrapolated: " << isExtrapolated << "\n"
              << "\t isAirborne: " << isAirborne << "\n"
              << "\t navigationIntegrityCategory: " << int{navigationIntegrityCategory} << "\n"
              << "\t navigationAccuracyCategoryPosition: " << int{navigationAccuracyCategoryPosition} << "\n"
              << "\t velocity: " << velocity << ", velocityAvailable: " << velocityAvailable << "\n"
              << "\t verticalSpeed: " << verticalSpeed
              << ", verticalSpeedAvailable: " << verticalSpeedAvailable << "\n"
              << "\t track: " << track << "\n"
              << "\t emitterCategory: " << int{emitterCategory} << "\n"
              << "\t callSign: " << callSign.get() << "\n"
              << "\t emergencyPriorityCode: " << int{emergencyPriorityCode} << "\n";
}

void OwnShipGDL90Message::print() const {
    std::cout << "OwnShipGDL90Message:\n";
    TrafficGDL90Message::print();
}

void OwnShipGeoAltGDL90Message::print() const {
    std::cout << "OwnShipGeoAltGDL90Message:\n"
              << "\t altitude: " << altitude << "\n"
              << "\t vfom: " << vfom << "\n"
              << "\t vfomAvailable: " << vfomAvailable << "\n"
              << "\t vfomWarning: " << vfomWarning << "\n";
}

void UATUplinkGDL90Message::print() const {
    std::cout << "UATUplinkGDL90Message:\n"
              << "\t tor [80 ns]: " << tor << " torvalid: " << torvalid << "\n"
              << "\t payloadLength: " << payload.size() << "\n";
    hex_dump(std::cout, payload.data(), payload.size(), true);
    const UATUplinkPackage package(payload.begin(), payload.end());
    if (getUATIFrameLength(firstUATIFrameOffset, package) != 0) printUplink(package);
    std::cout << "\n";
}

void FFIdMessage::print() const {
    std::cout << "FFIdMessage:\n"
              << "\t serialNumber: 0x" << std::hex << serialNumber << std::dec << "\n"
              << "\t deviceName: " << deviceName.get() << "\n"
              << "\t deviceLongName: " << deviceLongName.get() << "\n"
              << "\t isOwnShipMSLAltitude: " << isOwnShipMSLAltitude << "\n";
}

void FFAHRSMessage::print() const {
    std::cout << "FFAHRSMessage:\n"
              << "\t roll: " << roll << " rollValid: " << rollValid << "\n"
              << "\t pitch: " << pitch << " pitchValid: " << pitchValid << "\n"
              << "\t heading: " << heading << " headingValid: " << headingValid
              << " isTrueHeading: " << isTrueHeading << "\n"
              << "\t indicatedAirspeed: " << indicatedAirspeed
              << " indicatedAirspeedValid: " << indicatedAirspeedValid << "\n"
              << "\t trueAirspeed: " << trueAirspeed << " trueAirspeedValid: " << trueAirspeedValid << "\n";
}

void StratuxHeartbeatMessage::print() const {
    std::cout << "StratuxHeartbeatMessage:\n"
              << "\t isAHRSValid: " << isAHRSValid << "\n"
              << "\t isGPSValid: " << isGPSValid << "\n"
              << "\t protocolVersion: " << int{protocolVersion} << "\n";
}

void StratuxAHRSMessage::print() const {
    std::cout << "StratuxAHRSMessage:\n"
              << "\t roll: " << roll << " rollValid: " << rollValid << "\n"
              << "\t pitch: " << pitch << " pitchValid: " << pitchValid << "\n"
              << "\t heading: " << heading << " headingValid: " << headingValid << "\n"
              << "\t slipSkid: " << slipSkid << " slipSkidValid: " << slipSkidValid << "\n"
              << "\t yawRate: " << yawRate << " yawRateValid: " << yawRateValid << "\n"
              << "\t gLoad: " << gLoad << " gLoadValid: " << gLoadValid << "\n"
              << "\t indicatedAirspeed: " << indicatedAirspeed
              << " indicatedAirspeedValid: " << indicatedAirspeedValid << "\n"
              << "\t pressureAltitude: " << pressureAltitude
              << " pressureAltitudeValid: " << pressureAltitudeValid << "\n"
              << "\t verticalSpeed: " << verticalSpeed << " verticalSpeedValid: " << verticalSpeedValid
              << "\n";
}

void LevilAoAMessage::print() const {
    const auto toText = [](bool isValid, float value) {
        return isValid ? convertToString(value) : std::string("invalid");
    };
    std::cout << "LevilAoAMessage: \naoa: " << toText(aoaValid, aoa)
              << "; outsideTemp: " << toText(outsideTempValid, outsideTemp)
              << "; speedOffset: " << speedOffset << "; altitudeOffset: " << altitudeOffset
              << "; turbineSpeed: " << turbineSpeed << "\n";
}

void LevilGPSStatus::print() const {
    std::cout << "LevilGPSStatus: \nsbasValid: " << sbasValid << "; numSats: " << numSats
              << "; power: " << power << "; outputRate: " << outputRate << "\n";
}

void TalosPressureMessage::print() const {
    printTalosMessage("TalosPressureMessage", *this,
                      {{"timeStamp", timeStamp},
                       {"staticPressure", staticPressure},
                       {"pitotPressure", pitotPressure},
                       {"airspeed", airspeed}});
}

void TalosTemperatureMessage::print() const {
    printTalosMessage("TalosTemperatureMessage", *this,
                      {{"timeStamp", timeStamp}, {"temperature", temperature}});
}

void TalosGPSMessage::print() const {
    printTalosMessage("TalosGPSMessage", *this,
                      {{"hasFix", hasFix},
                       {"numberOfSatellites", numberOfSatellites},
                       {"latitude", latitude},
                       {"longitude", longitude},
                       {"altitude", altitude},
                       {"groundspeed", groundspeed},
                       {"groundtrack", groundtrack},
                       {"timeStamp", timeStamp}});
}

void TalosGyroMessage::print() const {
    printTalosMessage("TalosGyroMessage", *this,
                      {{"gyroX", gyroX}, {"gyroY", gyroY}, {"gyroZ", gyroZ}, {"timeStamp", timeStamp}});
}

void TalosAccMessage::print() const {
    printTalosMessage("TalosAccMessage", *this,
                      {{"accX", accX}, {"accY", accY}, {"accZ", accZ}, {"timeStamp", timeStamp}});
}

void TalosAoAMessage::print() const {
    printTalosMessage(
        "TalosAoAMessage", *this,
        {{"AoA", AoA}, {"cleanAoA", cleanAoA}, {"dirtyAoA", dirtyAoA}, {"timeStamp", timeStamp}});
}

void TalosAttitudeMessage::print() const {
    printTalosMessage("TalosAttitudeMessage", *this,
                      {{"timeStamp", timeStamp},
                       {"roll", roll * degreesPerRadian},
                       {"pitch", pitch * degreesPerRadian},
                       {"yaw", yaw * degreesPerRadian},
                       {"slipBall", slipBall},
                       {"turnCoordinator", turnCoordinator},
                       {"qx", qx},
                       {"qy", qy},
                       {"qz", qz},
                       {"qw", qw}});
}

void TalosCompassMessage::print() const {
    printTalosMessage("TalosCompassMessage", *this,
                      {{"timeStamp", timeStamp}, {"heading", heading}, {"trueHeading", trueHeading}});
}
