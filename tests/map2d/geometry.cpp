// What a map works out without a window.

#include <gtest/gtest.h>

#include "charts/IChartElementRenderer.h"
#include "foundation/geo/geodesy.h"
#include "foundation/text/IniFile.h"
#include "map2d/chart/GridShape.h"
#include "map2d/labels/OverlapPreventer.h"
#include "map2d/overlays/FreeModeTools.h"
#include "map2d/overlays/TrafficLayer.h"
#include "map2d/view/pixels.h"

using irr::core::recti;
using irr::core::vector2df;
using irr::core::vector2di;

// Checks the map's arithmetic on views, boxes, options and label rectangles that are built in
// memory and compared with known numbers. The view tests get their MapView from viewAt(), which
// sets position and zoom as plain fields and then has to call recalculate(), because the
// projection is worked out there. They read that projection or change mode and track on the same
// view. The option tests send values through an IniFile and back, so reading and writing are held
// to each other.
static MapView viewAt(ChartPosition position, double zoom) {
    MapView view({800, 480}, 24, 31);
    view.position = position;
    view.zoom = zoom;
    view.recalculate();
    return view;
}

TEST(Projection, ReachesAcrossBothEndsOfTheLongitudes) {
    struct Case {
        double west, longitude;
        int x;
    };
    // The box is one degree wide and high on 800 by 480 pixels, with its north edge at 1. From
    // 179.5 east to -179.9 is 0.6 degrees, hence 480 pixels, and latitude 0.75 lies a quarter
    // down, at 120. Longitudes may be given a whole turn apart, and points outside the box keep
    // their true distance: -1 lies half a degree west of -0.5, so -400.
    for (const Case c : {Case{179.5, -179.9, 480},
                         {179.5, 179.9, 320},
                         {179.5, 180.1, 480},
                         {-0.5, 359.9, 320},
                         {359.5, 0.1, 480},
                         {-0.5, -1, -400},
                         {10, 12, 1600}}) {
        const Projection projection({c.west, 1, 1, 1}, {800, 480}, 24);
        const vector2df point = projection.project(ChartPosition{c.longitude, 0.75});
        EXPECT_EQ(roundToPixel(point), vector2di(c.x, 120)) << c.west << " " << c.longitude;
        EXPECT_LT(calcDistance2(projection.unproject(point), {c.longitude, 0.75}), 0.5);
    }
}

TEST(Projection, LeadsLinesOutOfTheViewInTheRightDirection) {
    const Projection projection({10, 0.5, 1, 1}, {800, 600}, 24);
    // Longitude 10.5 is at x 400. The far end would be at 40000, but is drawn in to 1000 pixels
    // from there, the diagonal of an 800 by 600 view, so the line keeps its direction. The nearer
    // end on the next line stays at its own place, 0.75 * 800 = 600.
    EXPECT_EQ(roundToPixel(projection.projectTowards({60, 0}, {10.5, 0})), vector2di(1400, 300));
    EXPECT_EQ(roundToPixel(projection.projectTowards({10.75, 0}, {10.5, 0})), vector2di(600, 300));
    // The result is at right angles, 2 * -0.5 + 1 * 1 = 0, and is scaled so that its longer
    // component becomes 1.
    EXPECT_EQ(calcOrtho({2, 1}), vector2df(-0.5f, 1));
    EXPECT_EQ(calcOrtho({1, 2}), vector2df(1, -0.5f));
}

TEST(GeoBox, KnowsWhatItTouchesAcrossGreenwich) {
    // West edge, north edge, width and height: this box runs from -1 to 2 and from 52 down to 50.
    const GeoBox box{-1, 52, 3, 2};
    EXPECT_TRUE(box.contains({359.5, 51}));
    EXPECT_FALSE(box.contains({-1.05, 51}));
    EXPECT_TRUE(box.contains({-1.05, 51}, 0.1, 0));
    EXPECT_FALSE(box.contains({0, 52.1}));
    // Taken by the turn, 359.5 to 360 is -0.5 to 0 and touches, while 358 to 358.5 is -2 to -1.5
    // and ends west of the box. A span from 0 to 360 is the whole circle and must not shrink to
    // nothing.
    for (const auto& [west, east, touches] : {std::tuple{0.5, 1.0, true},
                                              {359.5, 360.0, true},
                                              {0.0, 360.0, true},
                                              {2.5, 3.0, false},
                                              {358.0, 358.5, false}})
        EXPECT_EQ(box.overlaps(GeoBox::between({west, 51.5}, {east, 51})), touches) << west;
    EXPECT_FALSE(box.overlaps({0, 49.5, 1, 1}));
}

