#include "devices/flybox/FlyBoxSensorFactory.h"

#include <cmath>
#include <utility>

#include "charts/IChart.h"
#include "devices/flybox/FlyBoxSensor.h"
#include "foundation/Counted.h"
#include "foundation/geo/aviation.h"
#include "foundation/geo/units.h"
#include "graphics/skin/Skin.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"
#include "panels/PanelManager.h"
#include "procedures/ProcedureManager.h"
#include "procedures/ownAircraft.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Pressure_Data.h"
#include "shell/Context.h"
#include "shell/modalLoop.h"

using namespace irr;

FlyBoxSensorFactory::FlyBoxSensorFactory(Context& context, ISensorHost& host)
    : NoSetupGUISensorFactory(FlyBoxDecoder::getTypes(), FlyBoxSensor::name),
      context_(context),
      host_(host) {}

std::unique_ptr<ISensor> FlyBoxSensorFactory::Create() {
    constexpr int port = 9876;
    const std::vector<IPv4Address> addresses = {{"192.168.4.1", port}, {"127.0.0.1", port}};
    return std::make_unique<FlyBoxSensor>(host_, *this, *context_.sensorManager, addresses);
}

ProcedureData FlyBoxSensorFactory::getRoute() const {
    return getRoute(context_.sensorManager->getDefaultSensor(ISensorData::OUTSIDE_PRESSURE));
}

/// The pressure that its altimeter measures, in hPa.
static std::optional<double> findPressure(const SensorManager& sensors, ISensor* box) {
    if (!isLive(getTrust(sensors, box, ISensorData::OUTSIDE_PRESSURE))) return {};
    const auto& pressure = dynamic_cast<const Pressure_Data&>(*box->getData(ISensorData::OUTSIDE_PRESSURE));
    return pressure.hasPressure() ? std::optional(pressure.pressure) : std::nullopt;
}

ProcedureData FlyBoxSensorFactory::getRoute(ISensor* box) const {
    const SensorManager& sensors = *context_.sensorManager;
    const std::optional<double> altitude = findOwnAltitude(sensors), pressure = findPressure(sensors, box);
    if (!altitude) return {};
    const double ownFt = *altitude / metresPerFoot;
    const bool isNewFix = pressure && watchAltimeter(*pressure, ownFt);

    const IProcedure* const procedure = getCurrentProcedure();
    // Without a position, or in its first frame, a leg gives no guidance.
    if (!procedure || procedure->getLength() < 0 || !findOwnHeading(sensors)) return {};
    const double toldFt = procedure->commandedAltitude;
    if (isNewFix) watchPlan(toldFt, ownFt);
    const bool hasTarget = procedure->getLocationType() != IProcedure::LOCATION_NONE;
    return {.active = true,
            .crossTrackErrorNM = procedure->crossTrackDistance,
            .altitudeDeviationFt = procedure->altitudeDeviation,
            .targetAltitudeFt = pressure ? findReading(*pressure, toldFt) : toldFt,
            .steerRight = procedure->steerRight,
            .targetName = getTargetName(*procedure),
            .destination = hasTarget ? procedure->getLocationPosition() : ChartPosition(),
            .rangeNM = procedure->getLength(),
            .bearingDeg = procedure->getBearing(),
            .closingVelocityKt = procedure->targetGroundSpeed};
}

static double readAltimeter(double pressure, double setting) {
    return calcAltitudeFromPressure(pressure, setting) / metresPerFoot;
}

bool FlyBoxSensorFactory::watchAltimeter(double pressure, double ownFt) const {
    const SensorManager& sensors = *context_.sensorManager;
    // Between two fixes the aircraft moves on, and with it the reading alone.
    constexpr double rounding = 0.001;
    const double age = sensors.getDataAge(ISensorData::ALTITUDE);
    if (age > std::exchange(fixAge_, age) + rounding) return false;
    difference_.measure(sensors.getUpdateSecs(), readAltimeter(pressure, standardPressure), ownFt);
    return true;
}

/// The plan raises the told altitude behind an aircraft that climbs. Then that has the satellites' errors,
/// too: without them in the number, aircraft and plan would draw each other up.
void FlyBoxSensorFactory::watchPlan(double toldFt, double ownFt) const {
    constexpr double nearFt = 50;
    hasRisen_ = toldFt > std::exchange(toldFt_, toldFt) && std::abs(toldFt - ownFt) < nearFt;
    if (hasRisen_) difference_.catchUp();
}

/// On a hot day an altimeter reads less than the satellites measure, in frost more.
double FlyBoxSensorFactory::findReading(double pressure, double toldFt) const {
    const double differenceFt = hasRisen_ ? difference_.getWithError() : difference_.get();
    const double setting = context_.sensorManager->getFallbackSeaLevelPressure();
    return toldFt + differenceFt + readAltimeter(pressure, setting) -
           readAltimeter(pressure, standardPressure);
}

const IProcedure* FlyBoxSensorFactory::getCurrentProcedure() const {
    const ProcedureManager& plan = *context_.procedureManager;
    return plan.getProcedureCount() > 0 ? plan.getCurrentProcedure() : nullptr;
}

std::string FlyBoxSensorFactory::getTargetName(const IProcedure& procedure) const {
    const bool isOnChart =
        context_.chart && procedure.getLocationType() == IProcedure::LOCATION_CHART_ELEMENT;
    const IChartElement* const target =
        isOnChart ? context_.chart->getChartElement(procedure.getLocationChartIndex()) : nullptr;
    return target ? target->getIndicatedLabel(false, *context_.unitConverter) : "USER-WPT";
}

std::optional<bool> FlyBoxSensorFactory::askForAutopilot() {
    const auto box = hold(
        new CMBox(*context_.device, L"Enable or disable autopilot?", 0.75f, 0.75f, L"Enable", L"Disable"));
    box->setCloseOnScreenResize(false);  // that would count as "Disable"

    std::optional<bool> answer;
    const auto processEvent = [&](const SEvent& event) {
        if (event.EventType != EET_GUI_EVENT || event.GUIEvent.Caller != box.get()) return;
        if (event.GUIEvent.EventType == gui::EGET_MESSAGEBOX_YES) answer = true;
        if (event.GUIEvent.EventType == gui::EGET_MESSAGEBOX_NO) answer = false;
    };
    runModalLoop(context_, {.isOpen = [&answer] { return !answer.has_value(); },
                            .processEvent = processEvent,
                            .renderBehind = [this] { context_.panelManager->Render(); },
                            .background = context_.skin->getBackgroundColor()});
    removeWithFocus(*context_.device->getGUIEnvironment(), *box);
    return answer;
}
