/*
 * Drives the route dialogs the way a pilot would: each test installs chart fields, opens a dialog
 * with a tap or key, taps a scripted series of places and then compares the legs of the plan. The
 * script is handed over before the dialog opens, since the call that opens it returns only once
 * the dialog is done. The fields' ids follow the order of installation and are what listLegs()
 * prints, with the current leg in brackets. The plan, the recent list and the saved files last
 * through a test, so later steps build on the legs that earlier ones left behind.
 */
#include <gmock/gmock.h>

#include "aircraft/AircraftManager.h"
#include "procedures/DialogProgram.h"
#include "procedures/search/SearchBoxHandler.h"
#include "procedures/search/elementSearch.h"
#include "support/terrain.h"

using namespace irr;
using namespace gui;
using testing::ElementsAre;

namespace {

/// Offers something for every element and for the aircraft's position, and answers as the test says.
struct AskingFactory : IProcedureFactory {
    std::string getName() const override { return "Asking"; }
    IProcedure::Type getType() const override { return IProcedure::TYPE_HOLDING; }
    std::vector<IndicatedProcedure> getPossibleProcedures(IChartElement* element, int id) override {
        // Without an element the offer is for the aircraft's position. With one there are two
        // offers, so that a test can tell which row was chosen.
        if (!element) return {{id, "Here", this}};
        return {{id, "Zigzag", this}, {id, "Loop", this}};
    }
    void renderPreview(const IndicatedProcedure* offer, core::recti) override { previewed = offer->text; }
    SetupResult setup(IndicatedProcedure& offer, IChartElement*) override { return onSetup(offer); }
    std::unique_ptr<IProcedure> Create() override { return onCreate(); }
    std::unique_ptr<IProcedure> CreateFromIni(IChart*, const IniFile*, const std::string&,
                                              unsigned) override {
        return nullptr;
    }
    void writeGeneralValues(IProcedure*) const override {}

    // Both must be set before a dialog uses the factory, as calling an empty std::function throws.
    std::function<SetupResult(IndicatedProcedure&)> onSetup;
    std::function<std::unique_ptr<IProcedure>()> onCreate;
    // The text of the offer last drawn as a preview, which shows what the dialog has selected.
    std::string previewed;
};

// Ids here are 0 EDAA, 1 EDAB, 2 EDAC, 3 EDAD, 4 LOWE, 5 EDHH, 6 LOWF, 7 EDCC, 8 EDWW and 9 EDWL.
// Tests name them by number, so a new field belongs at the end of install().
struct RouteDialogs : DialogProgram {
    RouteDialogs() {
        // The heliport, the closed field and the seaplane base lie within 500 m, nearer than the
        // rest. They would head the list of nearest fields if it did not leave them out.
        AirportElement heliport = makeAirport("EDHH", at(0, 500));
        heliport.heliport = true;
        AirportElement closed = makeAirport("EDCC", at(0, 400));
        closed.closed = true;
        AirportElement seaplaneBase = makeAirport("EDWW", at(0, 300));
        seaplaneBase.runways.resize(2);
        for (Runway& runway : seaplaneBase.runways) runway.surface = Runway::WATER;
        // Only one of its two runways is water, so unlike EDWW it still counts among the nearest
        // fields.
        AirportElement besideALake = makeAirport("EDWL", at(0, 31000));
        besideALake.runways.resize(2);
        besideALake.runways[0].surface = Runway::WATER;
        AirportElement unmeasured = makeAirfield("LOWE", at(1852, 0), 90);
        unmeasured.elevationFt = AirportElement::unknownElevation;
        install(makeAirport("EDAA", at(0, 30000)), makeAirport("EDAB", at(0, 10000)),
                makeAirport("EDAC", at(0, 20000)), makeAirport("EDAD", at(0, 10000)), unmeasured, heliport,
                makeAirport("LOWF", at(0, 40000)), closed, seaplaneBase, besideALake);
    }
};

}  // namespace

