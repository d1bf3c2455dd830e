// The editors of all ten kinds in the running program, from the finger to the element in the chart.

#include <gmock/gmock.h>

#include <functional>
#include <map>

#include "charts/IChart.h"
#include "charts/IChartElementFactory.h"
#include "charts/elements/AirportElement.h"
#include "charts/elements/AirspaceElement.h"
#include "charts/elements/GroundGeometryElement.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/UnitConverter.h"
#include "support/RunningProgram.h"
#include "support/terrain.h"
#include "terrain/TerrainManager.h"

namespace {

using enum IChartElement::Type;
using testing::ElementsAre;

// Goes depth first in the order of the children. The box numbers used in the tests rely on this
// order.
void collectEditBoxes(irr::gui::IGUIElement& element, std::vector<irr::gui::IGUIElement*>& boxes) {
    if (element.getType() == irr::gui::EGUIET_EDIT_BOX) boxes.push_back(&element);
    for (irr::gui::IGUIElement* child : element.getChildren()) collectEditBoxes(*child, boxes);
}

// Plays the user of an editor. What will be typed and tapped is queued before the editor opens,
// and it is carried out while edit() waits for the dialogs to close. The tests then read the
// element from the chart.
class ElementEditors : public RunningProgram {
protected:
    /// What the user does with one form.
    struct Answer {
        std::map<int, std::wstring> typed = {};  ///< By the number of the edit box, from the top.
        std::wstring button = L"Ok";
        std::wstring refusal = {};  ///< To which the user says OK, and gets the form back.
        // Called before anything is typed, so it sees the texts that the form offers.
        std::function<void(const std::vector<irr::gui::IGUIElement*>&)> look = [](const auto&) {};
    };

    /// With id 0 for a new element. The editor has to show as many forms as there are answers.
    void edit(IChartElement::Type type, int id, const std::vector<Answer>& answers,
              const ChartPosition* position = nullptr) {
        // The count is shared and the answers are copied because the taps are handed over and
        // stored elsewhere.
        const auto answered = std::make_shared<std::size_t>(0);
        std::vector<Place> taps;
        for (const Answer& answer : answers) {
            const auto fillIn = [this, answer, answered] {
                std::vector<irr::gui::IGUIElement*> boxes;
                // The boxes are collected anew for each answer, from the form that holds the Ok
                // button at that moment.
                collectEditBoxes(*findText(L"Ok")->getParent(), boxes);
                answer.look(boxes);
                for (const auto& [index, text] : answer.typed) boxes.at(index)->setText(text.c_str());
                ++*answered;
            };
            taps.push_back(after(fillIn, placeOf(window, answer.button)));
            if (answer.refusal.empty()) continue;
            // Gives no place until the message is shown, and then its "OK", which differs from the
            // form's "Ok" by its capitals. The form that comes back takes the next answer, so a
            // refusal costs one answer more.
            taps.push_back([this, refusal = answer.refusal] {
                return findText(refusal) ? placeOf(window, L"OK")() : std::nullopt;
            });
        }
        tapPlacesInDialog(window, std::move(taps));
        context.getChartElementFactories()[type]->edit(context, chart, id == 0, id, position);
        // Fails if the editor closed before all the answers were used.
        EXPECT_EQ(*answered, answers.size());
    }

    template <class Element>
    const Element& get(int id) {
        // Throws std::bad_cast if the element is of another kind.
        return dynamic_cast<const Element&>(*chart.getChartElement(id));
    }
    std::string getLabel(int id) {
        return chart.getChartElement(id)->getIndicatedLabel(true, *context.unitConverter);
    }

    IChart& chart = *context.chart;
    const Answer ok;
    const Answer cancel{.button = L"Cancel"};
};

}  // namespace

