/*
 * Drives the side view as a pilot would, with fingers and buttons, and reads the outcome from the
 * plan, the panel's frame and the pixels. A flight is planned, waitForProfile() updates the
 * terrain and draws until the profile is complete, and then events are sent to places in the
 * panel. A changed altitude discards the profile, so tests wait again before they look at markers
 * or handles. The scale and the places of labels are tested by themselves, without a window.
 */
#include "sideview/SideViewPanel.h"

#include "charts/elements/AirspaceElement.h"
#include "foundation/geo/units.h"
#include "gui/SteadyFinger.h"
#include "procedures/RouteProgram.h"
#include "procedures/TestPlan.h"
#include "support/mouseEvent.h"
#include "support/terrain.h"
#include "terrain/PointCall.h"

using namespace irr;

class SideView : public RouteProgram {
protected:
    // The airport lies 20 km north of the origin and the airspace is a square around the point
    // halfway. A direct leg therefore crosses it once, from about 7.9 to 12.1 km.
    SideView() {
        AirspaceElement airspace;
        airspace.airspaceClass = "D";
        airspace.topFt = 4000;
        for (const int bearing : {45, 135, 225, 315})
            airspace.vertices.push_back(moveAlong(moveAlong(origin, 0, 10000), bearing, 3000));
        airspace.recalculateBoundingBox();
        install(makeAirport("EDXY", moveAlong(origin, 0, 20000)), airspace);
    }

    void draw() { panel.render({100, 100, 700, 400}); }

    /// Until the terrain has answered and the airspaces are found.
    PointCall& waitForProfile() {
        EXPECT_TRUE(updateTerrainUntil(*context.terrainManager, [this] {
            draw();
            return plan.getLastPointCall() && plan.getLastPointCall()->isFillingFinished();
        }));
        // Draws once more, so that the frame belongs to the finished profile. The returned
        // reference is good until the plan discards that profile.
        draw();
        return *plan.getLastPointCall();
    }

    // The event passes through SteadyFinger first, which may change it or hold it back. This is
    // how a press that slips by 5 pixels can still be a tap.
    void send(EMOUSE_INPUT_EVENT kind, core::position2di place) {
        SEvent event = fingerEvent(kind, place);
        if (steadyFinger.steady(event.MouseInput)) panel.processEvent(event);
    }

    // Hands the panel the event of a button that is shown now. The buttons come with a tap, so a
    // test has to tap before its first click.
    void click(const wchar_t* caption) {
        SEvent event = engine::zeroEvent(EET_GUI_EVENT);
        event.GUIEvent.EventType = gui::EGET_BUTTON_CLICKED;
        event.GUIEvent.Caller = findText(caption);
        ASSERT_TRUE(event.GUIEvent.Caller);
        EXPECT_FALSE(panel.processEvent(event));
    }

    // Adds the panel's corner, (100, 100), to get a place in the window. The leg may end at the
    // right edge, so X is capped: 600 becomes 695, which is still inside the panel, whose edge is
    // at 700.
    core::position2di findHandle() {
        const PointCall& call = waitForProfile();
        const auto handle = panel.getFrame().getHandle(call, call.altitudeMarkers.at(0));
        return {100 + std::min(static_cast<s32>(handle.X), 595), 100 + static_cast<s32>(handle.Y)};
    }

    SteadyFinger steadyFinger{window.driver};
    SideViewPanel panel{context};
};

