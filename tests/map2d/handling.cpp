// A pilot's fingers on the map.

#include <random>

#include "foundation/geo/geodesy.h"
#include "foundation/text/strings.h"
#include "map2d/Map2DFactory.h"
#include "map2d/MapProgram.h"
#include "procedures/ProcedureManager.h"
#include "procedures/direct/DirectProcedure.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "support/reading.h"

using namespace irr;
using Touch = engine::Touch;

namespace {

// Plays fingers, time and flight data into a running map and checks what the view, the flight plan
// and the windows make of them. Touches are given in the panel's pixels, and inWindow() converts
// them for press, move and lift. Their effects show after frame(), wait() or settle(), so the
// order of touch, time and check matters in each test. The tests look at the result through
// view(), parts(), findText() and the shared plan. Places on the map are worked out with
// positionAt() before a touch moves it.
class MapHandling : public MapProgram {
protected:
    using MapProgram::MapProgram;

    void addLeg(ChartPosition to) {
        // ASSERT_TRUE leaves only this helper when the edit fails, and the test itself goes on.
        // That is why tests check the number of legs before they use one.
        ASSERT_TRUE(plan.edit([&](FlightPlan& legs) {
            legs.addProcedure(std::make_unique<DirectProcedure>(
                to, plan.findProcedureFactorybyType(IProcedure::TYPE_DIRECT)));
            legs.setCurrentProcedure(0);
        }));
        settle();
    }
    // The index must be below the number of legs, as nothing here stops std::next from running
    // past the end.
    const IProcedure& leg(int index) { return **std::next(plan.getProcedures().begin(), index); }

    void hold(Point point) {
        press(inWindow(point));
        // Long enough for a long tap, after which the window for the selected position opens.
        wait(1.2);
        lift(inWindow(point));
        frame();
    }
    void pinch(Point a, Point b, Point toA, Point toB) {
        finger(0, Touch::Down, a);
        finger(1, Touch::Down, b);
        // The second round repeats the same places, so it brings no further spreading of the
        // fingers.
        for (int i = 0; i < 2; ++i) {
            finger(0, Touch::Move, toA);
            finger(1, Touch::Move, toB);
        }
        finger(1, Touch::Up, toB);
        finger(0, Touch::Up, toA);
        frame();
    }
    bool isNearPoint(ChartPosition position, Point point) {
        // Two pixels are allowed for rounding on the way from pixels to degrees and back.
        return toFloat(pointOf(position)).getDistanceFrom(toFloat(point)) <= 2;
    }
    /// With a frame now and then, unlike behind a dialog.
    void look(double secs) {
        // Waits in steps of half a second, so look(31) makes 62 of them, and a time that is no
        // multiple of 0.5 is rounded up.
        for (double passed = 0; passed < secs; passed += 0.5) wait(0.5);
    }
    void openOptions() {
        // This tap also takes the map out of following, so the aircraft needn't be in the middle
        // afterwards.
        tapMap({200, 200});
        tapText(L"Options");
        frame();
    }

    ProcedureManager& plan = *context.procedureManager;
};

class UprightMap : public MapHandling {
protected:
    UprightMap() : MapHandling({480, 800}) {}
};

}  // namespace

