#include "devices/simulators/XPlaneSensor.h"

#include <numbers>

#include "devices/measurements.h"
#include "devices/readingLimits.h"
#include "devices/simulators/XPlaneSensorFactory.h"
#include "devices/simulators/simulatedFix.h"
#include "foundation/geo/units.h"
#include "sensors/core/ISensorHost.h"
#include "sensors/core/Trust.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/LocGs_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/Temperature_Data.h"
#include "sensors/records/TurnRate_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"

namespace {

// A datagram is a header and records of an index and eight values.
constexpr std::size_t headerSize = 5;
constexpr std::size_t recordSize = 36;
constexpr std::size_t largestDatagram = 65536;

/// The rows of the simulator's data output.
enum Index {
    Times = 1,
    Speeds = 3,
    Atmosphere = 6,
    AngularVelocities = 16,
    Attitude = 17,
    Sideslip = 18,
    Position = 20,
    Velocity = 21,
    TrafficLatitudes = 22,
    TrafficLongitudes = 23,
    TrafficAltitudes = 24,
    NavDeflections = 99,
};

constexpr int datagramTimeOutMs = 1000;

}  // namespace

std::vector<ISensorData::Type> XPlaneSensor::getTypes() {
    using enum ISensorData::Type;
    return {GPS,
            ATTITUDE,
            HEADING,
            ACCELERATION,
            POSITION,
            ALTITUDE,
            GROUND_SPEED,
            VERTICAL_SPEED,
            TURN_RATE,
            AIR_SPEED,
            OUTSIDE_PRESSURE,
            INSIDE_PRESSURE,
            INSIDE_TEMPERATURE,
            OUTSIDE_TEMPERATURE,
            TRAFFIC,
            LOCALIZER,
            GLIDESLOPE};
}

/// When that fails, the sensor reports that nothing comes.
static SharedPort::Receive listenToXPlane(int port) {
    OwnedSocket socket = CreateIpv4UDPSocket(true);
    return BindSocket(socket.get(), port) == 0 ? SharedPort::from(std::move(socket)) : nullptr;
}

XPlaneSensor::XPlaneSensor(ISensorHost& host, const SensorManager& sensors, int port, SensorClock clock)
    : RecordSensor(sensors, getTypes(), std::move(clock)),
      host_(host),
      port_("X-Plane " + std::to_string(port), [port] { return listenToXPlane(port); }),
      buffer_(largestDatagram),
      traffic_(records_.get<Traffic_Data>(ISensorData::TRAFFIC)),
      lastDatagramMs_(clock_.getTicks()) {
    GPS_Data& fix = records_.get<GPS_Data>(ISensorData::GPS) = makeSimulatedFix();
    fix.pdop = std::numbers::sqrt2;
    fix.day = 1;
    fix.month = 1;
    fix.year = 2099;
}

std::string XPlaneSensor::getName() const { return XPlaneSensorFactory::name; }

std::string XPlaneSensor::getSensorDetails() const {
    return "Receives sensor data from the XPlane flight simulator.";
}

ISensor::WarningLevel XPlaneSensor::getWarning(ISensorData::Type) const {
    return TimeDiff(clock_.getTicks(), lastDatagramMs_) < datagramTimeOutMs ? GOOD : WRONG;
}

bool XPlaneSensor::Update() {
    if (!std::exchange(isNoticeShown_, true))
        host_.showNotice(
            L"XPlane Sensor Interface is in use.\nThe visualizations do NOT represent the actual situation.");
    records_.clearNews();
    nowMs_ = clock_.getTicks();
    nowSecs_ = clock_.getSecs();

    int datagrams = 0;
    for (; datagrams < maxDatagramsPerFrame; ++datagrams) {
        const int size = port_.recv(buffer_.data(), largestDatagram);
        if (size <= 0) break;
        readDatagram({buffer_.data(), static_cast<std::size_t>(size)});
        lastDatagramMs_ = nowMs_;
    }
    updateAvailability();
    return datagrams > 0;
}

/// The parts of the fix come one by one, and any of them may stop.
void XPlaneSensor::updateAvailability() {
    const auto isThere = [this](std::uint32_t lastMs) {
        return TimeDiff(nowMs_, lastMs) <= 1000 * getSilenceLimit(ISensorData::GPS);
    };
    auto& fix = records_.get<GPS_Data>(ISensorData::GPS);
    fix.timeAvailable = isThere(lastTimeOfDayMs_);
    fix.positionAvailable = isThere(records_.get<Position_Data>(ISensorData::POSITION).timeStamp);
}

void XPlaneSensor::readDatagram(std::string_view datagram) {
    if (datagram.size() <= headerSize || (datagram.size() - headerSize) % recordSize != 0) return;
    ByteReader reader(datagram.substr(headerSize));
    while (reader.left() > 0) {
        const auto index = reader.little<std::int32_t>();
        Values values;
        readField(reader, values);
        readRecord(index, values);
    }
}