TEST_F(SideView, SetsTheAltitudeOfALegByItsHandle) {
    draw();  // without a plan
    planFlight(directTo(0));
    EXPECT_EQ(waitForProfile().crossedAirspaces.size(), 1u);

    core::position2di handle = findHandle();
    const core::position2di higher(handle.X, 130);
    const double before = plan.getLastPointCall()->altitudeMarkers.at(0).altitude;
    send(EMIE_LMOUSE_PRESSED_DOWN, handle);
    // Too short a way for a drag: the altitude must stay exactly as it was.
    send(EMIE_MOUSE_MOVED, handle - core::position2di(0, 5));
    send(EMIE_LMOUSE_LEFT_UP, handle - core::position2di(0, 5));
    EXPECT_TRUE(findText(L"Center")) << "it was a tap";
    EXPECT_EQ(plan.getLastPointCall()->altitudeMarkers.at(0).altitude, before);

    send(EMIE_LMOUSE_PRESSED_DOWN, handle);
    send(EMIE_MOUSE_MOVED, handle + core::position2di(0, 25));
    send(EMIE_LMOUSE_LEFT_UP, handle + core::position2di(0, 25));
    // The altitude snaps to steps and the scale may change with it, so the handle ends near the
    // finger and not exactly under it. It is looked up again for the next drag.
    EXPECT_NEAR(findHandle().Y, handle.Y + 25, 12);
    handle = findHandle();

    send(EMIE_LMOUSE_PRESSED_DOWN, handle);
    send(EMIE_MOUSE_MOVED, higher);
    send(EMIE_LMOUSE_LEFT_UP, higher);
    EXPECT_FALSE(plan.getLastPointCall()) << "until the new profile comes";
    const double feet = waitForProfile().altitudeMarkers.at(0).altitude / metresPerFoot;
    // The altitude is a multiple of 250 feet. remainder() goes to the nearest multiple, so
    // 2999.995 gives -0.005, where fmod() would give 249.995.
    EXPECT_NEAR(std::remainder(feet, 250), 0, 0.01);
    EXPECT_NEAR(findHandle().Y, higher.Y, 12);
    EXPECT_EQ(waitForProfile().crossedAirspaces.size(), 1u);

    handle = findHandle();
    send(EMIE_LMOUSE_PRESSED_DOWN, handle);
    // Pulling the handle far aside makes the altitude automatic again. Lifting the finger back at
    // the handle must not undo that.
    send(EMIE_MOUSE_MOVED, handle - core::position2di(200, 0));
    send(EMIE_LMOUSE_LEFT_UP, handle);
    EXPECT_EQ(waitForProfile().altitudeMarkers.at(0).altitude, PointCall::AltitudeMarker::automatic);

    handle = findHandle();
    send(EMIE_LMOUSE_PRESSED_DOWN, handle);
    // The leg goes while its handle is held. The rest of the drag must neither reach for it nor
    // bring it back.
    plan.edit(&FlightPlan::deleteAllProcedures);  // under the finger
    send(EMIE_MOUSE_MOVED, higher);
    send(EMIE_LMOUSE_LEFT_UP, higher);
    draw();
    EXPECT_EQ(plan.getProcedureCount(), 0);
}

TEST_F(SideView, KnowsWhichAltitudeWasSetLast) {
    planFlight(directTo(0));
    const core::position2di handle = findHandle();
    HandleDrag drag(context, 40);
    EXPECT_FALSE(drag.getLastMarker());
    drag.begin(panel.getFrame(), handle);
    drag.moveTo(panel.getFrame(), handle - core::position2di(0, 50));
    EXPECT_TRUE(drag.drop());
    // The drop changed the plan, so this is a new profile with markers of its own.
    const PointCall& changedProfile = waitForProfile();
    EXPECT_FALSE(drag.isActive());
    drag.OnProcedureChanged();
    // Compares addresses: the marker must be the one in the new profile, not that in which the
    // drag began.
    EXPECT_EQ(drag.getLastMarker(), &changedProfile.altitudeMarkers.at(0));
}

namespace {

/// Each lies where the one before it was.
struct LegInOnePlace : DrawnProcedure {
    LegInOnePlace() : DrawnProcedure({{origin, 1000}, {moveAlong(origin, 0, 20000), 1000}}) {}
    bool isLocationAltitudeMutable() const override { return true; }

    // Hands out the same storage each time, so that a new leg has the address of the deleted one
    // and a comparison of pointers can't tell them apart. No two such legs may exist at once.
    static void* operator new(std::size_t) {
        alignas(std::max_align_t) static std::byte place[1024];
        static_assert(sizeof(place) >= sizeof(LegInOnePlace));
        return place;
    }
    // The storage is static, so there is nothing to free.
    static void operator delete(void*) {}
};

}  // namespace

