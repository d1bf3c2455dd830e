// What the 3D view works out without a window.

#include <gmock/gmock.h>

#include "foundation/geo/geodesy.h"
#include "foundation/text/IniFile.h"
#include "view3d/ViewOptions.h"
#include "view3d/input/gestures.h"
#include "view3d/scene/ChartElements.h"
#include "view3d/scene/Viewpoint.h"
#include "view3d/scene/tunnel.h"

using namespace irr;
using Mode = Viewpoint::Mode;
using testing::ElementsAre;

TEST(ViewSetup, ReadsWhatIsMissingAsOff) {
    IniFile ini;
    // A fraction is cut off for a whole-number range, so 40.5 reads as 40, and a switch is on for
    // 2 as well as for 1.
    ini.setFromString("[P0]\nspeedRange = 40.5\npfdVertRatio = 0.325\nglider = 2\nrenderBank = 1\n");
    const ViewSetup setup = ViewSetup::read(ini, "P0");
    EXPECT_EQ(setup.speedRange, 40);
    EXPECT_EQ(setup.altRange, 0);
    EXPECT_EQ(setup.pfdVertRatio, 0.325);
    EXPECT_TRUE(setup.renderBank && setup.options.glider);
    EXPECT_FALSE(setup.renderSpeedBar || setup.options.terrain || setup.options.renderTrueAirspeed);

    setup.options.write(ini, "P1");
    // An option added to write() changes this count; the comparison below shows whether read()
    // knows the same keys.
    EXPECT_EQ(ini.getSections().at("P1").size(), 11u);
    EXPECT_EQ(ViewSetup::read(ini, "P1").options, setup.options);
}

TEST(Viewpoint, StepsFromChaseThroughCockpitToZoom) {
    Viewpoint view(20);
    // Each step takes 10 degrees off the cockpit's 70. The second 10 shows the lower limit, so six
    // steps back reach 70 again.
    for (const int degrees : {60, 50, 40, 30, 20, 10, 10}) {
        view.zoomIn();
        EXPECT_EQ(view.getFieldOfViewDeg(), degrees);
    }
    for (int i = 0; i < 6; ++i) view.zoomOut();
    EXPECT_EQ(view.getMode(), Mode::Cockpit);
    EXPECT_EQ(view.getFieldOfViewDeg(), 70);
    // Behind the aircraft, the distance grows by the 20 given to the constructor. Stepping in from
    // 40 leads back into the cockpit.
    for (const int metres : {40, 60}) {
        view.zoomOut();
        EXPECT_EQ(view.getChaseDistance(), metres);
    }
    view.zoomIn();
    EXPECT_EQ(view.getMode(), Mode::Chase);
    view.zoomIn();
    EXPECT_EQ(view.getMode(), Mode::Cockpit);
}

TEST(ViewPinch, ZoomsByHowFarTheFingersPart) {
    Viewpoint view(20);
    ViewPinch pinch(view);
    const auto finger = [&](u8 number, engine::Touch::Kind kind, int x) {
        pinch.processTouch({number, kind, {x, 50}}, {0, 0, 400, 100});
    };
    const auto spread = [&](int from, int to) {
        finger(0, engine::Touch::Down, 0);
        finger(1, engine::Touch::Down, from);
        finger(1, engine::Touch::Move, to);
        finger(0, engine::Touch::Up, 0);
        // The pinch keeps the pointer while one finger is still down, so that lifting the other
        // doesn't start a drag. A second finger at 400 is outside the area, which is 400 wide, and
        // makes no pinch.
        EXPECT_EQ(pinch.ownsPointer(), from < 400);
        finger(1, engine::Touch::Up, to);
        EXPECT_FALSE(pinch.ownsPointer());
    };
    // Each row goes on from the state the former one left. From the cockpit, parting from 100 to
    // 150 changes nothing, but 151 zooms to 60 degrees; 250 then gives 45, and closing to 50 gives
    // 55. Fingers that start on one spot change nothing.
    for (const auto& [from, to, mode, degrees, metres] : {std::tuple(0, 300, Mode::Cockpit, 70, 1),
                                                          {400, 900, Mode::Cockpit, 70, 1},
                                                          {100, 150, Mode::Cockpit, 70, 1},
                                                          {100, 151, Mode::ZoomedCockpit, 60, 1},
                                                          {100, 250, Mode::ZoomedCockpit, 45, 1},
                                                          {100, 50, Mode::ZoomedCockpit, 55, 1},
                                                          {100, 50, Mode::Cockpit, 70, 1},
                                                          {100, 40, Mode::Chase, 70, 40},
                                                          {100, 50, Mode::Chase, 70, 60},
                                                          {100, 150, Mode::Chase, 70, 50},
                                                          {100, 250, Mode::Cockpit, 70, 20}}) {
        spread(from, to);
        EXPECT_EQ(view.getMode(), mode) << from << " to " << to;
        EXPECT_DOUBLE_EQ(view.getFieldOfViewDeg(), degrees);
        EXPECT_DOUBLE_EQ(view.getChaseDistance(), metres);
    }

    Viewpoint steady(20);
    steady.beginPinch();
    double last = steady.getFieldOfViewDeg();
    // Within one pinch the view must not jump back at the change from chase to cockpit or from
    // cockpit to zoom, so the angle may stay or shrink but never grow.
    for (double spread = 0.4; spread < 2; spread += 0.05) {
        steady.pinch(spread);
        EXPECT_LE(steady.getFieldOfViewDeg(), last) << spread;
        last = steady.getFieldOfViewDeg();
    }
    EXPECT_NEAR(last, 46, 1);
}

