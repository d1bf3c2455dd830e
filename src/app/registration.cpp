#include "app/registration.h"

#include "ahrs/sensor/FlightStateIMUFactory.h"
#include "ahrs/sensor/fusionSources.h"
#include "devices/flybox/FlyBoxSensorFactory.h"
#include "devices/forwarding/UDPForwarderFactory.h"
#include "devices/forwarding/UDPSensorFactory.h"
#include "devices/gdl90/GDL90SensorFactory.h"
#include "devices/logs/LogFileForwarderFactory.h"
#include "devices/logs/LogFileSensorFactory.h"
#include "devices/sensorProfiles.h"
#include "devices/simulators/FlightGearSensorFactory.h"
#include "devices/simulators/PositionSimulationSensorFactory.h"
#include "devices/simulators/XPlaneSensorFactory.h"
#include "map2d/Map2DFactory.h"
#include "panels/PanelManager.h"
#include "panels/info/CheckListPanel.h"
#include "panels/info/OneSegmentPanel.h"
#include "panels/info/details/DetailsPanel.h"
#include "panels/info/glide/GlideInfoPanel.h"
#include "panels/info/glide/GliderPanel.h"
#include "panels/instruments/Altimeter.h"
#include "panels/instruments/AttitudeIndicator.h"
#include "panels/instruments/BatteryPanel.h"
#include "panels/instruments/Compass.h"
#include "panels/instruments/GMeter.h"
#include "panels/instruments/SlipIndicator.h"
#include "panels/instruments/SpeedIndicator.h"
#include "panels/instruments/TurnRateIndicator.h"
#include "panels/instruments/VerticalSpeedIndicator.h"
#include "panels/instruments/WarningLamp.h"
#include "procedures/ProcedureManager.h"
#include "procedures/approach/ApproachProcedureFactory.h"
#include "procedures/direct/DirectProcedureFactory.h"
#include "procedures/holding/HoldingProcedureFactory.h"
#include "procedures/intercept/InterceptProcedureFactory.h"
#include "sensors/records/SensorDataFactory.h"
#include "shell/Context.h"
#include "sideview/SideViewPanel.h"
#include "view3d/Map3DFactory.h"

static void registerSensors(Context& context, ISensorHost& host) {
    SensorManager& sensors = *context.sensorManager;
    addSensorDataFactories(sensors);
    auto attitude = std::make_unique<FlightStateIMUFactory>(context);
    const auto probe = [&context, &estimators = attitude->getRotationEstimationFactories()] {
        return checkInternalSensorAvailability(context, estimators);
    };
    const auto findNodrix = [&context, &factory = *attitude] {
        return isNodrixInReach(context, factory.getNodrixAddress());
    };
    sensors.addSensorFactory(std::move(attitude));
    sensors.addSensorFactory(std::make_unique<LogFileSensorFactory>(context, host));
    sensors.addSensorFactory(std::make_unique<UDPSensorFactory>(host, sensors));
    sensors.addSensorFactory(std::make_unique<FlyBoxSensorFactory>(context, host));
    sensors.addSensorFactory(std::make_unique<FlightGearSensorFactory>(host, sensors));
    sensors.addSensorFactory(std::make_unique<XPlaneSensorFactory>(host, sensors));
    sensors.addSensorFactory(std::make_unique<GDL90SensorFactory>(host, sensors));
    sensors.addSensorFactory(std::make_unique<PositionSimulationSensorFactory>(context));
    addSensorProfiles(context, sensors, probe, findNodrix);
    sensors.addSensorForwarderFactory(std::make_unique<LogFileForwarderFactory>(context, host));
    sensors.addSensorForwarderFactory(std::make_unique<UDPForwarderFactory>(context, host));
}

static void addPanelFactories(Context& context, const INavigation& navigation) {
    PanelManager& panels = *context.panelManager;
    panels.addPanelFactory(0, std::make_unique<AttitudeIndicatorFactory>(context));
    panels.addPanelFactory(1, std::make_unique<TurnRateIndicatorFactory>(context));
    panels.addPanelFactory(2, std::make_unique<Map2DFactory>(context));
    panels.addPanelFactory(3, std::make_unique<Map3DFactory>(context));
    panels.addPanelFactory(4, std::make_unique<AltimeterFactory>(
                                  context, [&panels] { panels.getMenu()->showAltimeterSettings(); }));
    panels.addPanelFactory(
        5, std::make_unique<CompassFactory>(context, [&navigation] { return navigation.getBearing(); }));
    panels.addPanelFactory(6, std::make_unique<OneSegmentPanelFactory>(context, navigation));
    panels.addPanelFactory(7, std::make_unique<WarningLampFactory>(context, navigation));
    panels.addPanelFactory(8, std::make_unique<VerticalSpeedIndicatorFactory>(context));
    panels.addPanelFactory(9, std::make_unique<SpeedIndicatorFactory>(context));
    panels.addPanelFactory(10, std::make_unique<SlipIndicatorFactory>(context));
    panels.addPanelFactory(11, std::make_unique<GMeterFactory>(context));
    panels.addPanelFactory(12, std::make_unique<BatteryPanelFactory>(context));
    panels.addPanelFactory(13, std::make_unique<CheckListPanelFactory>(context));
    panels.addPanelFactory(14, std::make_unique<GliderPanelFactory>(context));
    panels.addPanelFactory(15, std::make_unique<DetailsPanelFactory>(context));
    panels.addPanelFactory(16, std::make_unique<SideViewPanelFactory>(context));
    panels.addPanelFactory(17, std::make_unique<GlideInfoPanelFactory>(context));
}

/// In the order of IProcedure::Type.
static void addProcedureFactories(Context& context) {
    ProcedureManager& procedures = *context.procedureManager;
    procedures.addProcedureFactory(std::make_unique<NullProcedureFactory>());
    procedures.addProcedureFactory(std::make_unique<DirectProcedureFactory>(context));
    procedures.addProcedureFactory(std::make_unique<HoldingProcedureFactory>(context));
    procedures.addProcedureFactory(std::make_unique<ApproachProcedureFactory>(context));
    procedures.addProcedureFactory(std::make_unique<InterceptProcedureFactory>(context));
}

void registerFactories(Context& context, ISensorHost& sensorHost, const INavigation& navigation) {
    registerSensors(context, sensorHost);
    addPanelFactories(context, navigation);
    addProcedureFactories(context);
}