void XPlaneSensor::readRecord(int index, const Values& values) {
    switch (index) {
        case Times:
            return setTime(values[5]);
        case Speeds:
            return setSpeeds(values[0], values[3]);
        case Atmosphere:
            return setAtmosphere(values[0], values[2]);
        case AngularVelocities:
            return setYawRate(values[2]);
        case Attitude:
            return setAttitude(values[0], values[1], values[2]);
        case Sideslip:
            return setSideslip(values[7]);
        case Position:
            return setPosition(values[0], values[1], values[2]);
        case Velocity:
            if (areMeasurements(values[4])) records_.set(VerticalSpeed_Data(values[4], nowMs_));
            return;
        case TrafficLatitudes:
            traffic_.setLatitudes(values, nowSecs_);
            return records_.setNew(ISensorData::TRAFFIC);
        case TrafficLongitudes:
            traffic_.setLongitudes(values, nowSecs_);
            return records_.setNew(ISensorData::TRAFFIC);
        case TrafficAltitudes:
            traffic_.setAltitudes(values);
            return records_.setNew(ISensorData::TRAFFIC);
        case NavDeflections:
            setDeflection(true, values[5]);
            return setDeflection(false, values[6]);
    }
}

GPS_Data& XPlaneSensor::changeFix() {
    records_.setNew(ISensorData::GPS);
    auto& fix = records_.get<GPS_Data>(ISensorData::GPS);
    fix.timeStamp = nowMs_;
    return fix;
}

void XPlaneSensor::setTime(float utcHours) {
    if (!areMeasurements(utcHours)) return;
    // Takes the whole part and makes the rest the next smaller unit.
    auto takeWhole = [rest = utcHours](float smallerUnits) mutable {
        const auto whole = static_cast<std::int32_t>(rest);
        rest = (rest - static_cast<float>(whole)) * smallerUnits;
        return whole;
    };
    lastTimeOfDayMs_ = nowMs_;
    GPS_Data& fix = changeFix();
    fix.hours = takeWhole(60);
    fix.minutes = takeWhole(60);
    fix.seconds = takeWhole(1000);
    fix.milliseconds = takeWhole(1);
}

void XPlaneSensor::setSpeeds(double airSpeed, double groundSpeed) {
    if (areMeasurements(airSpeed)) records_.set(AirSpeed_Data(airSpeed, nowMs_));
    if (!areMeasurements(groundSpeed)) return;
    changeFix().groundSpeed = groundSpeed;
    records_.set(GroundSpeed_Data(groundSpeed, nowMs_));
}

void XPlaneSensor::setAtmosphere(double pressureInHg, double temperature) {
    for (const bool inside : {false, true}) {
        if (areMeasurements(pressureInHg))
            records_.set(Pressure_Data(pressureInHg * hectopascalsPerInchHg, inside, nowMs_));
        if (areMeasurements(temperature)) records_.set(Temperature_Data(temperature, inside, nowMs_));
    }
}

void XPlaneSensor::setYawRate(double radiansPerSecond) {
    if (!areMeasurements(radiansPerSecond)) return;
    turnRates_.addSample(radiansPerSecond * degreesPerRadian, nowSecs_);
    records_.set(TurnRate_Data(turnRates_.calcLastValueBlured(), nowMs_));
}

void XPlaneSensor::setAttitude(double pitch, double roll, double heading) {
    if (!areMeasurements(pitch, roll, heading)) return;
    records_.get<GPS_Data>(ISensorData::GPS).groundTrack = heading;  // it needs no satellites to go on
    records_.setNew(ISensorData::GPS);
    records_.set(Heading_Data(heading, nowMs_));
    records_.set(
        makeAttitude(heading / degreesPerRadian, pitch / degreesPerRadian, roll / degreesPerRadian, nowMs_));
}

void XPlaneSensor::setSideslip(double degrees) {
    if (areMeasurements(degrees))
        records_.set(makeAcceleration(-oneG * std::tan(degrees / degreesPerRadian), -oneG, 0, nowMs_));
}

void XPlaneSensor::setPosition(double latitude, double longitude, double altitudeFt) {
    if (isPosition(longitude, latitude)) {
        GPS_Data& fix = changeFix();
        fix.latitude = latitude;
        fix.longitude = longitude;
        records_.set(Position_Data(longitude, latitude, nowMs_));
    }
    if (areMeasurements(altitudeFt)) {
        const double altitude = changeFix().altitude = altitudeFt * metresPerFoot;
        records_.set(Altitude_Data(altitude, nowMs_));
    }
}

/// The signal that would deflect the needle so far.
void XPlaneSensor::setDeflection(bool isLocalizer, float dots) {
    if (!areMeasurements(dots)) return;
    constexpr float fullScaleDots = 2.5f;
    constexpr float highest90Hz = 1.24f;
    const float share = std::clamp((dots + fullScaleDots) / (2 * fullScaleDots), 0.f, 1.f);
    LocGs_Data signal(isLocalizer);
    signal.amplitude90Hz = highest90Hz * share;
    signal.amplitude150Hz = 1 - share;
    records_.set(signal);
}
