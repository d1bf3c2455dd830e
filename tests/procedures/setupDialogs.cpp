#include "charts/elements/AirwayElement.h"
#include "charts/elements/VORElement.h"
#include "graphics/engine.h"
#include "procedures/DialogProgram.h"

using namespace irr;
using namespace gui;
using testing::ElementsAre;

namespace {

constexpr int vorId = 0, airportId = 1;

AirwayElement makeAirway(const std::string& name, ChartPosition start, ChartPosition end) {
    AirwayElement airway;
    airway.name = name;
    airway.start = start;
    airway.end = end;
    return airway;
}

/// The parameter is whether the screen is upright.
struct SetupDialogs : DialogProgram, testing::WithParamInterface<bool> {
    SetupDialogs() : DialogProgram(GetParam() ? core::dimension2du(480, 800) : core::dimension2du(800, 480)) {
        VORElement vor;
        vor.identifier = "ABC";
        vor.position = at(10000, 10200);
        AirportElement airport = makeAirfield("XAAA", at(-20000, 0), 0);
        airport.elevationFt = 1234;
        airport.runways.emplace_back().directionDeg = 95;
        install(vor, airport, makeAirway("V2", vor.position, at(10000, 30000)),
                makeAirway("V1", moveAlong(vor.position, 250, 150000), vor.position),
                makeAirway("V3", at(10000, 10400), at(30000, 10400)));
    }

    /// Of the window in front.
    template <class Element>
    Element& get(int index) {
        IGUIElement* front = nullptr;
        for (IGUIElement* child : window.gui.getRootGUIElement()->getChildren())
            if (child->isVisible() && child->getType() == EGUIET_WINDOW) front = child;
        return *findAll<Element>(front).at(index);
    }
    /// Where a text is in the window in front, once that has it.
    Place inFront(const std::wstring& caption) {
        return [=, this]() -> std::optional<core::position2di> {
            const IGUIElement* element = ::findText(get<IGUIButton>(0).getParent(), caption);
            return element ? std::optional(element->getAbsolutePosition().getCenter()) : std::nullopt;
        };
    }
    Place enter(int box, const wchar_t* value, Place next) {
        return after([=, this] { get<IGUIEditBox>(box).setText(value); }, std::move(next));
    }
    /// Of the number boxes, from "<<" of the first to ">>" of the second.
    Place step(int button) {
        return [=, this] { return get<IGUIButton>(4 + button).getAbsolutePosition().getCenter(); };
    }
    Place profile(int index) {
        return [=, this] {
            const core::recti list = get<IGUIListBox>(0).getAbsolutePosition();
            const s32 rowHeight = get<IGUIButton>(0).getAbsolutePosition().getHeight();
            return list.UpperLeftCorner + core::position2di(20, rowHeight * index + rowHeight / 2);
        };
    }
    Place expecting(std::vector<std::wstring> texts, Place next) {
        return after(
            [=, this] {
                for (const std::wstring& text : texts)
                    EXPECT_TRUE(findText(text)) << convertWStringToUtf8String(text);
            },
            std::move(next));
    }

    void planAt(int id, std::vector<Place> taps) {
        tapPlacesInDialog(window, std::move(taps));
        plan.newProcedure(context.chart->getChartElement(id), id, false);
        ASSERT_TRUE(window.device.run());
        EXPECT_FALSE(plan.isProcedureWindowVisible() || context.isResizeLocked() ||
                     findText(L"Add Directly"));
        EXPECT_TRUE(panels.isAcceptMessagesEnabled());
    }
    /// Those values of the current leg as it would be saved.
    std::string describeCurrent(std::vector<std::string> keys) {
        IniFile file;
        plan.getCurrentProcedure()->insertInIni(context.chart, &file, "", 0);
        std::string text = plan.getCurrentProcedure()->getName();
        for (const std::string& key : keys) text += ", " + file.get("", "proc[0]." + key);
        return text;
    }
};

INSTANTIATE_TEST_SUITE_P(Screens, SetupDialogs, testing::Bool());

}  // namespace