TEST(MapView, ShowsDistancesTrueAtItsMiddle) {
    const MapView view = viewAt({11, 60}, 0.01);
    const GeoBox& bounds = view.getProjection().getBounds();
    // Zoom is pixels per metre, so 0.01 makes 100 metres a pixel and 480 pixels 48 km, which is
    // 0.4317 degrees of latitude. At 60 degrees a degree of longitude is half as long, hence the
    // factor 2 in the width.
    EXPECT_NEAR(bounds.height, 0.4317, 1e-4);
    EXPECT_NEAR(bounds.width, 0.4317 * 800 / 480 * 2, 1e-3);
    EXPECT_NEAR(view.getMetresPerPixel(), 100, 1e-6);
    EXPECT_NEAR(view.currentDegAreaOverScreenArea(), bounds.width * bounds.height, 1e-9);
    EXPECT_NEAR(view.getViewArea(), 80000.0 * 48000, 4e7);
    EXPECT_EQ(roundToPixel(view.getSeenPoint({11, 60})), vector2di(400, 240));
}

TEST(MapView, StopsShortOfThePoles) {
    for (const double side : {1, -1}) {
        MapView view = viewAt({0, side * 89.5}, 0.00125);
        EXPECT_EQ(view.settledOffset.Y, 0) << "it would follow beside the aircraft from now on";
        view.mode = MapView::Mode::Free;
        view.recalculate();
        // The view may reach latitude 89 and no further. Its middle is then half its height short
        // of 89, and since the aircraft is at 89.5, the offset in degrees is half a degree more
        // than that, towards the equator.
        const GeoBox& bounds = view.getProjection().getBounds();
        EXPECT_NEAR(side > 0 ? bounds.north : bounds.getSouth(), side * 89, 1e-9);
        EXPECT_NEAR(view.settledOffset.Y, -side * (0.5 + bounds.height / 2), 1e-9);
        EXPECT_EQ(bounds.width, 180);
        EXPECT_GT(view.getVisibleBounds().width, 180);
    }
}

TEST(MapView, TurnsTrackUpAboutTheAircraft) {
    MapView view = viewAt({11, 49}, 0.01);
    const GeoBox northUp = view.getVisibleBounds();
    EXPECT_TRUE(view.doesCoverScreen(northUp.getNorthWest(), northUp.getSouthEast()));
    view.setTrack(90);
    EXPECT_EQ(view.getTopTrack(), 0);

    view.mode = MapView::Mode::TrackUp;
    // Track up, the aircraft sits at three quarters of the height, (400, 360). A place 100 pixels
    // north of it lies to the left when flying east, so (400, 140) goes to (300, 360).
    EXPECT_EQ(roundToPixel(view.turn({400, 140})), vector2di(300, 360));
    EXPECT_EQ(roundToPixel(view.turnBack({300, 360})), vector2di(400, 140));
    EXPECT_FALSE(view.doesCoverScreen(northUp.getNorthWest(), northUp.getSouthEast()));
    const GeoBox turned = view.getVisibleBounds();
    EXPECT_TRUE(view.doesCoverScreen(turned.getNorthWest(), turned.getSouthEast()));
    // The bounds were taken at track 90 but must hold for every track, or the map would lack a
    // corner while turning. The upper left corner is tested as it is among the farthest from the
    // aircraft, about 538 pixels.
    for (int track = 0; track < 360; track += 15) {
        view.setTrack(track);
        EXPECT_TRUE(turned.contains(view.getProjection().unproject(view.turnBack({0, 0})))) << track;
    }
}

TEST(GridShape, SuitsScreenAndDriver) {
    // The edge times the count comes to 2048 for the two smaller screens and 4096 for the largest,
    // at least twice the screen's width each time. A driver limit below that splits the grid in
    // two each way, and a limit of 2000 allows only 1024, the next lower power of two.
    EXPECT_EQ(GridShape::choose({800, 480}, {800, 480}, {4096, 4096}), (GridShape{2048, 1, 1}));
    EXPECT_EQ(GridShape::choose({1024, 600}, {1024, 600}, {4096, 4096}), (GridShape{2048, 1, 1}));
    EXPECT_EQ(GridShape::choose({1024, 600}, {1024, 600}, {1024, 2000}), (GridShape{1024, 2, 2}));
    EXPECT_EQ(GridShape::choose({1920, 1080}, {1920, 1080}, {2048, 2048}), (GridShape{2048, 2, 2}));
    // The small second size doesn't make the grid smaller.
    EXPECT_EQ(GridShape::choose({1920, 1080}, {400, 300}, {8192, 8192}), (GridShape{4096, 1, 1}));
}