TEST_F(SideView, ForgetsWhichAltitudeWasSetLastWithItsLeg) {
    const auto planLeg = [this] {
        planFlight(std::make_unique<LegInOnePlace>());
        return findHandle();
    };
    const core::position2di handle = planLeg();
    HandleDrag drag(context, 40);
    drag.begin(panel.getFrame(), handle);
    EXPECT_TRUE(drag.getLastMarker());
    plan.edit(&FlightPlan::deleteAllProcedures);
    // The drag hears of the change while there is no leg. It has to forget the address now, since
    // the next leg will have it again.
    drag.OnProcedureChanged();
    planLeg();
    EXPECT_FALSE(drag.getLastMarker());
}

TEST_F(SideView, ShowsItsButtonsAfterATap) {
    planFlight(directTo(0));
    waitForProfile();
    EXPECT_FALSE(findText(L"Center"));
    send(EMIE_LMOUSE_PRESSED_DOWN, {300, 380});
    // A slip of 5 pixels still makes a tap.
    send(EMIE_LMOUSE_LEFT_UP, {305, 380});
    EXPECT_TRUE(findText(L"Center"));
    panel.OnPageChange();
    EXPECT_FALSE(findText(L"Center"));
}

TEST_F(SideView, ZoomsByButtonsAndFingersButKeepsTheAircraftInView) {
    planFlight(directTo(0));
    waitForProfile();
    // Draws first, because the frame takes up a new zoom when the panel is rendered.
    const auto getTop = [this] {
        draw();
        return panel.getFrame().bottomAltitude + panel.getFrame().altitudeRange;
    };
    const auto finger = [this](u8 id, engine::Touch::Kind kind, int x) {
        panel.processEvent(engine::touchEvent({id, kind, {x, 300}}));
    };
    const double least = getTop();

    finger(0, engine::Touch::Down, 200);
    finger(0, engine::Touch::Move, 600);
    EXPECT_EQ(getTop(), least) << "one finger";
    finger(0, engine::Touch::Up, 600);
    finger(0, engine::Touch::Down, 200);
    finger(1, engine::Touch::Down, 600);
    // The fingers start 400 pixels apart, at 200 and 600. At 300 they are 100 apart, which gives
    // 400 / 100 = 4. At 200 they meet, and the factor stays 4 instead of growing without bound. At
    // 690 it would be 400 / 490, but the view doesn't shrink below its least height.
    for (const auto& [x, factor] : {std::pair(300, 4), {200, 4}, {400, 2}, {690, 1}}) {
        finger(1, engine::Touch::Move, x);
        EXPECT_NEAR(getTop(), factor * least, 0.01) << x;
    }
    for (const u8 id : {0, 1}) finger(id, engine::Touch::Up, 200);

    // Brings up the buttons that the clicks need.
    send(EMIE_LMOUSE_PRESSED_DOWN, {300, 380});
    send(EMIE_LMOUSE_LEFT_UP, {300, 380});
    click(L"-");
    EXPECT_NEAR(getTop(), 1.5 * least, 0.01);
    // Each click multiplies by 1.5, which would lead far beyond the limit of 121920 m, or 400000
    // feet. One step back from there is 121920 / 1.5 = 81280.
    for (int i = 0; i < 30; ++i) click(L"-");
    EXPECT_NEAR(getTop(), 121920, 0.01);
    click(L"+");
    EXPECT_NEAR(getTop(), 81280, 0.01);
    click(L"Center");
    EXPECT_EQ(getTop(), least);

    // Now the view spans x from 0 to 800 instead of 100 to 700. In the lower rectangle, 150 pixels
    // high, it grows to 296 and begins at the top.
    click(L"->");
    draw();
    EXPECT_EQ(panel.getFrame().area, core::recti(0, 100, 800, 400));
    panel.render({0, 50, 800, 200});
    EXPECT_EQ(panel.getFrame().area, core::recti(0, 0, 800, 296));
}