TEST_F(RouteDialogs, FindAPlaceAndFlyThere) {
    const auto listsMatches = [&] {
        // Sorted by distance: 10, 10, 20 and 30 km. EDAD and EDAB are equally far, and the higher
        // id comes first.
        EXPECT_THAT(getRows(0), rowsWith("EDAD", "EDAB", "EDAC", "EDAA"));
        EXPECT_FALSE(panels.isAcceptMessagesEnabled());
    };
    // EDAA lies 30000 m away, and 30000 / 1852 gives 16.2 NM.
    const auto tellsTheWay = [&] { EXPECT_TRUE(findText(L"Distance [NM]: 16.2\nBearing [°]: 0")); };
    inProcedureDialog({act([&] { typeText(L"eda"); }, after(listsMatches, row(0, 3))),
                       after(tellsTheWay, styled("directNormal"))});
    EXPECT_EQ(listLegs(), "[0]");
    EXPECT_NEAR(plan.getCurrentProcedure()->getLength(), 16.2, 0.01);

    const auto showsTheTarget = [&] { EXPECT_THAT(getRows(0), rowsWith("EDAA")); };
    // The list opens with the current target, so Nearest has to replace it. Row 3 is then EDAC, id
    // 2, and the intermediate button puts it before the current leg: "[2]0".
    const auto listsTheNearest = [&] {
        EXPECT_THAT(getRows(0), rowsWith("LOWE", "EDAD", "EDAB", "EDAC", "EDAA", "EDWL"));
    };
    inProcedureDialog({after(showsTheTarget, text(L"Nearest")), after(listsTheNearest, row(0, 3)),
                       styled("intermediateNormal")});
    EXPECT_EQ(listLegs(), "[2]0");

    // A search by name does find the seaplane base, which the list of nearest fields omits.
    EXPECT_THAT(findElementsByName(*context.chart, "EDW", origin), ElementsAre(8, 9));

    const auto listsTheRecent = [&] { EXPECT_THAT(getRows(0), rowsWith("EDAC", "EDAA")); };
    const auto saysThatItIsClosed = [&] {
        EXPECT_THAT(getRows(0), ElementsAre("Closed: EDCC - Field - Airport"));
    };
    // The lower case and the trailing blank in what is typed do not hinder the match. Row 1 of the
    // recent places is EDAA, which Next inserts behind the current leg.
    inProcedureDialog({act([&] { typeText(L"edc "); }, after(saysThatItIsClosed, text(L"Recent"))),
                       after(listsTheRecent, row(0, 1)), text(L"Next")});
    EXPECT_EQ(listLegs(), "2[0]0");
    // EDAA was already in the list, so choosing it again moves it to the front and adds no second
    // entry.
    EXPECT_THAT(RecentList(home.path("data/recent")).getIds(), ElementsAre(0, 2));

    // Another vendor's ids name other places.
    const AirportElement other = makeAirport("XXXX", origin);
    installChartPackage(home, {other}, "zeta", "Zeta");
    context.chart->reloadPackages();
    planFlight(directTo(1));
    plan.getRecentList().add(1);
    // Ids are only meaningful within one vendor's chart, so the switch must empty both the plan
    // and the recent list, in memory as well as on disk.
    context.chart->setCurrentVendor(1);
    EXPECT_EQ(listLegs(), "");
    EXPECT_THAT(plan.getRecentList().getIds(), ElementsAre());
    EXPECT_THAT(RecentList(home.path("data/recent")).getIds(), ElementsAre());
}

TEST_F(RouteDialogs, LeadToAFieldOfUnknownElevation) {
    const auto offersTheWayThere = [&] { EXPECT_THAT(getRows(1), ElementsAre("Direct")); };
    // No row is tapped: the first of the nearest, LOWE, is selected by itself and has its offers
    // listed.
    inProcedureDialog({text(L"Nearest"), after(offersTheWayThere, text(L"Next"))});
    EXPECT_EQ(listLegs(), "[4]");
    EXPECT_EQ(plan.getCurrentProcedure()->getName(), "Direct: LOWE");
}

TEST_F(RouteDialogs, ListOnlyTheNearestOfVeryManyWithOneName) {
    std::vector<AirportElement> fields;
    // The shift by 50 makes order of distance differ from order of id: id 60 gets (60 + 50) % 110
    // = 0 and lies at the origin, while id 49 gets 99 and is the hundredth nearest. Ids 50 to 59
    // are farther still and drop out.
    for (int i = 0; i < 110; ++i) fields.push_back(makeAirport("", at(0, 10000 * ((i + 50) % 110))));
    installChartPackage(home, {fields.begin(), fields.end()});
    context.chart->reloadPackages();
    const std::vector<int> ids = findElementsByName(*context.chart, "FIELD", origin);
    EXPECT_EQ(ids.size(), 100u);
    EXPECT_THAT(std::vector(ids.begin(), ids.begin() + 3), ElementsAre(60, 61, 62));
    EXPECT_EQ(ids.back(), 49);
    EXPECT_EQ(findElementsByName(*context.chart, "FIELD", std::nullopt).size(), 100u);
}