TEST_P(SetupDialogs, SetUpHoldings) {
    const std::vector<std::string> keys{"course", "dmedistance", "rightturns", "loctype"};
    const auto listsOffers = [&] {
        EXPECT_THAT(getRows(1), ElementsAre("Holding", "Intercept Airway/Radial", "Direct"));
    };
    planAt(vorId, {after(listsOffers, row(1, 0)), text(L"Next"),
                   expecting({L"44", L"2"}, inFront(L"Left Turns")), inFront(L"Help"), text(L"Ok"),
                   inFront(L"Left Turns"), enter(0, L"270", enter(1, L"3.5", inFront(L"Add Directly")))});
    EXPECT_EQ(describeCurrent(keys), "Holding: ABC, 270, 3.5, 0, 2");

    // Close to the fix the heading is proposed, and nothing is remembered.
    report({.position = at(9000, 9000), .heading = 123.9});
    planAt(vorId, {row(1, 0), text(L"Next"), expecting({L"123", L"2"}, inFront(L"Back")), text(L"Cancel")});
    EXPECT_EQ(plan.getProcedureCount(), 1);

    const Place ownPosition = [&] { return get<IGUICheckBox>(0).getAbsolutePosition().getCenter(); };
    const std::wstring endless(400, L'9');
    const auto flyOn = [&] { report({.position = at(9500, 9000)}); };
    planAt(vorId,
           {ownPosition, text(L"Next"), enter(1, endless.c_str(), after(flyOn, inFront(L"Add Directly")))});
    EXPECT_EQ(describeCurrent(keys), "Holding at: User Position, 123, 0, 1, 0");
    EXPECT_TRUE(isAt(plan.getCurrentProcedure()->getStartPosition(), 9500, 9000));
}

TEST_P(SetupDialogs, SetUpIntercepts) {
    const std::vector<std::string> keys{"interceptOffset", "to"};
    const auto listsAirways = [&] {
        EXPECT_THAT(getRows(2), ElementsAre("V1 (Course 251)", "V2 (Course 0)"));
        EXPECT_FALSE(findText(L"Radial [° true]:"));
        EXPECT_FALSE(findText(L"No airway begins or ends at this fix. Tap Radial to enter a bearing."));
    };
    planAt(vorId, {row(1, 1), text(L"Next"), after(listsAirways, inFront(L"Airway")),
                   inFront(L"Inbound (from)"), enter(0, L"24.9", inFront(L"Add Directly")), text(L"OK"),
                   enter(0, L"25", inFront(L"Add Directly"))});
    EXPECT_EQ(describeCurrent(keys), "Intercept: ABC 251 (from), 25, 0");
    EXPECT_TRUE(isCourse(plan.getCurrentProcedure()->getCourseList().back().course, 71));

    const auto selectsNone = [&] { get<IGUIListBox>(0).setSelected(-1); };
    planAt(vorId, {row(1, 1), text(L"Next"), after(selectsNone, inFront(L"Add Directly")), text(L"OK"),
                   inFront(L"Radial"), enter(0, L"359.6", inFront(L"Add Directly"))});
    EXPECT_EQ(describeCurrent(keys), "Intercept: ABC 360 (to), 45, 1");

    VORElement lonely;
    lonely.position = origin;
    install(lonely);
    const std::wstring hint = L"No airway begins or ends at this fix. Tap Radial to enter a bearing.";
    const auto saysWhy = [&] { EXPECT_TRUE(findText(hint)); };
    planAt(0, {row(1, 1), text(L"Next"), after(saysWhy, inFront(L"Add Directly")), text(L"OK"),
               inFront(L"Back"), text(L"Cancel")});
}