TEST_F(MapHandling, PansGlidesAndComesBack) {
    drag({200, 100}, {300, 150});
    EXPECT_EQ(view().mode, Mode::Free);
    EXPECT_TRUE(isNearPoint(start, middle() + Point(100, 50)));
    EXPECT_TRUE(panels.getInterestingPoint());

    const ChartPosition tapped = positionAt({150, 120});
    tapMap({150, 120});
    wait(0.15);
    frame();
    // A tapped place glides to the middle in about 0.3 seconds, so after 0.15 it is halfway, at
    // the mean of both points.
    EXPECT_TRUE(isNearPoint(tapped, (middle() + Point(150, 120)) / 2));
    wait(0.2);
    EXPECT_TRUE(isNearPoint(tapped, middle()));

    tapText(L"Center");
    wait(0.31);
    EXPECT_TRUE(isNearPoint(start, middle()));

    drag({300, 100}, {100, 100}, 0);  // at 2000 pixels a second, of which 620 count
    // Short frames, 1.2 seconds in all, let the glide run out: 200 pixels from the drag itself and
    // 308 after the finger has left.
    for (int i = 0; i < 30; ++i) wait(0.04);
    EXPECT_NEAR(pointOf(start).X, middle().X - 200 - 308, 4);

    // Together with the 1.2 seconds above this makes 4.9, and the next wait 5.1. The map goes back
    // to following 5 seconds after it was last moved.
    wait(3.7);
    EXPECT_TRUE(findText(L"Center"));
    wait(0.2);
    EXPECT_EQ(view().mode, Mode::NorthUp);
    EXPECT_FALSE(findText(L"Center"));
    EXPECT_FALSE(panels.getInterestingPoint());

    // Without a latitude the event does nothing.
    map().processPanelEvent("gotoPos", {{"longitude", "8.5"}});
    EXPECT_EQ(view().mode, Mode::NorthUp);
    map().processPanelEvent("gotoPos", {{"longitude", "8.5"}, {"latitude", "47"}});
    settle();
    // The aircraft is at longitude 11.2, and 8.5 - 11.2 = -2.7 is kept as 357.3. On the way back
    // it has to count as -2.7 again: halfway between 8.5 and 11.2 is 9.85, while the long way
    // would lead round the earth.
    EXPECT_NEAR(view().settledOffset.X, 357.3, 1e-9);
    EXPECT_TRUE(isNearPoint({8.5, 47}, middle()));
    EXPECT_TRUE(panels.getInterestingPoint());
    tapText(L"Center");
    wait(0.15);
    EXPECT_NEAR(positionAt(middle()).longitude, 9.85, 0.01) << "the short way";

    panels.hideAllPanelGUI();
    EXPECT_FALSE(panels.getInterestingPoint());
    tapMap(compass() - Point(0, 50));
    drag({200, 100}, {300, 150});
    map().processPanelEvent("gotoPos", {{"longitude", "8.5"}, {"latitude", "47"}});
    // Track up, neither the drag nor the event moves the map away from the aircraft, which sits at
    // three quarters of the height.
    EXPECT_EQ(view().mode, Mode::TrackUp);
    EXPECT_TRUE(isNearPoint(start, {middle().X, view().getHeight() * 3 / 4}));
    EXPECT_FALSE(findText(L"Center"));
}

TEST_F(MapHandling, FollowsOnlyWhereTheAircraftIsSeen) {
    IniFile ini(context.getPath("data/config.ini"));
    // Lays a third panel over the upper left part of the map, so that the aircraft can be inside
    // the map's bounds and still be covered.
    ini.setFromString(
        "PanelCount = 3\n[P2]\nFactoryIndex = 6\nFactoryName = OneSegmentPanel\nType = UTC\nPage = 0\n"
        "Portrait = 0\nViewPortSX = 0.05\nViewPortSY = 0.05\nViewPortTX = 0.5\nViewPortTY = 0.2\n");
    panels.reload(ini);
    settle();
    // Leaves the map as a pilot would, with the aircraft at the given place. noteChange() starts
    // the time anew, and 6 seconds are enough for the map to follow again.
    const auto leaveAt = [&](Point place) {
        view().settledOffset = view().toPanOffset(place.X - middle().X, place.Y - middle().Y);
        view().mode = Mode::Free;
        settle();
        parts().controls.motion.noteChange();
        wait(6);
        frame();
        frame();
    };
    const int right = view().getWidth(), bottom = view().getHeight();
    // Outside the map, at its lower and right edges, under the compass and the lock above it, and
    // under the extra panel. In each case the aircraft can't be seen, so the map returns to it,
    // but only after a longer time than the 6 seconds.
    for (const Point& hidden :
         {Point(right * 2, 200), Point(200, -2000), Point(300, bottom - 5), Point(right - 10, 200), compass(),
          compass() - Point(0, 46), Point(200, 40)}) {
        leaveAt(hidden);
        EXPECT_FALSE(isNearPoint(start, middle())) << "he looks at it, at " << hidden.X << " " << hidden.Y;
        look(31);
        EXPECT_TRUE(isNearPoint(start, middle())) << hidden.X << " " << hidden.Y;
    }
    const Point seen(right - 30, 40);  // through the strip that zooms
    leaveAt(seen);
    EXPECT_EQ(view().mode, Mode::NorthUp);
    EXPECT_TRUE(isNearPoint(start, seen)) << "it stays where it was left";

    // The tap on the plus makes the scale 1.5 times as large. At 30 pixels from the edge, the
    // aircraft is then pushed out of any map wider than 180 pixels: (90 - 30) * 1.5 = 90.
    tapMap({right - 20, 10});
    look(31);
    EXPECT_TRUE(isNearPoint(start, middle())) << "the new scale has moved it out";
}

