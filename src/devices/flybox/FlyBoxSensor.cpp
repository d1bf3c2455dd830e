#include "devices/flybox/FlyBoxSensor.h"

#include "devices/flybox/IAutopilotHost.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Pressure_Data.h"

/// A type that hasn't come for so long is wrong.
constexpr double longestWaitSecs = 5;

FlyBoxSensor::FlyBoxSensor(ISensorHost& host, IAutopilotHost& autopilotHost, SensorManager& sensors,
                           std::vector<IPv4Address> addresses, SensorClock clock)
    : RecordSensor(sensors, FlyBoxDecoder::getTypes(), std::move(clock)),
      host_(host),
      autopilotHost_(autopilotHost),
      sensors_(sensors),
      deadReckoning_(clock_.getSecs()),
      link_(sensors, std::move(addresses), clock_) {
    records_.get<Pressure_Data>(ISensorData::OUTSIDE_PRESSURE).pressure = Pressure_Data::missing;
    sensors_.setForceAltimeterFallback(true);
}

FlyBoxSensor::~FlyBoxSensor() {
    sensors_.setForceAltimeterFallback(false);
    host_.removeMessage(this);
}

bool FlyBoxSensor::Update() {
    records_.clearNews();
    const FlyBoxLink::News news = link_.takeNews(records_);
    if (news.qnh) sensors_.setFallbackSeaLevelPressure(*news.qnh);  // the route goes by it
    setConnected(news.isConnected);
    ProcedureData route = autopilotHost_.updateRoute(*this);
    route.active &= isAutopilotEnabled_;
    link_.setRoute(route);

    const double now = clock_.getSecs();
    for (const ISensorData::Type type : records_.getTypes())
        if (records_.isNew(type)) arrivalSecs_[type] = now;
    if (!records_.isNew(ISensorData::GPS)) return reckon(now) || news.hasRecords;
    deadReckoning_.addFix(records_.get<GPS_Data>(ISensorData::GPS), now);
    return true;
}

bool FlyBoxSensor::reckon(double now) {
    const std::optional<DeadReckoning::Estimate> estimate = deadReckoning_.estimate(now);
    if (!estimate) return false;
    auto& position = records_.get<Position_Data>(ISensorData::POSITION);  // measured when the fix was
    position.longitude = estimate->position.longitude;
    position.latitude = estimate->position.latitude;
    records_.get<GroundSpeed_Data>(ISensorData::GROUND_SPEED).groundSpeed = estimate->groundSpeedKt;
    return true;
}

void FlyBoxSensor::setConnected(bool isConnected) {
    if (std::exchange(isConnected_, isConnected) == isConnected) return;
    arrivalSecs_ = {};  // another connection confirms nothing of it
    if (isConnected)
        host_.setMessage(this, L"\nFlyBox Sensors/Autopilot connected\n", ISensorHost::GREEN, 10000);
    else
        host_.setMessage(this, L"\nWarning: FlyBox Sensors/Autopilot disconnected\n", ISensorHost::RED,
                         60000);
}

ISensor::WarningLevel FlyBoxSensor::getWarning(ISensorData::Type type) const {
    const auto isLive = [this](ISensorData::Type one) {
        return arrivalSecs_[one] && clock_.getSecs() - *arrivalSecs_[one] < longestWaitSecs;
    };
    if (!isConnected_ || records_.getWarning(type) == WRONG || !isLive(type)) return WRONG;
    return isLive(ISensorData::GPS) && isGoodFix(records_.get<GPS_Data>(ISensorData::GPS)) ? GOOD
                                                                                           : MAYBE_WRONG;
}

bool FlyBoxSensor::OnCalibrate() {
    isAutopilotEnabled_ = autopilotHost_.askForAutopilot().value_or(isAutopilotEnabled_);
    return true;
}