TEST_P(SetupDialogs, SetUpApproaches) {
    const auto listsOffers = [&] {
        EXPECT_THAT(getRows(1), ElementsAre("RWY 10 Approach", "RWY 18 Approach", "RWY 28 Approach",
                                            "RWY 36 Approach", "Direct"));
    };
    const auto rate = [](int feet) { return L"=> Descent Rate: " + std::to_wstring(feet) + L" ft/NM"; };
    planAt(airportId,
           {after(listsOffers, row(1, 3)), text(L"Next"), expecting({L"10", L"6200", rate(500)}, step(7)),
            expecting({L"7200", rate(600)}, step(0)), expecting({L"5", L"4200", rate(600)}, step(1)),
            expecting({L"4", L"3600"}, step(5)), expecting({L"3500", rate(570)}, inFront(L"Add Directly"))});
    EXPECT_EQ(describeCurrent({"appId", "fafAlt"}), "App: RWY 36 XAAA, FinalApproach, 1066.8");
    EXPECT_TRUE(isAt(plan.getCurrentProcedure()->getFinalPosition(), -20000, -4 * 1852));

    // Without a distance the rate stays, and the fix keeps half a mile from the threshold.
    plan.edit(&FlightPlan::deleteAllProcedures);
    planAt(airportId, {row(1, 1), text(L"Next"), profile(3), expecting({L"1", L"1700", rate(470)}, step(3)),
                       expecting({L"6", L"2234", rate(170)}, step(0)),  // not above the circuit
                       expecting({L"1", L"1700", rate(470)}, step(1)), step(5),
                       expecting({L"0", L"1100", rate(470)}, inFront(L"Insert"))});
    EXPECT_EQ(describeCurrent({"isLeftTraffic", "fafAlt", "tpAltitude"}),
              "App: RWY 18 XAAA, 0, 447.751, 680.923");
    EXPECT_TRUE(isAt(plan.getCurrentProcedure()->getFinalPosition(), -20000, 1000 + 926));

    // A turn of the screen cancels, and the dialog is there again afterwards.
    const bool wasPortrait = context.isPortrait();
    const auto turn = [&] {
        window.resize(wasPortrait ? core::dimension2du(800, 480) : core::dimension2du(480, 800));
    };
    const Place whenTurned = [&] { return context.isPortrait() == wasPortrait ? std::nullopt : row(1, 3)(); };
    planAt(airportId, {row(1, 3), text(L"Next"), act(turn, whenTurned), text(L"Next"), profile(2),
                       inFront(L"Add Directly")});
    EXPECT_EQ(plan.getProcedureCount(), 2);
    EXPECT_EQ(describeCurrent({"isLeftTraffic"}), "App: RWY 36 XAAA, 1");
}

namespace {
struct ApproachPreviews : RouteProgram {};
}  // namespace

TEST_F(ApproachPreviews, PointAtTheThresholdAndShowTheAircraft) {
    install(makeAirfield("XAAA", at(0, -500), 0));
    IProcedureFactory& factory = *plan.findProcedureFactorybyType(IProcedure::TYPE_APPROACH);
    const auto offers = factory.getPossibleProcedures(context.chart->getChartElement(0), 0);
    const auto draw = [&](int offer, ChartPosition aircraft) {
        report({aircraft});
        engine::beginFrame(window.driver, 0xFF000000);
        factory.renderPreview(&offers.at(offer), {100, 100, 300, 300});  // the thresholds are 70 pixels out
        window.driver.endScene();
    };
    const video::SColor arrow(0xFFFF50FF), black(0xFF000000);
    const auto isWhite = [&](int x, int y) { return window.pixel(x, y).getAverage() > 220; };

    draw(0, at(-400, 0));
    EXPECT_TRUE(isNear(window.pixel(200, 298), arrow));
    EXPECT_TRUE(isNear(window.pixel(200, 102), black));
    EXPECT_TRUE(isWhite(144, 199));

    draw(1, at(30000, 0));
    EXPECT_TRUE(isNear(window.pixel(200, 102), arrow));
    EXPECT_TRUE(isWhite(271, 199));
    EXPECT_TRUE(isNear(window.pixel(296, 180), 0xFF646464));
    EXPECT_TRUE(isNear(window.pixel(303, 180), black));

    // A runway without a length isn't drawn. Its threshold would lie 300 pixels out.
    AirportElement pad = makeAirport("XBBB", origin);
    pad.runways.emplace_back().directionDeg = 90;
    install(pad);
    draw(1, at(0, 0));
    EXPECT_TRUE(isNear(window.pixel(520, 200), black));
}