TEST_F(MapHandling, ComesBackToTheAircraftInFlightOnly) {
    const auto comesBack = [&](const std::function<void()>& passTime) {
        // Two drags of 300 pixels take the aircraft out at the top. The offset is dropped at the
        // end so that the next case starts with the aircraft in the middle again.
        drag({300, 400}, {300, 100});
        drag({300, 400}, {300, 100});
        passTime();
        const bool isBack = isNearPoint(start, middle());
        parts().controls.motion.dropOffset();
        return isBack;
    };
    const auto lookOn = [&] { look(40); };
    // This has to come before the first measured speed. An unknown speed counts as flying, while 0
    // and 8 knots count as being on the ground.
    EXPECT_TRUE(comesBack(lookOn)) << "nobody knows his speed";
    for (const double knots : {0, 8, 40}) {
        flight.measure(GroundSpeed_Data(knots, 0));
        EXPECT_EQ(comesBack(lookOn), knots == 40) << knots;
    }

    EXPECT_FALSE(comesBack([&] {
        // A single long gap without frames isn't time spent looking at the map, so it mustn't
        // count towards the return.
        wait(40);
        look(1);
    })) << "a dialog has filled the screen";
    EXPECT_TRUE(comesBack([&] {
        // Here the same gap does bring the map back, at once, because the page was left in
        // between.
        panels.nextPage();
        wait(40);
        panels.previousPage();
        frame();
        frame();
    })) << "he was at another page";
    for (const int left : {0, 500}) {
        // At 0 the window lies over the map, at 500 it leaves the left part free. The local plan
        // hides the flight plan of the same name inside this loop.
        gui::IGUIWindow* const plan = window.gui.addWindow({left, 0, 800, 400});
        EXPECT_EQ(comesBack(lookOn), left == 500) << "behind a window, or beside it";
        plan->remove();
    }

    // Settings from an empty file put the default position sensor in place, whose data the test
    // then writes directly. The cast to a reference throws if that sensor holds another kind of
    // data.
    flight.sensors.loadSensorSettingsFromIni(IniFile());
    auto& planned = dynamic_cast<Position_Data&>(
        *flight.sensors.getDefaultSensor(ISensorData::POSITION)->getData(ISensorData::POSITION));
    std::tie(planned.longitude, planned.latitude) = std::pair(start.longitude, start.latitude);
    EXPECT_FALSE(comesBack(lookOn)) << "he plans a flight";

    drag({300, 400}, {300, 100});
    // A planned position that jumps takes the map along within a second, without the long wait.
    planned.latitude += 0.5;
    look(1);
    EXPECT_TRUE(isNearPoint({planned.longitude, planned.latitude}, middle())) << "from another place";
}

TEST_F(MapHandling, CanBeReadByHandWhenThePositionIsLost) {
    drag({300, 400}, {300, 100});
    drag({300, 400}, {300, 100});
    // Lets the position grow old. The map then stays where the hand has put it, however long that
    // lasts.
    flight.pass(60);
    look(60);
    EXPECT_TRUE(findText(L"Center"));
    EXPECT_LT(pointOf(start).Y, 0);

    // A new fix ends this within a few frames, without another wait.
    flyTo(start);
    frame();
    frame();
    frame();
    EXPECT_FALSE(findText(L"Center"));
    EXPECT_TRUE(isNearPoint(start, middle()));

    flight.pass(60);
    // Only 100 pixels this time, so the last known place stays in view and the usual 5 seconds
    // apply.
    drag({300, 200}, {300, 100});
    wait(6);
    frame();
    EXPECT_FALSE(findText(L"Center")) << "the place where it was lost is seen";
}

TEST_F(MapHandling, StaysAsItWasTurnedWhenThePanelsAreMadeAnew) {
    tapMap(compass());
    parts().controls.zoomIn();
    // Copied before the reload, since the panels are made anew there and the view with them.
    const double zoom = view().zoom;
    panels.reload(IniFile(context.getPath("data/config.ini")));
    settle();
    EXPECT_EQ(view().mode, Mode::TrackUp);
    EXPECT_EQ(view().zoom, zoom);
    EXPECT_TRUE(isNearPoint(start, {middle().X, view().getHeight() * 3 / 4}));
}

TEST_F(MapHandling, KeepsADragThatEndsOverAButton) {
    press(inWindow({200, 100}));
    move(inWindow({300, 150}));
    frame();
    // Asked for after the frame, when the drag has brought up the buttons.
    const Point help = parts().buttons.getPlace(MapButtons::Help).getCenter();
    lift(inWindow(help));
    frame();
    EXPECT_TRUE(findText(L"Help"));
    tapMap({200, 100});  // stops it
    // The aircraft has moved by the whole way of the finger, up to the button. The tap only ended
    // the glide and didn't take the tapped place to the middle, as it does on a map at rest.
    EXPECT_TRUE(isNearPoint(start, middle() + help - Point(200, 100)));

    tapText(L"Center");
    wait(0.1);
    // Interrupts the return after 0.1 of its 0.3 seconds. One frame later the aircraft must be in
    // the middle all the same, not stuck on the way.
    panels.hideAllPanelGUI();
    frame();
    EXPECT_TRUE(isNearPoint(start, middle())) << "also when the map follows again meanwhile";
}

