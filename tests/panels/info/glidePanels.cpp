/*
 * Runs both glide panels inside a program with a chart, a flight plan and sensors, and checks that
 * these reach the calculators. The fixture measures a steady glide; a test then plans a route,
 * renders, and reads the texts, which follow new data at the next render. One test goes through
 * the panel manager, while the others own their panel and pass events to it by hand. Expected
 * arrivals are worked out from the same 20 km glide.
 */
#include "aircraft/AircraftManager.h"
#include "foundation/text/IniFile.h"
#include "gui/keyboard/typing.h"
#include "panels/info/glide/GlideInfoPanel.h"
#include "panels/info/glide/GliderPanel.h"
#include "procedures/RouteProgram.h"
#include "procedures/approach/FinalApproach.h"
#include "sensors/records/VerticalSpeed_Data.h"
#include "terrain/PointCall.h"

using namespace irr;

/// 2000 m high and sinking at 1 : 40, 20 km from a field at 1000 ft.
class GlidePanels : public RouteProgram {
protected:
    GlidePanels() {
        install(makeAirport("EDXY", moveAlong(origin, 0, 20000)));
        flight.measure(Altitude_Data(2000, 0));
        flight.measure(GroundSpeed_Data(77.76, 0));
        flight.measure(VerticalSpeed_Data(-1, 0));
    }

    // The plan is updated here because no program frame runs between planning and the panel's next
    // render.
    void headForTheField() {
        planFlight(directTo(0));
        plan.Update(false);
    }

    const core::recti area{100, 100, 500, 400};
};

TEST_F(GlidePanels, ComputeTheArrivalAtTheTarget) {
    GliderPanelFactory factory(context);
    IniFile ini;
    ini.setFromString("[P1]\nunits = km|m|m/s\n[P2]\nunits = furlongs\n");
    // Sections are loaded in turn into one factory, and the unknown units of the second must not
    // undo those of the first.
    for (const char* section : {"P1", "P2"}) factory.loadSetupFromIni(ini, section);
    const auto panel = factory.Create();
    const GlideComputer& table = dynamic_cast<GliderPanel&>(*panel).getComputer();
    panel->render(area);
    EXPECT_EQ(table.getText(0, 0), L"VSpeed: -1.0") << "unknown units leave those of the panel before";
    EXPECT_EQ(table.getText(3, 0), L"Altitude above destination n/A");
    EXPECT_EQ(table.getText(5, 1), L"n/A");
    // This pixel lies just inside the lower right corner, so the background has to reach the end
    // of the area.
    EXPECT_TRUE(isNear(window.pixel(498, 398), {255, 0, 128, 0}));

    headForTheField();
    panel->render(area);
    EXPECT_EQ(table.getText(3, 0), L"Altitude above destination EDXY");
    // At 1 : 40 the 20 km cost 500 m, and the field's 1000 ft are 305 m, which leaves 1195.
    EXPECT_NEAR(std::stoi(table.getText(5, 1)), 2000 - 500 - 305, 3);

    flight.pass(10);
    panel->render(area);
    EXPECT_EQ(table.getText(5, 1), L"n/A") << "the sensor has fallen silent";
    // Nothing is compared for these sizes. Drawing into an empty or tiny area merely has to come
    // to an end.
    for (const core::dimension2di size : {core::dimension2di(0, 0), {3, 5}, {40, 20}})
        panel->render({area.UpperLeftCorner, size});
}

TEST_F(GlidePanels, TakeTheGroundUnderAnOwnFieldWithoutAnElevation) {
    AirportElement own = makeAirfield("OWN", moveAlong(origin, 0, 19500), 0);
    // An elevation of zero on an own field counts as unknown, so the ground has to come from the
    // terrain profile.
    own.elevationFt = 0;
    // The field is moved into the chart, so from here on it is reached by the returned index.
    const int field = context.chart->addCustomChartElement(std::make_unique<AirportElement>(std::move(own)));
    planFlight(directTo(field));
    GliderPanel panel(context, GlideComputer::Metric, 60000);
    // A new profile is made on each call because the plan takes ownership of it, and because it
    // must fit the route planned at that moment. With all heights alike, it does not matter which
    // point the panel reads.
    const auto computeArrival = [&](float groundMetres) {
        std::unique_ptr<PointCall> profile = plan.createPointCallFromProcedures();
        std::ranges::fill(profile->heights, groundMetres);
        plan.OnPointCallResult(std::move(profile));
        panel.render(area);
        return panel.getComputer().getText(5, 1);
    };
    EXPECT_NEAR(std::stoi(computeArrival(400)), 2000 - 500 - 400, 3);
    // Heights of zero mean that no terrain is loaded. Taking them as sea level would promise too
    // high an arrival.
    EXPECT_EQ(computeArrival(0), L"n/A") << "there is no terrain";

    planFlight(std::make_unique<FinalApproach>(
        context,
        AppRunway::of(field, *elementCast<AirportElement>(context.chart->getChartElement(field)), 0, true),
        FinalApproachFix{FinalApproachFix::ByDistance{5, 0}, 1000},
        plan.findProcedureFactorybyType(IProcedure::TYPE_APPROACH)));
    // The way along an approach differs from the direct one, so the test asks just for a figure
    // and not for a certain one.
    EXPECT_NE(computeArrival(400), L"n/A") << "on an approach";
}