TEST_F(SideView, SendsTheMapToThePlaceUnderTheFinger) {
    // Distance from the origin to the place the map was sent to, or -1 while there is none.
    const auto getMetresFlown = [this] {
        return panels.getInterestingPoint() ? calcDistance2(origin, *panels.getInterestingPoint()) : -1;
    };
    frame();
    draw();
    send(EMIE_LMOUSE_LEFT_UP, {250, 380});
    EXPECT_EQ(getMetresFlown(), -1) << "without a plan";

    planFlight(directTo(0));
    waitForProfile();
    send(EMIE_LMOUSE_PRESSED_DOWN, {250, 380});
    EXPECT_EQ(getMetresFlown(), -1);
    // The panel's 600 pixels show 20 km, so x = 400 is 300 / 600 of the way, 10 km, and x = 550 is
    // 15 km. The tolerance of 200 m equals 6 pixels.
    send(EMIE_MOUSE_MOVED, {400, 380});
    EXPECT_NEAR(getMetresFlown(), 10000, 200);
    // 700 is the first pixel beyond the panel, so the place stays that of the last move.
    send(EMIE_MOUSE_MOVED, {700, 380});
    EXPECT_NEAR(getMetresFlown(), 10000, 200) << "outside";
    send(EMIE_LMOUSE_LEFT_UP, {550, 380});
    EXPECT_NEAR(getMetresFlown(), 15000, 200);
    EXPECT_FALSE(findText(L"Center")) << "a drag is no tap";
}

TEST_F(SideView, StaysInItsAreaWithAPlanAboveTheScale) {
    auto leg = directTo(0);
    leg->setLocationAltitude(9000);
    planFlight(std::move(leg));
    waitForProfile();
    // Down to an area without any pixels, where a scale or a division by the size could go wrong.
    for (const core::dimension2di size : {core::dimension2di(300, 100), {30, 12}, {1, 1}, {0, 0}}) {
        constexpr u32 untouched = 0xFF123456;
        const core::recti area({200, 200}, size);
        // Fills the window with a known colour. Any pixel around the area that differs from it
        // afterwards has been drawn by the panel.
        engine::beginFrame(window.driver, untouched);
        panel.render(area);
        int strays = 0;
        for (const int margin : {3, 10}) {  // beyond the separator
            for (int x = 200 - margin; x <= area.LowerRightCorner.X + margin; ++x)
                for (const int y : {200 - margin, area.LowerRightCorner.Y + margin})
                    strays += !isNear(window.pixel(x, y), untouched);
            for (int y = 200 - margin; y <= area.LowerRightCorner.Y + margin; ++y)
                for (const int x : {200 - margin, area.LowerRightCorner.X + margin})
                    strays += !isNear(window.pixel(x, y), untouched);
        }
        window.driver.endScene();
        EXPECT_EQ(strays, 0) << size.Width;
    }
}

// The expected tops fit a margin of 300 over aircraft and plan: 500 gives 800, 2900 gives 3200,
// 2000 gives 2300. Ground alone gives 600, since (466.6667 - 200) × 1.5 = 400 above the lowest
// ground. Unknown, infinite and absurdly high altitudes in the plan must not count.
TEST(VerticalScale, ShowsGroundAircraftAndPlan) {
    constexpr float unknown = std::numeric_limits<float>::quiet_NaN();
    const struct {
        std::optional<double> aircraft;
        std::vector<float> planned;
        double top;
    } cases[] = {{{}, {0, 0, 0}, 600},
                 {500, {0, 0, 0}, 800},
                 {200, {200, 2900, 200}, 3200},
                 {200, {200, unknown, 1e9f}, 600},
                 {2000, {200, 1900, std::numeric_limits<float>::infinity()}, 2300}};
    for (const auto& each : cases) {
        PointCall call(nullptr, 3, 1, 1000);
        call.altitudes = each.planned;
        call.minHeight = 200;
        call.maxHeight = 466.6667f;
        // fit() returns the height of the range, which starts at the lowest ground, 200; hence the
        // subtraction.
        EXPECT_NEAR(VerticalScale().fit(call, each.aircraft), each.top - 200, 0.1) << each.top;
    }
}

TEST(LabelPlaces, LetLinesButNotLettersOverlap) {
    LabelPlaces places;
    EXPECT_TRUE(places.take({0, 0, 40, 18}));
    // Shares 8 rows with the first place and is refused; the next shares 6 and is accepted. That
    // one also lies across the refused place, so a refusal must leave nothing behind.
    EXPECT_FALSE(places.take({30, 10, 70, 28}));
    EXPECT_TRUE(places.take({30, 12, 70, 30}));
    EXPECT_TRUE(places.take({40, 0, 80, 18}));
    places.clear();
    EXPECT_TRUE(places.take({0, 0, 40, 18}));
}