TEST_F(MapHandling, MovesTheMapOnlyWithAFingerThatCameDownOnIt) {
    const Point lock = compass() - Point(0, 46), strip(view().getWidth() - 20, 200);
    // A touch belongs to whatever it came down on. Dragged off the compass, the lock or the zoom
    // strip, it neither pans the map nor sets off what it left.
    for (const Point& from : {compass(), lock, strip}) {
        drag(from, {300, 200});
        EXPECT_EQ(view().mode, Mode::NorthUp) << from.X << " " << from.Y;
        EXPECT_TRUE(isNearPoint(start, middle()));
        EXPECT_FALSE(panels.isAccidentalChangeLocked());
    }

    // Two elements at one place are needed for the Next button to appear.
    installSpots({{"A", start}, {"B", start}});
    const Point next = parts().buttons.getPlace(MapButtons::Next).getCenter();
    press(inWindow(next));
    frame();
    frame();
    EXPECT_TRUE(findText(L"Next")) << "under the finger";
    lift(inWindow(next));
    wait(1.2);
    EXPECT_FALSE(findText(L"Selected Position")) << "it was a short tap";

    press(inWindow({300, 100}));
    move(inWindow({200, 100}));
    // The 5 seconds don't run while a finger rests on the map, and only begin when it is lifted.
    wait(3);
    wait(3);
    EXPECT_TRUE(findText(L"Center"));
    EXPECT_TRUE(isNearPoint(start, middle() - Point(100, 0)));
    lift(inWindow({200, 100}));
    wait(6);
    frame();
    EXPECT_EQ(view().mode, Mode::NorthUp);
    EXPECT_TRUE(isNearPoint(start, middle() - Point(100, 0))) << "it stays where it was left";
}

TEST_F(MapHandling, ZoomsByPinchStripAndButtons) {
    double zoom = view().zoom;
    // Gives the change of scale since the last call and makes the present scale the new base, so
    // each check stands for the one gesture before it. Calling it twice for one gesture would give
    // 1 the second time.
    const auto factor = [&] { return view().zoom / std::exchange(zoom, view().zoom); };
    pinch({200, 200}, {400, 200}, {150, 200}, {450, 200});
    EXPECT_NEAR(factor(), 1.25, 1e-9);
    EXPECT_TRUE(isNearPoint(start, middle()));
    // Both fingers start at one point, so their distance is 0 and gives no ratio. The scale must
    // stay as it is.
    pinch({200, 200}, {200, 200}, {190, 200}, {210, 200});
    EXPECT_EQ(factor(), 1);

    const int strip = view().getWidth() - 20, height = view().getHeight();
    tapMap({strip, 10});
    EXPECT_NEAR(factor(), 1.5, 1e-9);
    tapMap({strip, height - 10});
    EXPECT_NEAR(factor(), 2.0 / 3, 1e-9);
    tapMap({strip, height / 2});
    EXPECT_EQ(factor(), 1);
    // A tap on the strip counts where it ends: 12 pixels aside is still on the plus, 200 pixels
    // aside, two lines below, is not.
    drag({strip, 10}, {strip - 12, 14});
    EXPECT_NEAR(factor(), 1.5, 1e-9) << "it has slipped aside, but still lies on the plus";
    drag({strip, 10}, {strip - 200, 14});
    EXPECT_EQ(factor(), 1);
    drag({strip, 300}, {strip - 100, 100});
    // A stroke over the whole height would change the scale 7.5 times. Upwards enlarges, and the
    // 100 pixels sideways don't matter.
    EXPECT_NEAR(factor(), std::pow(7.5, 200.0 / height), 1e-6);
    EXPECT_EQ(view().mode, Mode::NorthUp);

    tapMap({200, 200});
    tapText(L"-");
    EXPECT_NEAR(factor(), 2.0 / 3, 1e-9);
    pinch({200, 100}, {400, 100}, {200, 260}, {400, 260});
    // The fingers go down by 160 pixels, of which 120 reach the map.
    EXPECT_NEAR(pointOf(start).Y, middle().Y + 120, 2) << "two fingers pan, also right after a button";
    parts().controls.modifyZoom(1, true, false);
    tapText(L"+");
    EXPECT_EQ(view().zoom, 1);
}