TEST_F(GlidePanels, ForgetTheEnteredRatioWithTheAircraft) {
    IniFile layout;
    layout.setFromString(
        "PanelCount = 1\n[P0]\nFactoryIndex = 0\nViewPortSX = 0\nViewPortSY = 0\nViewPortTX = 1\n"
        "ViewPortTY = 1\n");
    ASSERT_TRUE(layout.save(context.getPath("data/config.ini")));
    // The layout names its factory by index 0, so the factory is registered before the layout is
    // applied.
    panels.addPanelFactory(0, std::make_unique<GlideInfoPanelFactory>(context));
    panels.OnScreenChanged(layout);
    tapText(L"1:9");
    // The digit replaces what was there: the result is 1:7 and not 1:97.
    typeKey(window.device, L'7', getKeyCode(L'7'));
    tapText(L"Ok");
    frame();
    EXPECT_TRUE(findText(L"1:7"));

    AircraftManager& aircraft = *context.aircraftManager;
    // The same data is read back in, so the ratio returns to 1:9 because the aircraft were
    // replaced and not because their figures changed.
    ASSERT_TRUE(aircraft.importData(aircraft.exportData(), false));
    frame();
    EXPECT_TRUE(findText(L"1:9"));
    panels.unload();
}

TEST_F(GlidePanels, TakeTheRatioThatThePilotEnters) {
    GlideInfoPanel panel(context, 0xFF000080);
    const auto click = [&](const std::wstring& caption) {
        const gui::IGUIElement* const button = findText(caption);
        ASSERT_TRUE(button) << std::string(caption.begin(), caption.end());
        postTap(window.device, button->getAbsolutePosition().getCenter());
        // This panel is not known to the manager, so the queue is emptied into it here. The render
        // afterwards brings the texts up to date.
        while (context.eventReceiver->isEventAvailable())
            panel.processEvent(context.eventReceiver->popEvent());
        panel.render(area);
    };
    const auto enter = [&](const wchar_t* text, const wchar_t* answer) {
        // The button carries the current ratio as its caption, so it has to be asked for anew
        // after each entry.
        click(panel.getTexts().setRatio);
        ASSERT_TRUE(window.gui.getFocus());
        for (const wchar_t* key = text; *key; ++key) typeKey(window.device, *key, getKeyCode(*key));
        click(answer);
        EXPECT_FALSE(findText(L"Cancel"));
        EXPECT_FALSE(window.gui.getFocus()) << "or the other panels would ignore fingers";
    };
    headForTheField();
    panel.render(area);
    const std::wstring ofAircraft = panel.getTexts().setRatio;

    const auto isRed = [&] { return isNear(window.pixel(135, 310), {255, 255, 0, 0}); };
    // At 1:11 the glide costs 1818 m and leaves 182 m or 597 ft. The field lies at 1000 ft, so the
    // arrival turns red.
    enter(L"11", L"Ok");
    EXPECT_NEAR(std::stoi(panel.getTexts().arrivalAtSetRatio.text), 597, 2) << "182 m, below the field";
    EXPECT_TRUE(isRed());
    enter(L"40", L"Ok");
    EXPECT_TRUE(findText(L"1:40"));
    EXPECT_FALSE(isRed());
    EXPECT_NEAR(std::stoi(panel.getTexts().arrivalAtSetRatio.text), 4921, 2) << "1500 m";
    enter(L"35", L"Cancel");
    EXPECT_TRUE(findText(L"1:40"));
    // A negative ratio is accepted but gives no arrival. Text that is no number brings back the
    // ratio of the aircraft.
    enter(L"-3", L"Ok");
    EXPECT_EQ(panel.getTexts().arrivalAtSetRatio.text, L"n/A");
    enter(L"none", L"Ok");
    EXPECT_TRUE(findText(ofAircraft));

    // The dialog is left open on purpose: a page change has to remove it together with the panel's
    // own button.
    click(ofAircraft);
    panel.OnPageChange();
    EXPECT_FALSE(findText(L"Cancel") || findText(ofAircraft));
    for (const core::dimension2di size : {core::dimension2di(0, 0), {3, 5}, {40, 20}})
        panel.render({area.UpperLeftCorner, size});
}
