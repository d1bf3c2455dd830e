/*
 * Lets a test fly an aircraft and look at the pixels of the 3D view. Readings go through the
 * program's sensor manager, draw() renders the view into a fixed part of the window, and the
 * colours are read back from there in panel coordinates. The view's clock is replaced by a
 * variable, so time passes just when a test says so.
 */
#pragma once

#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"
#include "map2d/mapSecs.h"
#include "panels/instruments/Flight.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "support/RunningProgram.h"
#include "support/terrain.h"
#include "terrain/TerrainManager.h"
#include "view3d/Map3D.h"
#include "view3d/ViewParts.h"

/// The program, and besides its panels a 3D view of 600 x 400 pixels that the test draws and tells of news.
/// Its focal length is 200 / tan 35° = 285.6 pixels.
class ViewProgram : public RunningProgram {
protected:
    using Point = irr::core::vector2di;  // in the panel
    // Longitude comes first, then latitude.
    static constexpr ChartPosition start{10.5, 47.5};
    static inline const irr::core::recti panel{100, 40, 700, 440};
    static inline double secs = 0;

    ViewProgram() {
        // The variable is static and shared by all tests, so each starts again at 100. The clock
        // function is global, and the destructor has to put the real one back.
        secs = 100;
        mapSecs = [] { return secs; };
    }
    ~ViewProgram() override { mapSecs = getSecs; }

    /// Without sky and bars.
    static ViewSetup getBareSetup() {
        // With the bars off, they can't cover pixels of the scene that a test looks at.
        ViewSetup setup;
        setup.renderSpeedBar = setup.renderAltBar = setup.renderVSpeedBar = false;
        setup.renderTrackBar = setup.renderBank = false;
        return setup;
    }

    static ChartPosition at(double metresEast, double metresNorth) {
        // X points east, Y up and Z north.
        return Vector3df642ChartPosition(start, {metresEast, 0, metresNorth});
    }

    /// Degrees: nose up and right wing down.
    void fly(double altitude, double heading = 0, double pitch = 0, double bank = 0,
             ChartPosition position = start) {
        flight.measure(Position_Data(position.longitude, position.latitude, 0));
        flight.measure(Altitude_Data(altitude, 0));
        flight.measure(Heading_Data(heading, 0));
        // The pitch and roll matrices count nose up and right wing down as negative angles, in
        // radians, hence the signs.
        flight.measure(Attitude_Data(createYawMatrix(heading / degreesPerRadian) *
                                     createPitchMatrix(-pitch / degreesPerRadian) *
                                     createRollMatrix(-bank / degreesPerRadian)));
        draw();
    }

    void draw() {
        // Pixels the view doesn't draw keep this colour, so a test can tell them apart.
        engine::beginFrame(window.driver, 0xff123456);
        view.render(panel);
        window.driver.endScene();
    }
    void waitForNewMeshes() {
        // Call this after a flight that needs new terrain: the mesh must move away from its former
        // position, or the wait fails. A failed ASSERT leaves just this function, not the calling
        // test.
        TerrainManager& terrain = *context.terrainManager;
        const ChartPosition former = terrain.getActiveMeshPosition();
        ASSERT_TRUE(updateTerrainUntil(terrain, [&] {
            return terrain.getActiveMesh() && terrain.getActiveWideMesh() &&
                   !terrain.isWholeWideMeshUndefined() && terrain.getActiveMeshPosition() != former;
        }));
        draw();
    }
    irr::video::SColor colourAt(Point point) {
        return window.pixel(panel.UpperLeftCorner.X + point.X, panel.UpperLeftCorner.Y + point.Y);
    }
    /// The box around the pixels of an area that pass the test; none when none does.
    template <class Test>
    std::optional<irr::core::recti> find(const irr::core::recti& area, Test test) {
        std::optional<irr::core::recti> found;
        for (int y = area.UpperLeftCorner.Y; y < area.LowerRightCorner.Y; ++y) {
            for (int x = area.UpperLeftCorner.X; x < area.LowerRightCorner.X; ++x) {
                if (!test(colourAt({x, y}))) continue;
                // The box starts as the first hit and grows. Its lower right corner is itself a
                // hit, so a single pixel gives a box of width 0, whereas the right and lower edges
                // of the searched area are excluded.
                if (!found) found.emplace(x, y, x, y);
                found->addInternalPoint(x, y);
            }
        }
        return found;
    }

    Flight flight{*context.sensorManager};
    Map3D view{context, getBareSetup()};
    // Refers into the view and so must be declared after it.
    ViewParts& parts = view.getParts();
};