TEST_F(MapHandling, ListsWhatIsUnderTheCross) {
    const ChartPosition place{11, 49.5};  // in four leaves
    // The position in this list becomes the element's id. Hidden9 has id 2 and is missing from the
    // list below, which therefore counts three.
    installSpots({{"Low1", place}, {"Top5", place}, {"Hidden9", place}, {"Same1", place}});
    map().processPanelEvent("gotoPos", {{"longitude", "11.001"}, {"latitude", "49.5"}});
    settle();
    keepPicture("free");
    ElementList& list = parts().list;
    EXPECT_EQ(list.getCount(), 3u);
    EXPECT_TRUE(findText(L"Info"));
    EXPECT_TRUE(parts().buttons.offersProcedures());
    EXPECT_TRUE(isNear(colourAt(pointOf(place)), SpotRenderer::orange));
    // Top5 comes first, the two equal ones follow by id, and Next after the last starts again. The
    // fourth tap leaves id 0 selected, which the stroke further down must not change.
    for (const int id : {1, 0, 3, 1}) {
        EXPECT_EQ(list.getSelected(), id);
        tapText(L"Next");
    }
    const core::recti next = parts().buttons.getPlace(MapButtons::Next);
    const Point firstEntry(next.getCenter().X, next.LowerRightCorner.Y + 10);
    // Puts the end of a leg right under the list entry, to show that strokes and taps on the list
    // don't reach the leg behind it.
    addLeg(positionAt(firstEntry));  // which the list covers
    drag(firstEntry, firstEntry + Point(0, 60));
    EXPECT_EQ(list.getSelected(), 0) << "a stroke";
    tapMap(firstEntry);
    EXPECT_EQ(list.getSelected(), 1);
    ASSERT_EQ(plan.getProcedureCount(), 1);
    EXPECT_TRUE(isNearPoint(leg(0).getLocationPosition(), firstEntry));
    plan.edit(&FlightPlan::deleteAllProcedures);

    auto own = std::make_unique<WaypointElement>();
    own->position = positionAt(middle() + Point(100, 0));
    // The user's first element has the id -1, so -1 can't stand for an empty selection. The button
    // Info tells the two apart.
    ASSERT_EQ(context.chart->addCustomChartElement(std::move(own)), -1);
    drag({300, 200}, {200, 200});
    EXPECT_EQ(list.getSelected(), -1) << "the user's first element is one like any other";
    EXPECT_TRUE(findText(L"Info"));
    EXPECT_FALSE(findText(L"Next"));

    drag({300, 200}, {200, 200});
    EXPECT_FALSE(findText(L"Info"));
    const ChartPosition cross = positionAt(middle());
    tapText(L"Create");
    frame();
    keepPicture("create");
    // All drags here went sideways, so the latitude is still the 49.5 of the place chosen first.
    EXPECT_TRUE(findText(L"Position:\n" + convertUtf8ToWString(roundToString(cross.longitude, 4)) +
                         L"° E\n49.5000° N"));
    tapText(L"current aircraft's position");
    frame();
    EXPECT_TRUE(findText(L"Position:\n11.2000° E\n49.3000° N"));
    // The open window has to follow the aircraft, and once the position is gone it shows n/A and
    // blocks Create.
    flyTo({11.25, 49.31});
    frame();
    EXPECT_TRUE(findText(L"Position:\n11.2500° E\n49.3100° N"));
    flight.load();
    frame();
    EXPECT_TRUE(findText(L"Position:\nn/A\nn/A"));
    EXPECT_FALSE(findText(L"Create")->isEnabled());
    tapText(L"Close");
    EXPECT_FALSE(findText(L"Create at:"));
}

TEST_F(MapHandling, OffersWhatIsUnderAFingerThatStays) {
    const Point point(200, 120);
    const ChartPosition place = positionAt(point);
    press(inWindow(point));
    wait(0.5);
    // A second finger before the long tap is due calls it off, although the first one stays down
    // for 1.5 seconds in all.
    finger(0, Touch::Down, point);
    finger(1, Touch::Down, {400, 200});
    wait(1);
    EXPECT_FALSE(findText(L"Selected Position"));
    for (const int number : {0, 1}) finger(number, Touch::Up, point);
    lift(inWindow(point));

    hold(point);
    ASSERT_TRUE(findText(L"Selected Position"));
    EXPECT_FALSE(findText(L"Info"));
    tapText(L"Insert\nFix");
    ASSERT_EQ(plan.getProcedureCount(), 1);
    EXPECT_LT(calcDistance2(leg(0).getLocationPosition(), place), 1);
    wait(2);
    EXPECT_FALSE(findText(L"Selected Position"));
    plan.edit(&FlightPlan::deleteAllProcedures);

    tapMap(compass());
    // With a track of 10 degrees on a map that lies track up, the pixel must be turned back before
    // an element is sought there.
    flyTo(start, 10);
    settle();
    const Point ahead(300, 20);  // outside the panel as it lies north up
    std::vector<std::pair<std::string, ChartPosition>> many;
    for (int i = 0; i < 7; ++i) many.emplace_back("SPOT" + std::to_string(i), positionAt(ahead));
    installSpots(many);
    hold(ahead);
    keepPicture("longTap");
    ASSERT_TRUE(findText(L"SPOT6") && findText(L"SPOT5"));
    // Of elements at the same place the later one is listed higher.
    EXPECT_LT(findText(L"SPOT6")->getAbsolutePosition().UpperLeftCorner.Y,
              findText(L"SPOT5")->getAbsolutePosition().UpperLeftCorner.Y);
    // Each entry has its own Insert button, so the search is limited to the box that holds SPOT5.
    tap(::findText(findText(L"SPOT5")->getParent()->getParent(), L"Insert\nFix"));
    ASSERT_EQ(plan.getProcedureCount(), 1);
    EXPECT_EQ(leg(0).getLocationChartIndex(), 5);

    hold(ahead);
    tapText(L"Close");
    EXPECT_FALSE(findText(L"Selected Position"));
}