TEST_F(ElementEditors, CreateChangeAndDeleteEachKind) {
    // A new element gets the tapped position rounded, here from 8.123456 to 8.12346.
    const ChartPosition tapped{8.123456, 49.25}, stored{8.12346, 49.25};
    const struct {
        IChartElement::Type type;
        // One form for the element itself and one for each of its parts. A new airport has a
        // runway and a frequency, which makes 3.
        std::size_t forms;
        const char* label;
        // Airspace, airway segment and ground geometry don't start at the tapped position.
        ChartPosition position;
        int changedBox;
        const char* changedLabel;
    } kinds[] = {
        {AIRSPACE, 5, "Class: D\n[SFC - 0 MSL]", {8.5, 49.5}, 0, "Class: D\n[SFC - 77 MSL]"},
        {AIRWAY_SEGMENT, 1, "Airway - Airway", {0, 0}, 4, "77 - Airway"},
        {OBSTRUCTION, 1, "0 MSL - Obstruction", stored, 3, "77 MSL - Obstruction"},
        {WAYPOINT, 1, "XXX - Waypoint", stored, 2, "77 - Waypoint"},
        {MARK, 1, "Mark - Mark", stored, 2, "77 - Mark"},
        {NDB, 1, "XXX - NDB - NDB", stored, 3, "XXX - 77 - NDB"},
        {VOR, 1, "XXX - VOR - VORTAC", stored, 4, "77 - VOR - VORTAC"},
        {AIRPORT, 3, "XXXX - Airport - Airport", stored, 3, "XXXX - 77 - Airport"},
        {GROUNDGEOMETRY, 3, "Taxiway (lighted): T", {8.5, 49.5}, 4, "Taxiway (lighted): 77"},
        {POI, 1, " (country)", stored, 3, " 77 ft MSL (country)"},
    };
    *context.unitConverter = units::UnitConverter(true);
    for (const auto& kind : kinds) {
        // Default answers accept the forms as they are.
        std::vector<Answer> answers(kind.forms);
        edit(kind.type, 0, answers, &tapped);
        ASSERT_EQ(chart.getCustomElementCount(), 1) << kind.label;
        EXPECT_EQ(getLabel(-1), kind.label);

        // The same answers serve again, as the number of forms is unchanged. Only one box in the
        // first form differs.
        answers[0].typed[kind.changedBox] = L"77";
        edit(kind.type, -1, answers);
        EXPECT_EQ(getLabel(-1), kind.changedLabel);
        EXPECT_EQ(chart.getChartElement(-1)->getPosition(), kind.position) << kind.label;
        // Makes room, so that the next kind gets id -1 as well.
        EXPECT_TRUE(chart.deleteCustomChartElement(-1));
    }
}

TEST_F(ElementEditors, NameTheFieldThatIsNoPlaceOnEarth) {
    constexpr int longitude = 0, name = 2, thresholdLatitude = 3;
    // The second answer types just the longitude. The name "Oak" must therefore still be in the
    // form that comes back after the refusal.
    edit(MARK, 0,
         {{{{longitude, L"480993"}, {name, L"Oak"}}, L"Ok", L"Longitude has to be from -180 to 180 degrees."},
          {{{longitude, L"8.0993"}}}});
    EXPECT_EQ(getLabel(-1), "Oak - Mark");
    EXPECT_EQ(chart.getChartElement(-1)->getPosition(), (ChartPosition{8.0993, 49}));

    // A threshold needs both coordinates or neither. The second and third answers are for the same
    // runway form: a latitude alone is refused, and emptying the box again is accepted.
    edit(AIRPORT, 0,
         {ok,
          {{{thresholdLatitude, L"49"}},
           L"Ok",
           L"Threshhold longitude if available (this side) has to be from -180 to 180 degrees."},
          {{{thresholdLatitude, L""}}},
          ok});
    // The mark from above still holds id -1.
    EXPECT_FALSE(get<AirportElement>(-2).runways.at(0).hasAnyThreshold());
}

TEST_F(ElementEditors, LayANewFieldOnTheGround) {
    TerrainManager& terrain = *context.terrainManager;
    // The ground rises to the east by 1000 m per degree: 500 m or 1640 ft at 8.5, and 250 m or 820
    // ft at 8.25.
    addTerrain(terrain, 8, 49, [](ChartPosition place) { return 1000 * (place.longitude - 8); });
    constexpr int longitude = 0, latitude = 1, elevation = 5;
    const ChartPosition tapped{8.5, 49.5};
    // An elevation left as offered is taken from the terrain at the final position when the form
    // is accepted. One that the user has changed is kept.
    const struct {
        const char* what;
        const ChartPosition* position;
        std::map<int, std::wstring> typed;
        std::wstring offered;
        int elevationFt;
        // The terrain thread is held until the form is open, so the form can offer just 0, yet the
        // airport must get the real elevation.
        bool isTerrainLate = false;
    } fields[] = {
        {"left", &tapped, {}, L"1640", 1640},
        {"another elevation", &tapped, {{elevation, L"1700"}}, L"1640", 1700},
        {"another place", &tapped, {{longitude, L"8.25"}}, L"1640", 820},
        {"where no terrain is installed", &tapped, {{longitude, L"30"}}, L"1640", 0},
        {"without a tap", nullptr, {{longitude, L"8.25"}, {latitude, L"49.5"}}, L"0", 820},
        {"from a slow disk", &tapped, {}, L"0", 1640, true},
    };
    int id = 0;
    for (const auto& field : fields) {
        SCOPED_TRACE(field.what);
        const auto look = [&](const std::vector<irr::gui::IGUIElement*>& boxes) {
            EXPECT_EQ(boxes.at(elevation)->getText(), field.offered);
            // Lets the terrain load between the opening of the form and the tap on Ok.
            terrain.pauseThread(false);
        };
        terrain.pauseThread(field.isTerrainLate);
        edit(AIRPORT, 0, {{.typed = field.typed, .look = look}, ok, ok}, field.position);
        // Every round adds an airport, so the newest id goes down by one each time.
        EXPECT_EQ(get<AirportElement>(--id).elevationFt, field.elevationFt);
    }
    // Moving an existing airport must leave its elevation alone, though the ground at 8.25 is at
    // 820 ft.
    edit(AIRPORT, -1, {{{{longitude, L"8.25"}}}, ok, ok});
    EXPECT_EQ(get<AirportElement>(-1).elevationFt, 1640) << "it isn't new";
}