TEST_F(RouteDialogs, FindPlacesWithinNames) {
    const char* const names[] = {"Louis Armstrong New Orleans International",
                                 "New Orleans Lakefront",
                                 "Frankfurt-Hahn",
                                 "Norman Y. Mineta San José",
                                 "Chicago O'Hare",
                                 "Orleans, New Holland",
                                 "Bordeaux–Mérignac"};
    std::vector<AirportElement> fields;
    for (const char* name : names) {
        // The distance grows with the id, so matches come in ascending order when a position is
        // given.
        fields.push_back(makeAirport("", at(0, 1000 * std::ssize(fields))));
        fields.back().name = name;
    }
    installChartPackage(home, {fields.begin(), fields.end()});
    context.chart->reloadPackages();
    // The words sought must follow each other within one name, and the last may be cut short: "NEW
    // ORLEANS" does not find "Orleans, New Holland", yet "NEW O" finds ids 0 and 1. Accents,
    // hyphens, dots and double blanks make no difference.
    const std::pair<const char*, std::vector<int>> cases[] = {
        {"NEW ORLEANS", {0, 1}},   {"NEW O", {0, 1}}, {"ORLEANS I", {0}},  {"FRANKFURT HAHN", {2}},
        {"FRANKFURT  H", {2}},     {"SAN JOSE", {3}}, {"SAN JOSé", {3}},   {"CHICAGÓ", {4}},
        {"Y MINETA", {3}},         {"O'HARE", {4}},   {"FRANKFURT M", {}}, {"SAN ORLEANS", {}},
        {"BORDEAUX MERIGNAC", {6}}};
    for (const auto& [text, ids] : cases) {
        EXPECT_EQ(findElementsByName(*context.chart, text, origin), ids) << text;
        // Without a position there is no distance to sort by, and the higher ids come first.
        EXPECT_EQ(findElementsByName(*context.chart, text, std::nullopt),
                  std::vector(ids.rbegin(), ids.rend()));
    }
}

TEST_F(RouteDialogs, ListTheNearestUntilOneHasAKnownRunway) {
    std::vector<AirportElement> fields;
    for (int i = 0; i < 6; ++i) fields.push_back(makeAirport("", at(0, 1000 * (i + 1))));  // glaciers
    for (const int metres : {25000, 40000}) fields.push_back(makeAirfield("", at(0, metres), 0));
    installChartPackage(home, {fields.begin(), fields.end()});
    context.chart->reloadPackages();
    // The six near fields do not end the list. It runs on to id 6 at 25 km, the first with a known
    // runway, and leaves out id 7 at 40 km.
    EXPECT_THAT(findNearestAirports(*context.chart, origin), ElementsAre(0, 1, 2, 3, 4, 5, 6));
}