TEST_F(MapHandling, TakesItsWindowsAwayWhenTheyAreInTheWay) {
    installSpots({{"A", start}});
    using Event = void (IPanel::*)();
    // Both events must close both windows, so each is sent once with either open.
    for (const Event event : {&IPanel::OnPageChange, &IPanel::OnHideGUI}) {
        tapMap({200, 200});
        tapText(L"Create");
        ASSERT_TRUE(findText(L"Create at:"));
        (map().*event)();
        EXPECT_FALSE(findText(L"Create at:"));

        hold(middle());
        // Sets up the tap before the details are opened, because the dialog keeps control until
        // someone answers it.
        tapInDialog({L"Ok"});
        tapText(L"Info");
        frame();
        ASSERT_TRUE(findText(L"Selected Position")) << "again, after the details";
        (map().*event)();
        EXPECT_FALSE(findText(L"Selected Position"));
    }

    hold(middle());
    // Changes to the route or to the FIS data leave the ids alone, so the window may stay.
    panels.OnProcedureChanged();
    panels.OnFISDataChanged(true);
    EXPECT_TRUE(findText(L"Selected Position"));
    panels.OnChartChanged();
    EXPECT_FALSE(findText(L"Selected Position")) << "another element may have the id now";
}

TEST_F(MapHandling, GoesToTheAircraftWithTheFirstFix) {
    flight.load();
    loadMaps();
    drag({200, 100}, {300, 150});
    flyTo(start);
    frame();
    // Without a position there was nothing to pan away from, so the first fix takes the map to the
    // aircraft in spite of the drag. Later fixes keep the offset, and the map moves along with the
    // aircraft.
    EXPECT_TRUE(isNearPoint(start, middle()));
    drag({200, 100}, {300, 150});
    flyTo({11.25, 49.3});
    frame();
    EXPECT_TRUE(isNearPoint({11.25, 49.3}, middle() + Point(100, 50)));
}

TEST_F(MapHandling, DragsLegsToPlacesElementsAndTheTrash) {
    const Point first = middle() - Point(0, 150), second = first + Point(200, 0), heliport(150, 150);
    const Point trash(view().getWidth() - 10, view().getHeight() - 10);
    installSpots({{"Heli", positionAt(heliport)}});
    addLeg(positionAt(first));
    addLeg(positionAt(second));
    // On the line from the aircraft to the first place, clear of its end. The current leg is
    // magenta and the next one white.
    const Point onFirstLeg = first + Point(0, 30);
    const video::SColor magenta = colourAt(onFirstLeg), white = colourAt(second - Point(15, 0));
    EXPECT_GT(std::min(magenta.getRed(), magenta.getBlue()), 2 * magenta.getGreen());
    EXPECT_GT(std::min({white.getRed(), white.getGreen(), white.getBlue()}), 200u);

    // None of these three drops changes the route: a line has no leg to throw away, and the other
    // two end outside the map.
    drag(onFirstLeg, trash);
    drag(second, {-20, 100});
    drag(second, {200, view().getHeight() + 10});  // the menu
    EXPECT_FALSE(parts().legDrag.getProcedure());
    ASSERT_EQ(plan.getProcedureCount(), 2);
    EXPECT_TRUE(isNearPoint(leg(1).getLocationPosition(), second));

    // Dragging a line puts in a new leg, so there are three. The spot 8 pixels away becomes its
    // target only when heliports are switched on.
    drag(onFirstLeg, heliport + Point(8, 0));
    ASSERT_EQ(plan.getProcedureCount(), 3);
    EXPECT_EQ(leg(0).getLocationType(), IProcedure::LOCATION_POSITION) << "what isn't shown attracts nothing";
    EXPECT_EQ(view().mode, Mode::NorthUp);

    parts().scene.options.heliports = true;
    settle();
    press(inWindow(heliport + Point(8, 0)));
    move(inWindow(heliport + Point(0, 8)));
    frame();
    keepPicture("legDrag");
    EXPECT_EQ(parts().legDrag.getSnapElement(), 0);
    lift(inWindow(heliport + Point(0, 8)));
    EXPECT_EQ(leg(0).getLocationType(), IProcedure::LOCATION_CHART_ELEMENT);
    EXPECT_TRUE(isNearPoint(leg(0).getLocationPosition(), heliport));

    // Taken by its end, a leg can be thrown away.
    drag(second, trash);
    EXPECT_EQ(plan.getProcedureCount(), 2);

    const Point lock = compass() - Point(0, 46);
    tapMap(lock);
    ASSERT_TRUE(panels.isAccidentalChangeLocked());
    drag(first, first + Point(0, 50));
    EXPECT_TRUE(isNearPoint(start, middle() + Point(0, 50))) << "the map has moved instead";
    panels.setAccidentalChangeLock(false);

    // The map was moved 50 pixels down just before, so the end of the leg is sought there.
    press(inWindow(first + Point(0, 50)));
    ASSERT_TRUE(parts().legDrag.getProcedure());
    // The route is emptied while the finger still holds a leg. Lifting it must not bring the leg
    // back.
    plan.edit(&FlightPlan::deleteAllProcedures);
    frame();
    lift(inWindow(heliport));
    EXPECT_EQ(plan.getProcedureCount(), 0);
}

