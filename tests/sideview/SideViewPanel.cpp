#include "sideview/SideViewPanel.h"

#include "charts/elements/AirspaceElement.h"
#include "foundation/geo/aviation.h"
#include "procedures/RouteProgram.h"
#include "support/terrain.h"
#include "terrain/PointCall.h"

using namespace irr;

class SideView : public RouteProgram {
protected:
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
        draw();
        return *plan.getLastPointCall();
    }

    void send(EMOUSE_INPUT_EVENT kind, core::position2di place) {
        SEvent event = engine::zeroEvent(EET_MOUSE_INPUT_EVENT);
        event.MouseInput.Event = kind;
        event.MouseInput.X = place.X;
        event.MouseInput.Y = place.Y;
        event.MouseInput.ButtonStates = kind == EMIE_LMOUSE_LEFT_UP ? 0 : EMBSM_LEFT;
        panel.processEvent(event);
    }

    core::position2di findHandle() {
        const PointCall& call = waitForProfile();
        const auto handle = panel.getFrame().getHandle(call, call.altitudeMarkers.at(0));
        return {100 + std::min(static_cast<s32>(handle.X), 595), 100 + static_cast<s32>(handle.Y)};
    }

    SideViewPanel panel{context};
};

TEST_F(SideView, SetsTheAltitudeOfALegByItsHandle) {
    draw();  // without a plan
    plan.addProcedure(directTo(0));
    plan.calculateCourseList(true, false);
    EXPECT_EQ(waitForProfile().crossedAirspaces.size(), 1u);

    core::position2di handle = findHandle();
    const core::position2di higher(handle.X, 130);
    send(EMIE_LMOUSE_PRESSED_DOWN, handle);
    send(EMIE_MOUSE_MOVED, higher);
    send(EMIE_LMOUSE_LEFT_UP, higher);
    EXPECT_FALSE(plan.getLastPointCall()) << "until the new profile comes";
    const double feet = waitForProfile().altitudeMarkers.at(0).altitude / metresPerFoot;
    EXPECT_NEAR(std::remainder(feet, 250), 0, 0.01);
    EXPECT_NEAR(findHandle().Y, higher.Y, 12);
    EXPECT_EQ(waitForProfile().crossedAirspaces.size(), 1u);

    handle = findHandle();
    send(EMIE_LMOUSE_PRESSED_DOWN, handle);
    send(EMIE_MOUSE_MOVED, handle - core::position2di(200, 0));
    send(EMIE_LMOUSE_LEFT_UP, handle);
    EXPECT_EQ(waitForProfile().altitudeMarkers.at(0).altitude, PointCall::AltitudeMarker::automatic);

    handle = findHandle();
    send(EMIE_LMOUSE_PRESSED_DOWN, handle);
    plan.deleteAllProcedures();  // under the finger
    plan.calculateCourseList(true, false);
    send(EMIE_MOUSE_MOVED, higher);
    send(EMIE_LMOUSE_LEFT_UP, higher);
    draw();
    EXPECT_EQ(plan.getProcedureCount(), 0);
}

TEST_F(SideView, ShowsItsButtonsAfterATap) {
    plan.addProcedure(directTo(0));
    plan.calculateCourseList(true, false);
    waitForProfile();
    EXPECT_FALSE(findText(L"Center"));
    send(EMIE_LMOUSE_PRESSED_DOWN, {300, 380});
    send(EMIE_LMOUSE_LEFT_UP, {305, 380});
    EXPECT_TRUE(findText(L"Center"));
    panel.OnPageChange();
    EXPECT_FALSE(findText(L"Center"));
}