TEST_F(RouteDialogs, ListFieldsThatLieHigherThanHeFliesLast) {
    std::vector<AirportElement> fields;
    // Ids 0 and 2 lie above 5000 ft, and id 3 has no known elevation. They stand 4 km apart, with
    // id 0 nearest at 4 km.
    for (const int feet : {7000, 1000, 6000, AirportElement::unknownElevation, 1000, 1000, 1000, 1000}) {
        fields.push_back(makeAirfield("", at(0, 4000 * (std::ssize(fields) + 1)), 0));
        fields.back().elevationFt = feet;
    }
    installChartPackage(home, {fields.begin(), fields.end()});
    context.chart->reloadPackages();
    // Reports an aircraft at this altitude and speed, flies directly to the first of the nearest
    // fields and returns its id.
    const auto search = [&](double feet, double knots) {
        report({.position = origin, .altitude = feet * metresPerFoot, .airspeedKnots = knots});
        inProcedureDialog({text(L"Nearest"), after([] {}, row(0, 0)), styled("directNormal")});
        return plan.getCurrentProcedure()->getLocationChartIndex();
    };
    // At 5000 ft the nearest field, at 7000 ft, must give way to id 1. At 8000 ft it is within
    // reach again, and at 5 knots the altitude does not count.
    EXPECT_EQ(search(5000, 80), 1);
    EXPECT_EQ(search(8000, 80), 0);
    EXPECT_EQ(search(5000, 5), 0) << "he stands";
    const auto isHigh = [](const AirportElement& airport) { return airport.elevationFt > 5000; };
    // Five fields that are not high come first, then the high ones passed on the way, 0 and 2. The
    // unknown elevation of id 3 must not count as high, although the predicate sees its raw value.
    // Without a predicate the five nearest are enough.
    EXPECT_THAT(findNearestAirports(*context.chart, origin, isHigh), ElementsAre(1, 3, 4, 5, 6, 0, 2));
    EXPECT_THAT(findNearestAirports(*context.chart, origin), ElementsAre(0, 1, 2, 3, 4));

    AirportElement own = makeAirfield("", at(0, 1000), 0);
    // The field is 300 ft above the reported altitude but only 1 km away, and must still come
    // first.
    own.elevationFt = 5300;
    install(makeAirfield("", at(0, 4000), 0), own);
    EXPECT_EQ(search(5000, 80), 1) << "he has just left it, with a wrong altitude";

    const AirportElement glacier = makeAirport("", at(1000, 6000), AirportElement::unknownElevation);
    install(glacier, makeAirfield("", at(0, 8000), 0));
    EXPECT_EQ(search(5000, 80), 0) << "as nobody knows the ground there";
    // Terrain at 2000 m is about 6560 ft, above the aircraft at 5000 ft but below it at 8000 ft.
    // It stands in for the elevation the glacier lacks, so the glacier falls behind id 1 in the
    // first case only.
    addTerrain(*context.terrainManager, 10, 50, [](const ChartPosition&) { return 2000.f; });
    // The pilot waits for a moment only, which on a busy computer is too short to read the file.
    int nearest = 0;
    for (int tries = 0; nearest != 1 && tries < 20; ++tries) nearest = search(5000, 80);
    EXPECT_EQ(nearest, 1);
    EXPECT_EQ(search(8000, 80), 0);
}

TEST_F(RouteDialogs, InsertAnOfferAsItsSetupAnswers) {
    auto owned = std::make_unique<AskingFactory>();
    // The reference stays usable after the move, because the plan takes over the pointer and the
    // object itself stays where it is.
    AskingFactory& factory = *owned;
    plan.addProcedureFactory(std::move(owned));
    std::vector answers{IProcedureFactory::InsertAfterCurrent, IProcedureFactory::InsertShortest,
                        IProcedureFactory::Cancelled};
    std::vector<std::string> asked;
    factory.onSetup = [&](const IndicatedProcedure& offer) {
        EXPECT_TRUE(context.isResizeLocked());
        asked.push_back(offer.text);
        // Answers are used from the back: the first call gets Cancelled, the second
        // InsertShortest, the third InsertAfterCurrent. A fourth would make at() throw.
        return answers.at(answers.size() - asked.size());
    };
    factory.onCreate = [&] {
        // While the dialog is open the panels accept no messages. Creation must come after that
        // has been lifted.
        EXPECT_TRUE(panels.isAcceptMessagesEnabled());
        return directTo(1);
    };
    planFlight(directTo(0));

    const auto listsOffers = [&] { EXPECT_THAT(getRows(1), ElementsAre("Loop", "Zigzag", "Direct")); };
    // After a cancelled setup the dialog has to be open still, with plan, selection and back
    // button unchanged, so that another offer can be chosen.
    const auto isAsBefore = [&] {
        EXPECT_EQ(listLegs(), "[0]");
        EXPECT_EQ(factory.previewed, "Loop");
        EXPECT_EQ(context.eventReceiver->getBackButton(), findText(L"Cancel"));
    };
    inProcedureDialog(
        {after(listsOffers, row(1, 0)), text(L"Next"), after(isAsBefore, row(1, 1)), text(L"Next")});
    // Field 1 at 10 km lies on the way to field 0 at 30 km, so the shortest route puts it first.
    EXPECT_EQ(listLegs(), "[1]0");

    const Place ownPosition = [&] {
        return findAll<IGUICheckBox>().at(0)->getAbsolutePosition().getCenter();
    };
    const auto hasNoSearch = [&] {
        EXPECT_FALSE(findAll<IGUIEditBox>().at(0)->isEnabled());
        EXPECT_TRUE(findText(L"Distance [NM]: n/A\nBearing [°]: n/A"));
    };
    // With the own position ticked there is no element to search for or measure to, and the
    // factory gets null and offers "Here".
    inProcedureDialog({ownPosition, after(hasNoSearch, row(1, 0)), text(L"Next")});
    EXPECT_EQ(listLegs(), "1[1]0");
    EXPECT_THAT(asked, ElementsAre("Loop", "Zigzag", "Here"));
}