TEST_F(MapHandling, DragsNothingOutOfTheWayThatHasBeenFlown) {
    addLeg(positionAt(middle() - Point(0, 180)));
    // The aircraft is now in the middle, with 90 pixels of the leg flown behind it and 90 still
    // ahead. Both points lie on the leg, but only the one ahead can be pulled into a new one.
    flyTo(positionAt(middle() - Point(0, 90)));
    settle();
    plan.Update(false);
    const Point behind = middle() + Point(0, 60), ahead = middle() - Point(0, 60);
    drag(behind, behind + Point(12, 12));
    EXPECT_EQ(plan.getProcedureCount(), 1);
    drag(ahead, ahead + Point(50, 0));
    EXPECT_EQ(plan.getProcedureCount(), 2);
}

TEST_F(MapHandling, LeavesTheRouteAsItIsWhenTapped) {
    const Point knob = middle() - Point(0, 150);
    const ChartPosition end = positionAt(knob);
    addLeg(end);
    tapMap(knob + Point(0, 70));
    EXPECT_TRUE(findText(L"Center")) << "the map was tapped";
    tapMap(knob + Point(5, 5));
    wait(0.31);
    frame();
    // The place under the finger goes to the middle, 5 pixels right of and below the end of the
    // leg. The leg must not take over those 5 pixels as if it had been dragged.
    EXPECT_TRUE(isNearPoint(end, middle() - Point(5, 5)));
    ASSERT_EQ(plan.getProcedureCount(), 1);
    EXPECT_LT(calcDistance2(leg(0).getLocationPosition(), end), 1);
}

TEST_F(MapHandling, StoresItsOptionsForItselfOrForAll) {
    const auto stored = [&](const char* section, const char* key) {
        // Opens the file anew each time, so only what was really stored is seen.
        return IniFile(context.getPath("data/config.ini")).get(section, key);
    };
    map().applyOptimizedSettings(IPanel::LowIFR);
    EXPECT_FALSE(map().getOptions().airspaces);
    map().applyOptimizedSettings(IPanel::Default);
    EXPECT_EQ(map().getOptions(), setup.options);

    openOptions();
    keepPicture("options");
    tapText(L"Chart elements");
    // Switching off the chart elements hides the choices that depend on them, while peaks stay.
    EXPECT_FALSE(findText(L"Heliports"));
    EXPECT_TRUE(findText(L"Peaks"));
    tapText(L"Cancel");
    EXPECT_EQ(map().getOptions(), setup.options);

    writeBytes(context.getPath("data/preferences.ini"), "settings = 2\nstyle = 0\n");
    openOptions();
    tapText(L"Heliports");
    // Ten taps are more than needed, as the size stops at 10 per cent. One tap on plus then gives
    // 20, stored as 0.2.
    for (int i = 0; i < 10; ++i) tapText(L"-");
    EXPECT_TRUE(findText(L"10%"));
    tapText(L"+");
    tapText(L"OK");
    // The three values in a row: "1" for this map, "0" for the other, which plain OK leaves alone,
    // and "0.2".
    EXPECT_EQ(stored("P0", "heliports") + stored("P1", "heliports") + stored("P0", "textSize"), "100.2");
    EXPECT_EQ(IniFile(context.getPath("data/preferences.ini")).get("", "settings"), "0");

    openOptions();
    tapText(L"Marks");
    tapText(L"OK for all maps");
    frame();
    // The other map gets heliports too, so the whole set is handed over and not only what was
    // changed last.
    EXPECT_TRUE(map().getOptions().marks && otherMap().getOptions().marks &&
                otherMap().getOptions().heliports);

    Map2DFactory factory(context);
    IniFile ini;
    for (const auto preset : {IPanel::VFR, IPanel::LowIFR}) {
        for (const auto& [key, value] : factory.getPreset(preset)) ini.set("given", key, value);
        MapOptions given = map().getOptions();
        map().applyOptimizedSettings(preset);
        // Assigns only the switches, the base part of the options. A preset must leave the rest,
        // such as the text size, as it was.
        static_cast<MapSwitches&>(given) = MapOptions::read(ini, "given");
        EXPECT_EQ(map().getOptions(), given);
    }
    // The tap must be arranged first, since setup() returns only when its dialog is closed.
    tapInDialog({L"Ok"});
    ASSERT_TRUE(factory.setup(ini, "P0"));
    EXPECT_EQ(ini.getSection("P0").size(), 33u);
    factory.loadSetupFromIni(ini, "P0");
    // The factory starts with 9999 here, while options read from an empty section have 0.
    EXPECT_EQ(dynamic_cast<Map2D&>(*factory.Create()).getOptions().airspacesBelow, 9999);

    const auto typeTextSize = [this] {
        // The last visible edit box is the one for the text size. The OK button is looked up only
        // after the text has been entered.
        findVisible<gui::IGUIEditBox>(*window.gui.getRootGUIElement()).back()->setText(L"100");
    };
    tapPlacesInDialog(window, {after(typeTextSize, placeOf(window, L"Ok"))});
    ASSERT_TRUE(factory.setup(ini, "P0"));
    EXPECT_EQ(ini.get("P0", "textSize"), "1") << "per cent were meant";
}