TEST_F(ElementEditors, AskForEachRunwayAndFrequencyOfAnAirport) {
    constexpr int frequencyCount = 7, runwayCount = 8;
    const Answer tower{{{0, L"TWR"}, {1, L"118"}, {2, L"275"}}};
    // The runway forms come before those of the frequencies: airport, two runways, tower.
    edit(AIRPORT, 0, {{{{0, L"151.177123"}, {runwayCount, L"2"}}}, ok, {{{0, L"2000"}, {9, L"36L"}}}, tower});
    // Cancelling in a later form also drops what was typed in the first, so the identifier stays
    // "XXXX".
    edit(AIRPORT, -1, {{{{2, L"LOST"}}}, ok, cancel});
    edit(AIRPORT, -1, {ok, ok, ok, ok});
    {
        // The block keeps this reference from being used after the edits below.
        const auto& airport = get<AirportElement>(-1);
        EXPECT_EQ(airport.identifier, "XXXX");
        // The six typed decimals survive an edit in which the form is just confirmed.
        EXPECT_EQ(airport.position, (ChartPosition{151.177123, 49}));
        ASSERT_EQ(airport.runways.size(), 2u);
        EXPECT_EQ(airport.runways[0].directionDeg, 180);
        EXPECT_EQ(airport.runways[0].ends[1].trafficPattern, RunwayEnd::LEFT_HAND);
        EXPECT_FALSE(airport.runways[0].hasAnyThreshold());
        EXPECT_EQ(airport.runways[1].lengthFt, 2000);
        EXPECT_EQ(airport.runways[1].ends[0].name, "36L");
        EXPECT_EQ(airport.comFrequencies, (FrequencyMap{{"TWR", {{118, 275}}}}));
    }
    const Answer atis{{{0, L"ATIS"}, {1, L"126"}, {2, L"425"}}};
    edit(AIRPORT, -1, {{{{frequencyCount, L"3"}, {runwayCount, L"0"}}}, tower, tower, atis});
    // Four answers again: the airport and three frequencies, of which two are equal.
    edit(AIRPORT, -1, {ok, ok, ok, ok});
    EXPECT_TRUE(get<AirportElement>(-1).comFrequencies.contains("ATIS")) << "behind two groups of one name";
    // A negative count means none, and no further form follows.
    edit(AIRPORT, -1, {{{{frequencyCount, L"0"}, {runwayCount, L"-1"}}}});
    EXPECT_TRUE(get<AirportElement>(-1).runways.empty());
    EXPECT_TRUE(get<AirportElement>(-1).comFrequencies.empty());
}

TEST_F(ElementEditors, AskForEachVertexOfAnOutline) {
    IniFile alpha;
    alpha.setFromString(
        "Type=AIRSPACE\nname=ALPHA\nmslReferenceTop=2\nTop=9500\nClass=C\nVCount=1\n[0]\nLong=7\nLat=48");
    ASSERT_EQ(chart.addCustomChartElementFromIni(alpha), -1);
    constexpr int vertexCount = 4;
    // Vertices that are added start at 8.5, 49.5. The third gets longitude 9, and the first keeps
    // its place from the file.
    edit(AIRSPACE, -1, {{{{vertexCount, L"3"}}}, ok, ok, {{{0, L"9"}}}});
    // The new longitude of the first vertex is lost with the cancel in the form of the second.
    edit(AIRSPACE, -1, {ok, {{{0, L"1"}}}, cancel});
    EXPECT_THAT(get<AirspaceElement>(-1).vertices,
                ElementsAre(ChartPosition{7, 48}, ChartPosition{8.5, 49.5}, ChartPosition{9, 49.5}));
    EXPECT_EQ(get<AirspaceElement>(-1).name, "ALPHA");
    // Reference and name from the file outlast an edit that doesn't touch them.
    EXPECT_EQ(get<AirspaceElement>(-1).topReference, AirspaceElement::FL);
    edit(AIRSPACE, -1, {{{{vertexCount, L"-1"}}}});
    EXPECT_TRUE(get<AirspaceElement>(-1).vertices.empty());

    // A line of 15 m keeps its width until it becomes an area.
    constexpr int geotype = 1, width = 3;
    // The airspace is still -1, so this becomes -2. The edit after it changes nothing and must
    // keep the width.
    edit(GROUNDGEOMETRY, 0, {{{{width, L"30"}}}, ok, ok});
    edit(GROUNDGEOMETRY, -2, {ok, ok, ok});
    EXPECT_EQ(get<GroundGeometryElement>(-2).getWidthCode(), 150);
    // The change of type alone resets the width code to 0.
    edit(GROUNDGEOMETRY, -2, {{{{geotype, L"1"}}}, ok, ok});
    EXPECT_EQ(get<GroundGeometryElement>(-2).getWidthCode(), 0);
}