TEST_F(RouteDialogs, SurviveATurnOfTheScreen) {
    planFlight(directTo(0));

    // From the menu it closes.
    const auto turn = [&] { window.resize({480, 800}); };
    // The point lies outside the window, so the tap hits nothing and the turn alone has to close
    // the dialog.
    tapPlacesInDialog(window, {act(turn, [] { return core::position2di(-1, -1); })});
    type(KEY_F3);
    EXPECT_FALSE(plan.isProcedureWindowVisible() || context.isResizeLocked());
    while (context.yieldAndUpdate() != 1) frame();
    EXPECT_EQ(listLegs(), "[0]");

    // Else it is laid out anew, with the same element.
    const Place whenTurned = [&] { return context.isPortrait() ? std::nullopt : text(L"Next")(); };
    tapPlacesInDialog(window, {act([&] { window.resize({800, 480}); }, whenTurned)});
    plan.newProcedure(context.chart->getChartElement(2), 2, false);
    EXPECT_EQ(listLegs(), "0[2]");
}

TEST_F(RouteDialogs, EditSaveAndLoadThePlan) {
    plan.edit([&](FlightPlan& legs) {
        for (const int id : {1, 2, 0}) legs.addProcedure(directTo(id));
    });
    type(KEY_F4);
    EXPECT_THAT(getRows(0), rowsWith("EDAB", "EDAC", "EDAA"));
    // Starts from "12[0]", as the leg added last is current. The up and down buttons move the
    // current leg, a tapped row becomes current, and after a deletion the next leg does.
    const std::pair<Place, const char*> edits[] = {
        {text(L"Previous"), "1[2]0"},    {styled("upNormal"), "[2]10"}, {text(L"Next"), "2[1]0"},
        {styled("downNormal"), "20[1]"}, {row(0, 0), "[2]01"},          {text(L"Delete leg"), "[0]1"}};
    for (const auto& [place, legs] : edits) {
        frame();
        tap(*place());
        EXPECT_EQ(listLegs(), legs);
        // Whichever leg is current starts at the aircraft, not at the target of the leg before.
        EXPECT_EQ(plan.getCurrentProcedure()->getStartPosition(), origin);
    }
    EXPECT_THAT(getRows(0), rowsWith("EDAA", "EDAB"));
    EXPECT_FALSE(findText(L"Previous")->isEnabled()) << "the first leg is flown";
    EXPECT_TRUE(findText(L"Next")->isEnabled());

    // Types the name the first time the OK button is found and taps it only on the next call, so
    // the text has arrived by then.
    tapPlacesInDialog(window, {[&, frames = 0]() mutable {
                          if (findText(L"OK") && ++frames == 1) typeText(L"Tour");
                          return frames > 1 ? text(L"OK")() : std::nullopt;
                      }});
    tapText(L"Save");
    EXPECT_EQ(IniFile(home.path("data/fpl.ini")).get("Tour", "cnt"), "2");
    // Opens the save dialog, notes the name it suggests and cancels, so nothing is written.
    const auto getOfferedName = [&] {
        std::wstring name;
        tapPlacesInDialog(window, {[&] {
                              const auto boxes = findAll<IGUIEditBox>();
                              if (!boxes.empty()) name = boxes.front()->getText();
                              return text(L"Cancel")();
                          }});
        tapText(L"Save");
        return name;
    };
    EXPECT_EQ(getOfferedName(), L"Tour");
    tapText(L"Delete all");
    type(KEY_ESCAPE);
    EXPECT_FALSE(findText(L"Delete")) << "it answers the question";
    type(KEY_ESCAPE);
    EXPECT_FALSE(findText(L"Delete all")) << "it closes the plan";
    EXPECT_EQ(listLegs(), "[0]1");

    type(KEY_F4);
    for (const wchar_t* caption : {L"Delete all", L"Delete"}) tapText(caption);
    EXPECT_EQ(listLegs(), "");
    const std::wstring hint = L"Tap Go to and choose where you want to fly.";
    EXPECT_TRUE(findText(hint));
    tapText(L"Saved plans");
    EXPECT_FALSE(findText(hint));
    tapText(L"Load");
    EXPECT_EQ(listLegs(), "[0]1");
    EXPECT_FALSE(findText(hint));
    for (const wchar_t* caption : {L"Saved plans", L"Delete plan", L"Delete", L"Back"}) tapText(caption);
    // Deleting the only saved plan leaves an empty file, not an empty section.
    EXPECT_EQ(readBytes(home.path("data/fpl.ini")), "");
    EXPECT_EQ(getOfferedName(), L"") << "no longer saved";
    // The name dialog has an OK button too, so this waits for the message itself before it taps.
    const Place told = [&] {
        return findText(L"The flight plan needs a name.") ? text(L"OK")() : std::nullopt;
    };
    tapPlacesInDialog(window, {text(L"OK"), told, text(L"Cancel")});
    tapText(L"Save");
    EXPECT_EQ(readBytes(home.path("data/fpl.ini")), "");

    const auto enter = [&](int box, const wchar_t* keys, Place next) {
        return act(
            [=, this] {
                focusTargetBox(window.device, findAll<IGUIEditBox>().at(box));
                typeText(keys);
                window.gui.setFocus(nullptr);
            },
            std::move(next));
    };
    // The calls are nested so that box 0 is filled first, then 1, then 2, and Finish is tapped
    // last. They set turn rate, ground speed and tolerance in feet; of "3.5x" the number is kept.
    const Place settings = [&, next = enter(0, L"3.5x", enter(1, L"90", enter(2, L"100", text(L"Finish"))))] {
        return findText(L"Finish") ? next() : std::nullopt;
    };
    tapPlacesInDialog(window, {settings});
    tapText(L"Settings");
    // New legs take up the settings, with 100 ft stored as 30.48 m. The leg already in the plan
    // keeps its turn rate of 2.5.
    EXPECT_EQ(directTo(0)->targetTurnRate, 3.5);
    EXPECT_EQ(directTo(0)->positionTolerance, 100 * 0.3048);
    EXPECT_EQ(directTo(0)->targetGroundSpeed, 90);
    auto slow = std::make_unique<Aircraft>();
    slow->Vno = 60;
    context.aircraftManager->addAircraft(std::move(slow));
    // The speed of 90 entered above gives way to the slower aircraft's Vno.
    EXPECT_EQ(directTo(0)->targetGroundSpeed, 60);
    EXPECT_EQ(directTo(0)->targetTurnRate, 3.5);
    EXPECT_EQ(plan.getCurrentProcedure()->targetTurnRate, 2.5);
    type(KEY_ESCAPE);
    EXPECT_FALSE(findText(L"Saved plans"));
}

TEST_F(RouteDialogs, KeepALongPlanStillUnderTheFinger) {
    plan.edit([&](FlightPlan& legs) {
        for (int leg = 0; leg < 30; ++leg) legs.addProcedure(directTo(leg % 3));
    });
    type(KEY_F4);
    // Taps the same spot each time and returns the index of the leg that became current. The
    // frames before and after let the list be laid out and the tap take effect.
    const auto tapNearTheTop = [&] {
        frame();
        tap(*row(0, 2)());
        frame();
        return std::distance(plan.getProcedures().begin(), plan.getProcedureIterator());
    };
    const auto tapped = tapNearTheTop();
    // The last of 30 legs is current, so the list opens scrolled to its end and the third visible
    // row is a late leg.
    EXPECT_GT(tapped, 20);
    tapText(L"Next");
    // Next moves the current leg by one. Had the list scrolled along, the same spot would now hold
    // another leg.
    EXPECT_EQ(tapNearTheTop(), tapped);

    for (const wchar_t* caption : {L"Delete all", L"Delete"}) tapText(caption);
    EXPECT_THAT(getRows(0), testing::IsEmpty());
}