TEST(MapOptions, AreOffUnlessTheSectionSaysOtherwise) {
    const MapOptions none = MapOptions::read(IniFile(), "P0");
    EXPECT_TRUE(none.cities && none.peaks);
    EXPECT_FALSE(none.terrainEnable || none.chartElements || none.drawNose || none.pois);
    EXPECT_EQ(none.textSize, 1);
    EXPECT_EQ(none.airspacesBelow, 0);

    using enum MapOptions::Background;
    // Several words may name one kind, but the case of the letters counts: "AUTO" is unknown and
    // falls back to VFR like an empty value.
    for (const auto& [word, kind] : {std::pair{"ifr", LowIFR},
                                     {"low ifr", LowIFR},
                                     {"ifrh", HighIFR},
                                     {"none", None},
                                     {"auto", Auto},
                                     {"AUTO", VFR},
                                     {"", VFR}}) {
        IniFile ini;
        ini.set("P0", "bgType", word);
        EXPECT_EQ(MapOptions::read(ini, "P0").bgType, kind) << word;
    }

    // Small numbers are factors and large ones per cent. As 6000 becomes 60 and has to survive
    // being written and read again, 60 itself must still count as a factor. Zero is raised to 0.1
    // and huge values are cut to mostTextSize.
    for (const auto& [text, size] : {std::pair{"5", 5.f},
                                     {"100", 1.f},  // per cent
                                     {"6000", 60.f},
                                     {"0", 0.1f},
                                     {"1e30", MapOptions::mostTextSize}}) {
        IniFile ini;
        ini.set("P0", "textSize", text);
        const MapOptions options = MapOptions::read(ini, "P0");
        EXPECT_EQ(options.textSize, size) << text;
        options.write(ini, "P0");
        EXPECT_EQ(MapOptions::read(ini, "P0").textSize, size) << "again after " << text;
    }
}

TEST(MapOptions, ComeBackAsTheyWereWritten) {
    MapOptions options;
    options.applyPreset(IPanel::HighIFR, IChartElementRenderer::Dark);
    EXPECT_TRUE(options.highIFR && options.airways && !options.lowIFR && !options.airspaces &&
                !options.cities);
    options.bgType = MapOptions::Background::HighIFR;
    options.textSize = 1.2f;
    options.trafficFilterAlt = 1500;
    IniFile ini;
    options.write(ini, "P3");
    EXPECT_EQ(ini.getSection("P3").size(), 30u);
    EXPECT_EQ(ini.get("P3", "bgType"), "high ifr");
    // The float is written in its short form, yet must be read back as exactly the same float for
    // the comparison below to hold.
    EXPECT_EQ(ini.get("P3", "textSize"), "1.2");
    EXPECT_EQ(MapOptions::read(ini, "P3"), options);
}

TEST(ScaleBar, HasARoundLength) {
    // The nearest round length wins, even if longer than wanted: 4 gives 5. At 3.5, halfway
    // between 2 and 5, the shorter one is taken. 0.05 and 2000 give 0.1 and 1000.
    for (const auto& [wanted, length] :
         {std::pair{0.05, 0.1}, {3.4, 2.0}, {3.5, 2.0}, {4.0, 5.0}, {2000.0, 1000.0}})
        EXPECT_EQ(chooseScaleLength(wanted), length) << wanted;
}

TEST(TrafficColour, RunsFromRedOverYellowToGreen) {
    // The distance counts, not its sign, as -250 is fully green. Red is at 255 at 137.5 metres and
    // has faded to 0x50, or 80, at 200.
    for (const auto& [metres, colour] :
         {std::pair{-60.0, 0xffff0000}, {137.5, 0xffffff00}, {200.0, 0xff50ff00}, {-250.0, 0xff00ff00}})
        EXPECT_EQ(getTrafficColour(metres, map2dStyle[0]).color, colour) << metres;
}

TEST(OverlapPreventer, PushesCornersOutByWeight) {
    // Returns both boxes in the order they were put in, so the solver must not reorder its
    // container.
    const auto solve = [](recti a, double weight, recti b, int passes) {
        OverlapPreventer boxes;
        boxes.emplace_back(toRectf64(a), nullptr, 0, weight);
        boxes.emplace_back(toRectf64(b), nullptr, 1, 1);
        boxes.overlapSolver(passes);
        return std::pair(toRects32(boxes.front().rectangle), toRects32(boxes.back().rectangle));
    };
    // They overlap by 20 across and 60 down. The push goes along the smaller overlap and is shared
    // equally, 10 pixels each.
    EXPECT_EQ(solve({0, 0, 100, 100}, 1, {80, 40, 180, 140}, 5),
              std::pair(recti(-10, 0, 90, 100), recti(90, 40, 190, 140)));
    // With an overlap of 30 the box of weight 2 gives way by 10 and the one of weight 1 by 20.
    const auto [heavy, light] = solve({0, 0, 100, 100}, 2, {70, 40, 170, 140}, 20);
    EXPECT_EQ(std::pair(heavy.UpperLeftCorner.X, light.UpperLeftCorner.X), std::pair(-10, 90));

    const recti wide(0, 40, 100, 60), tall(40, 0, 60, 100);
    EXPECT_EQ(solve(wide, 1, tall, 5), std::pair(wide, tall)) << "no corner is inside";
    // Halves are rounded away from zero, and a rectangle whose lower edge is above its upper one
    // stays that way round.
    EXPECT_EQ(toRects32({-0.5, 0.5, 1.5, -1.5}), recti(-1, 1, 2, -2));
}
