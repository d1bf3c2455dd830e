#include "devices/simulators/FlightGearSensor.h"

#include "devices/measurements.h"
#include "devices/readingLimits.h"
#include "devices/simulators/simulatedFix.h"
#include "sensors/core/ISensorHost.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/Temperature_Data.h"
#include "sensors/records/TurnRate_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"

constexpr int recordTimeOutMs = 1000;

std::vector<ISensorData::Type> FlightGearSensor::getTypes() {
    using enum ISensorData::Type;
    return {GPS,          ATTITUDE,       HEADING,   ACCELERATION, POSITION,         ALTITUDE,
            GROUND_SPEED, VERTICAL_SPEED, TURN_RATE, AIR_SPEED,    OUTSIDE_PRESSURE, OUTSIDE_TEMPERATURE};
}

FlightGearSensor::FlightGearSensor(ISensorHost& host, const SensorManager& sensors, int port,
                                   SensorClock clock)
    : RecordSensor(sensors, getTypes(), std::move(clock)),
      host_(host),
      socket_(port),
      headings_({.resolution = 0.01, .sigma = 1, .angles = true}, 0, 0),
      turnRates_(headings_.addDerivative({.resolution = 0.001, .sigma = 1, .angles = true}, 0, 0)) {
    records_.get<Pressure_Data>(ISensorData::OUTSIDE_PRESSURE).pressure = Pressure_Data::missing;
    records_.get<Temperature_Data>(ISensorData::OUTSIDE_TEMPERATURE).temperature = Temperature_Data::missing;
}

std::string FlightGearSensor::getSensorDetails() const {
    return "Useful in combination with the FlightGear flight simulator.";
}

ISensor::WarningLevel FlightGearSensor::getWarning(ISensorData::Type) const {
    return TimeDiff(clock_.getTicks(), lastRecordMs_) < recordTimeOutMs ? GOOD : WRONG;
}

bool FlightGearSensor::Update() {
    if (!std::exchange(isNoticeShown_, true))
        host_.showNotice(
            L"FlightGear Sensor Interface is in use.\n"
            L"The visualizations do NOT represent the actual situation.");
    hasNewData_ = false;
    const std::uint32_t nowMs = clock_.getTicks();
    const double nowSecs = clock_.getSecs();
    for (int i = 0; i < maxDatagramsPerFrame; ++i) {
        const std::optional<FlightGearData> data = socket_.recv();
        if (!data) break;
        setRotation(*data, nowMs, nowSecs);
        setFix(*data, nowMs);
        setMeasurements(*data, nowMs);
        hasNewData_ = true;
        lastRecordMs_ = nowMs;
    }
    return hasNewData_;
}

void FlightGearSensor::setRotation(const FlightGearData& data, std::uint32_t nowMs, double nowSecs) {
    if (!areMeasurements(data.heading, data.pitch, data.roll)) return;
    records_.set(makeAttitude(data.heading, data.pitch, data.roll, nowMs));
    const double heading = data.heading * degreesPerRadian;
    records_.set(Heading_Data(heading, nowMs));
    headings_.addSample(heading, nowSecs);
    records_.set(TurnRate_Data(turnRates_.calcLastValueBlured(), nowMs));
}

void FlightGearSensor::setFix(const FlightGearData& data, std::uint32_t nowMs) {
    if (!isPosition(data.longitude, data.latitude)) return;
    records_.set(Position_Data(data.longitude, data.latitude, nowMs));
    if (!areMeasurements(data.altitude, data.groundSpeed, data.groundTrack)) return;

    GPS_Data fix = makeSimulatedFix();
    fix.timeStamp = nowMs;
    fix.hours = data.hour;
    fix.minutes = data.minute;
    fix.seconds = data.second;
    fix.milliseconds = static_cast<std::int32_t>(nowMs % 1000);
    fix.day = data.day;
    fix.month = data.month;
    fix.year = data.year;
    fix.latitude = data.latitude;
    fix.longitude = data.longitude;
    fix.altitude = data.altitude;
    fix.groundSpeed = data.groundSpeed;
    fix.groundTrack = data.groundTrack;
    records_.set(fix);
}

void FlightGearSensor::setMeasurements(const FlightGearData& data, std::uint32_t nowMs) {
    if (areMeasurements(data.acc[0], data.acc[1], data.acc[2]))
        records_.set(makeAcceleration(-data.acc[1], -data.acc[2], data.acc[0], nowMs));
    if (areMeasurements(data.airSpeed)) records_.set(AirSpeed_Data(data.airSpeed, nowMs));
    if (areMeasurements(data.altitude)) records_.set(Altitude_Data(data.altitude, nowMs));
    if (areMeasurements(data.groundSpeed)) records_.set(GroundSpeed_Data(data.groundSpeed, nowMs));
    if (areMeasurements(data.verticalSpeed)) records_.set(VerticalSpeed_Data(data.verticalSpeed, nowMs));
    if (areMeasurements(data.pressure)) records_.set(Pressure_Data(data.pressure, false, nowMs));
    if (areMeasurements(data.temperature)) records_.set(Temperature_Data(data.temperature, false, nowMs));
}