TEST_F(UprightMap, SurvivesRandomFingers) {
    spots.withLabels = true;
    // The seed is fixed, so a failure can be repeated with the same build.
    std::mt19937 random(14);
    const auto below = [&](int limit) { return int(random() % limit); };
    const auto anywhere = [&] { return Point(below(view().getWidth()), below(view().getHeight())); };
    std::vector<std::pair<std::string, ChartPosition>> many;
    for (int i = 0; i < 40; ++i) many.emplace_back("SPOT" + std::to_string(i), positionAt(anywhere()));
    installSpots(many);
    for (int i = 0; i < 3; ++i) addLeg(positionAt(anywhere()));
    openOptions();
    keepPicture("optionsUpright");
    tapText(L"Cancel");
    hold(pointOf(many[0].second));
    keepPicture("longTapUpright");

    // Straight to the map: a tap on a button would open dialogs that wait.
    const char* const rounds = std::getenv("AURILON_ROUNDS");
    Point point = middle();
    // The variable asks for longer runs. Text that is no number gives 0 and so no round at all.
    for (int i = rounds ? std::atoi(rounds) : 1500; i > 0; --i) {
        window.gui.setFocus(nullptr);
        const int choice = below(20);
        // Seven of the twenty choices jump anywhere, the others move on by at most 10 pixels each
        // way, so that strokes hang together. Choice 1 presses on the end of the first leg, which
        // chance would rarely hit.
        point = choice % 3 == 0 ? anywhere() : point + Point(below(21) - 10, below(21) - 10);
        if (choice == 1 && plan.getProcedureCount() > 0) point = pointOf(leg(0).getLocationPosition());
        if (choice < 11) {
            SEvent event = engine::zeroEvent(EET_MOUSE_INPUT_EVENT);
            event.MouseInput.Event = choice < 3   ? EMIE_LMOUSE_PRESSED_DOWN
                                     : choice < 6 ? EMIE_LMOUSE_LEFT_UP
                                                  : EMIE_MOUSE_MOVED;
            event.MouseInput.X = inWindow(point).X;
            event.MouseInput.Y = inWindow(point).Y;
            // Presses and most moves hold the left button. Choice 6 is a move without it.
            event.MouseInput.ButtonStates = choice < 3 || choice > 6 ? EMBSM_LEFT : 0;
            map().processEvent(event);
        } else if (choice < 17) {
            // Fingers go up or move without having come down, and lifting is three times as likely
            // as touching. The map must bear events that don't match.
            finger(below(3), choice == 11 ? Touch::Down : choice < 15 ? Touch::Up : Touch::Move, point);
        } else if (choice == 17) {
            flyTo(positionAt(anywhere()), below(360));
        } else {
            // One wait in eight is long enough for a long tap, the rest are single frames.
            wait(below(8) == 0 ? 1.5 : 0.04);
        }
        // Comparisons with a NaN are false, so a scale that is no number fails here too.
        ASSERT_TRUE(view().zoom >= MapControls::leastZoom && view().zoom <= MapControls::mostZoom);
        ASSERT_TRUE(std::isfinite(view().settledOffset.getLength()));
    }
}
