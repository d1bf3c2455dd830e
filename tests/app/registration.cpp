// Settings know factories by their positions, and an empty position is skipped in silence.

#include <gmock/gmock.h>

#include "foundation/text/utf8.h"
#include "panels/layoutSections.h"
#include "procedures/ProcedureManager.h"
#include "sensors/core/SensorManager.h"
#include "support/RunningProgram.h"
#include "support/reading.h"

using Registration = RunningProgram;

TEST_F(Registration, FillsEveryPosition) {
    std::string sensors;
    for (const auto& factory : context.sensorManager->getSensorFactories())
        sensors += factory->getName() + ";";
    // The order is part of what stored settings mean: a FactoryIndex of 6 must go on choosing the
    // GDL90 compatible device. New factories may follow at the end, which is why only the
    // beginning is compared.
    constexpr char inStoredSettings[] =
        "Official SensorFusion;LogFile;UDP (forwarded data);Flybox Autopilot + Sensors;"
        "FlightGear Flight Simulator;XPlane Flight Simulator;GDL90 compatible device;Position Simulation;";
    EXPECT_THAT(sensors, testing::StartsWith(inStoredSettings));
    EXPECT_FALSE(context.sensorManager->getSensorConfigOverrides().empty());
    // Each type's number has to lead to a record of that same type; a missing record fails the
    // check before it is asked for its type.
    for (int type = 0; type < ISensorData::typeCount; ++type) {
        const auto record = context.sensorManager->createSensorData(static_cast<ISensorData::Type>(type));
        EXPECT_TRUE(record && record->getType() == type) << type;
    }
    ASSERT_EQ(context.sensorManager->getForwarderFactoryCount(), 2u);
    EXPECT_EQ(context.sensorManager->getForwarderFactory(0).getName(), "LogFile");
    EXPECT_EQ(context.sensorManager->getForwarderFactory(1).getName(), "UDP");
    EXPECT_EQ(context.procedureManager->getProcedureFactoryCount(), 5);
    // Factory and renderer are looked up by the same number, so each needs its partner at its own
    // position.
    for (unsigned type = 0; type < context.getChartElementFactories().size(); ++type)
        EXPECT_TRUE(context.getChartElementFactories()[type] && context.getChartElementRenderer(type))
            << type;
}

TEST_F(Registration, GivesSensorsAFormWithHelp) {
    std::vector<std::string> pages;
    // Collects the names of the pages in place of showing them.
    context.showHelpPage = [&pages](const std::string& page) { pages.push_back(page); };
    // Counted from 0 in the order tested above, these are UDP (forwarded data) and the GDL90
    // compatible device.
    for (const int receiver : {2, 6}) {
        IniFile settings;
        // Ok can only be tapped if the form is still open after Help.
        tapInDialog({L"Help", L"Ok"});
        EXPECT_TRUE(context.sensorManager->getSensorFactories()[receiver]->setup(settings, "S1"));
    }
    EXPECT_EQ(pages, (std::vector<std::string>{"Forwarding.hti", "CustomSensorSetup.hti"}));
}

TEST_F(Registration, OffersEveryPanelAtThePositionThatLayoutsName) {
    std::vector<std::string> offered;
    // Has to run while the dialog is open, so it is hung before the tap on Cancel that closes it.
    const auto readList = [&] {
        const auto* list = findVisible<irr::gui::IGUIListBox>(*window.gui.getRootGUIElement()).at(0);
        for (irr::u32 row = 0; row < list->getItemCount(); ++row)
            offered.push_back(convertWStringToUtf8String(list->getListItem(row)));
    };
    tapPlacesInDialog(window, {after(readList, placeOf(window, L"Cancel"))});
    panels.selectPanelSettings();
    // Stops the test on a difference, because the loop below looks up names in this list by their
    // index.
    ASSERT_EQ(offered, (std::vector<std::string>{
                           "AttitudeIndicator", "TurnCoordinator", "2D-Map", "3D-Map", "Altimeter", "Compass",
                           "OneSegmentPanel", "WarningLamp", "VerticalSpeedIndicator",
                           "Ground/AirSpeedIndicator", "Slip/Skid Indicator", "G-Meter", "BatteryPanel",
                           "CheckListPanel", "GliderPanel", "Details", "SideViewPanel", "GlideInfoPanel"}));

    const IniFile standard = getStandardConfig();
    for (int panel = 0; panel < getPanelCount(standard); ++panel) {
        const std::string section = getPanelSection(panel);
        // A number below the count may have no section, and such gaps are allowed.
        if (!standard.isSectionAvailable(section)) continue;
        // A section with index 3, for example, must bear the name 3D-Map; at() throws on an index
        // beyond the list.
        EXPECT_EQ(offered.at(std::stoi(standard.get(section, "FactoryIndex"))),
                  standard.get(section, "FactoryName"));
    }
}