TEST(ViewArea, CrossesTheDateLineAndEndsAtThePole) {
    const ViewArea area = ViewArea::around({179.9, 60}, 25000);
    // 25 km are about 0.225 degrees of latitude. At 60 degrees north a degree of longitude is half
    // as long, so the area reaches 0.45 degrees to each side, and 180.35 east becomes -179.65.
    EXPECT_NEAR(area.northWest.longitude, 179.4503, 1e-4);
    EXPECT_NEAR(area.southEast.longitude, -179.6503, 1e-4);
    EXPECT_TRUE(area.isInside({-179.7, 60.2}));
    // The last of these lies exactly on the western edge, which doesn't belong to the area.
    for (const ChartPosition outside :
         {ChartPosition{-179.6, 60}, {179.9, 60.23}, {area.northWest.longitude, 60}})
        EXPECT_FALSE(area.isInside(outside));
    // The width fits the cosine of 89.9 degrees: 0.2248 / 0.001745 = 128.8. With that of 89.95 the
    // area would reach 257 degrees to each side, more than round the globe.
    EXPECT_NEAR(ViewArea::around({0, 89.95}, 25000).southEast.longitude, 128.82, 0.01);
}

TEST(Tunnel, LinesTheCourseAheadAndBehind) {
    const auto north = [](double metres) { return ChartPosition{10, 50 + metres / metresPerDegree}; };
    std::vector<TunnelFrame> frames;
    const auto place = [&](const CourseList& course, double aircraft) {
        placeTunnelFrames(course, north(aircraft), 500, 1000, frames);
        std::vector<long> metres;
        // Frames are placed relative to the aircraft; adding its position gives metres along the
        // course again.
        for (const TunnelFrame& frame : frames) metres.push_back(std::lround(frame.place.Z + aircraft));
        return metres;
    };
    const CourseList leg{{north(0), 500, 350}, {north(2500), 500, 10}};
    EXPECT_THAT(place({leg[0]}, 0), ElementsAre());
    // Two equal points make a leg without length, which must not be divided by.
    EXPECT_THAT(place({leg[0], leg[0]}, 0), ElementsAre());
    // Frames ahead come first, then those behind, from near to far. Beyond the end of the course,
    // its end is listed in both groups.
    EXPECT_THAT(place(leg, 3000), ElementsAre(2500, 2500, 2000, 1000, 0));
    EXPECT_THAT(place(leg, 1200), ElementsAre(2000, 2500, 1000, 0));
    // The frame at 1000 of 2500 m has turned 0.4 of the 20 degrees from 350 to 10, which is 358.
    // The longer way round would give 214.
    EXPECT_NEAR(frames[2].course, 358, 0.01) << "over the shorter arc";

    // The leg ahead is measured from its start, 2500, which gives 3500 and then its end. The leg
    // behind is measured back from its end, 0, so its last 500 m get no frame. Where legs meet at
    // 0, both have one.
    EXPECT_THAT(place({{north(-1500), 500, 0, true}, leg[0], leg[1], {north(4000), 500}}, 1200),
                ElementsAre(2000, 2500, 3500, 4000, 1000, 0, 0, -1000));
    EXPECT_EQ(std::ranges::count(frames, true, &TunnelFrame::isEntry), 2);
    // A frame for every 1000 m of these 400 km would make some 400, so the number is limited to
    // 150.
    EXPECT_EQ(place({leg[0], {north(400000), 500}}, 200500).size(), 150u);
}
