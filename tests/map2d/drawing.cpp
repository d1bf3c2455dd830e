// What a map shows, read from the window's pixels.

#include <gmock/gmock.h>

#include <filesystem>

#include "aircraft/AircraftManager.h"
#include "charts/backgrounds/bgFile.h"
#include "charts/elements/AirspaceElement.h"
#include "charts/elements/ObstructionElement.h"
#include "charts/pictures.h"
#include "foundation/geo/aviation.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "graphics/ConcurrentImageLoader.h"
#include "map2d/MapProgram.h"
#include "map2d/chart/areaWalk.h"
#include "map2d/chart/selection.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/Traffic_Data.h"
#include "support/waitUntil.h"

using namespace irr;
using testing::ElementsAre;
using testing::UnorderedElementsAreArray;

namespace {

class MapDrawing : public MapProgram {
protected:
    /// The square is six pixels wide: it is there, and no more than a pixel or two off.
    testing::AssertionResult showsSpot(ChartPosition position) {
        // Reads the last frame, so the map must have been drawn since the last change.
        const Point point = pointOf(position);
        // The square reaches three pixels from its middle. Were it four pixels too far right, its
        // left edge would lie at 1 and its right edge at 7: the middle wouldn't be blue and the
        // point at 6 would be. Another spot so close by would fail the check as well.
        for (const Point& step : {Point(0, 0), Point(6, 0), Point(-6, 0), Point(0, 6), Point(0, -6)})
            if (bool(isNear(colourAt(point + step), SpotRenderer::blue)) != (step == Point(0, 0)))
                return testing::AssertionFailure() << "at " << point.X + step.X << ", " << point.Y + step.Y;
        return testing::AssertionSuccess();
    }

    // Counts since `calls` was last cleared, one for each time that drawing into the tiles began.
    long countPictures() { return std::ranges::count(spots.calls, "picture"); }

    /// Red and green tell longitude and latitude: they rise by 200 over each degree, and begin anew.
    static video::SColor colourOf(ChartPosition position) {
        // 11.25 gives 70 and 49.5 gives 120. As floor() rounds down, -0.25 counts as 0.75 and
        // gives 170, so the colours run on across zero. Values stay from 20 to below 220.
        const auto part = [](double degrees) { return u32(20 + 200 * (degrees - std::floor(degrees))); };
        return {255, part(position.longitude), part(position.latitude), 200};
    }
    // `place` gets the share of the width from the left and of the height from the top, taken at
    // the middle of a pixel: the first of 128 is asked for 0.5 / 128.
    void paint(const std::string& path, const std::function<ChartPosition(double u, double v)>& place) {
        constexpr u32 side = 128;
        const Counted<video::IImage> image(window.driver.createImage(video::ECF_A8R8G8B8, {side, side}));
        for (u32 y = 0; y < side; ++y)
            for (u32 x = 0; x < side; ++x)
                image->setPixel(x, y, colourOf(place((x + 0.5) / side, (y + 0.5) / side)));
        // The folders must be there before the image is written into them.
        std::filesystem::create_directories(std::filesystem::path(path).parent_path());
        ASSERT_TRUE(window.driver.writeImageToFile(image.get(), path.c_str()));
    }

    /// Pixels of some rows and columns that show another place than they should, or none.
    int countMisplacedPixels() {
        int wrong = 0;
        const auto check = [&](Point point) {
            const ChartPosition position = positionAt(point);
            // At a whole degree the colour leaps from nearly 220 to 20, and pixels there may mix
            // both sides. The channel concerned is left out within 0.03 degrees of it, while the
            // other one is still compared.
            const auto nearWhole = [](double degrees) {
                return std::abs(degrees - std::round(degrees)) < 0.03;
            };
            const video::SColor seen = colourAt(point), expected = colourOf(position);
            // With 200 steps to a degree, a tolerance of 3 lets about 0.015 degrees pass.
            const auto differs = [](u32 a, u32 b) { return std::abs(int(a) - int(b)) > 3; };
            // Blue is 200 in each painted picture, so a pixel with nothing painted on it is found
            // even where red and green are left out.
            wrong += seen.getBlue() != 200 ||
                     (!nearWhole(position.longitude) && differs(seen.getRed(), expected.getRed())) ||
                     (!nearWhole(position.latitude) && differs(seen.getGreen(), expected.getGreen()));
        };
        // One row and one column cross the seams between pictures in both directions. The row
        // stops 70 pixels short of the right edge.
        for (int x = 2; x < view().getWidth() - 70; ++x) check({x, 60});
        for (int y = 2; y < view().getHeight() - 2; ++y) check({120, y});
        return wrong;
    }
    // Expects a map that is north up, and leaves it so: the compass is tapped after each of the
    // two rounds.
    void expectPicturesInPlace() {
        for (const bool trackUp : {false, true}) {
            // Pictures are loaded in real time, which the test's clock doesn't measure, hence
            // getSecs().
            const double giveUp = getSecs() + 30;
            do {
                // Lets the program take in pictures that have been loaded since, before the chart
                // is drawn and compared again.
                context.yieldAndUpdate();
                settle();
            } while (countMisplacedPixels() > 0 && getSecs() < giveUp);
            EXPECT_EQ(countMisplacedPixels(), 0) << "track up: " << trackUp;
            tapMap(compass());
        }
    }
};

}  // namespace

TEST_F(MapDrawing, PutsElementsWhereTheirCoordinatesSay) {
    // Besides the start, these are the two meridians where longitude changes its sign, and a place
    // in the far west.
    const std::vector<ChartPosition> places{{11.2, 49.3}, {0, 51.5}, {180, -17}, {-74, 40.7}};
    const auto around = [](ChartPosition p) {
        // Brings 180.15 back to -179.85, so the two spots at 180 lie on either side of the date
        // line, as those at 0 lie on either side of the prime meridian.
        return std::array<ChartPosition, 2>{{{Angle180(p.longitude - 0.2), p.latitude + 0.05},
                                             {Angle180(p.longitude + 0.15), p.latitude + 0.15}}};
    };
    std::vector<std::pair<std::string, ChartPosition>> named;
    for (const ChartPosition place : places)
        for (const ChartPosition spot : around(place)) named.emplace_back("A", spot);
    installSpots(named);

    for (const bool trackUp : {false, true}) {
        for (const ChartPosition place : places) {
            // A track of 30 degrees makes the turned chart differ from one that is north up.
            // Otherwise the second round would prove nothing.
            flyTo(place, 30);
            settle();
            ASSERT_EQ(view().isTrackUp(), trackUp);
            for (const ChartPosition spot : around(place))
                EXPECT_TRUE(showsSpot(spot)) << spot.longitude << ", track up: " << trackUp;
        }
        // The first tap turns the chart and the second turns it back, so the maps are north up
        // again for what follows.
        tapMap(compass());
    }

    // Read when a map is created, hence the new load. The aircraft is still at the last of the
    // places.
    setup.useRenderTargets = false;
    loadMaps();
    EXPECT_TRUE(showsSpot(around(places.back())[0]));
    tapMap(compass());
    EXPECT_FALSE(view().isTrackUp()) << "the chart couldn't be turned with the rest";
}

TEST_F(MapDrawing, FillsEachTileOfAGridWithItsOwnArea) {
    setup.largestTexture = 512;  // three by two tiles, with a seam through the middle
    loadMaps();
    // Three tiles of 512 pixels around the middle meet 256 pixels to its left and right, and the
    // two rows meet at its height.
    const int seam = 256;
    std::vector<std::pair<std::string, ChartPosition>> named;
    // Spots on a seam are put together from two tiles or more, and those 20 pixels beside it must
    // not be shifted by their tile's own origin.
    for (const int x : {-seam - 20, -seam, 100, seam, seam + 20})
        for (const int y : {-100, -40, 0}) named.emplace_back("A", positionAt(middle() + Point(x, y)));
    spots.secsPerCall = 0.005;  // slices end within tiles
    installSpots(named);
    // What installing drew is dropped, so the count below covers one picture.
    spots.calls.clear();
    map().OnChartChanged();
    settle();
    // Each of the three by two tiles ends its drawing once.
    EXPECT_EQ(std::ranges::count(spots.calls, "end"), 6);
    for (const auto& [name, spot] : named) EXPECT_TRUE(showsSpot(spot));

    // The place stays the same and the track changes, so the tiles must fit together when turned
    // as well.
    flyTo(start, 10);
    tapMap(compass());
    settle();
    ASSERT_TRUE(view().isTrackUp());
    for (const auto& [name, spot] : named) EXPECT_TRUE(showsSpot(spot)) << "track up";
}

TEST_F(MapDrawing, DrawsInSlicesWhatOnePassWouldDraw) {
    // The digits are priorities. Three of the five are to be drawn: "unpublished" is refused by
    // its kind, and "far" lies outside the view.
    installSpots({{"A4", {11.21, 49.31}},
                  {"B2", {11.22, 49.32}},
                  {"unpublished", {11.23, 49.33}},
                  {"C4", {11.24, 49.34}},
                  {"far", {40, 10}}});
    ChartPass& pass = parts().chart.getPass();
    EXPECT_EQ(pass.getElementCount(), 3);
    EXPECT_EQ(pass.getElementCount(IChartElement::WAYPOINT), 3);
    // The lower priority comes first, so that higher ones lie over it. A number follows when its
    // priority is done. Within a priority the order is that of installing, and the labels come
    // after the symbols.
    const std::vector<std::string> whole{"B2", "2", "A4", "C4", "4", "text B2", "text A4", "text C4", "end"};

    spots.calls.clear();
    spots.secsPerCall = 0.002;
    // The pass is driven by hand here, without the map's frames, which is why no "picture" is
    // noted.
    pass.prepareRender(view().getVisibleBounds(), false);
    // Begins at 1 because the call that returns true, the last slice, isn't counted by the loop.
    // With no time allowed, a slice still does one piece of work: three elements, each loaded,
    // drawn and labelled, make nine.
    int slices = 1;
    while (!pass.continueRender(0)) ++slices;
    pass.finishRender();
    EXPECT_EQ(spots.calls, whole);
    EXPECT_EQ(slices, 9) << "each element is loaded, drawn and labelled in a slice of its own";

    spots.calls.clear();
    spots.secsPerCall = 0.02;
    map().OnChartChanged();
    // This frame does none of the work yet. The nine calls of 20 ms make 180 ms, which is the sum
    // of the four frames below.
    wait(1);
    std::vector<long> frameMs;
    do {
        const double before = testSecs;
        // frame() leaves the clock alone, so the difference is what the renderer took. A slice
        // begins another element while its time isn't used up: in the last frame 40 ms are still
        // below 42, which makes 60.
        frame();
        frameMs.push_back(std::lround((testSecs - before) * 1000));
    } while (!parts().chart.isComplete());
    EXPECT_THAT(frameMs, ElementsAre(40, 40, 40, 60)) << "30, 34, 38 and 42 ms, and the element under way";
    // The first entry is "picture", which the map adds before its pass.
    EXPECT_EQ(std::vector(spots.calls.begin() + 1, spots.calls.end()), whole);

    spots.calls.clear();
    // A picture is still begun and ended, but no element is asked for.
    parts().scene.options.chartElements = false;
    map().OnChartChanged();
    settle();
    EXPECT_THAT(spots.calls, ElementsAre("picture", "end"));
}

TEST_F(MapDrawing, KeepsItsPictureForAsLongAsItFits) {
    const ChartPosition spot{11.4, 49.6};
    installSpots({{"A", spot}});
    // Counts the pictures since the last call, as it clears the notes when done.
    const auto expectPictures = [&](long count, const char* after) {
        settle();
        EXPECT_EQ(countPictures(), count) << after;
        spots.calls.clear();
    };
    spots.calls.clear();
    flyTo({11.5, 49.5});
    expectPictures(0, "a short way");
    EXPECT_TRUE(showsSpot(spot));

    // Alone it gives no reason to draw. Called after a change, as below, it mustn't take back the
    // picture that the change has asked for.
    map().OnFISDataChanged(false);
    expectPictures(0, "no new report");
    map().OnChartChanged();
    map().OnFISDataChanged(false);
    expectPictures(1, "a change, and no new report");

    spots.minds500Metres = true;
    // The last picture was made at 300 m. At 530 m nothing is expected although 500 m has been
    // passed, as that is 70 m from the step before. 540 m is 80 m from 460 m and brings the new
    // picture. After that both heights are above 500 m, so even large steps change nothing.
    for (const auto& [metres, pictures] : {std::pair{460, 0}, {530, 0}, {540, 1}, {700, 0}, {550, 0}}) {
        flight.measure(Altitude_Data(metres, 0));
        expectPictures(pictures, "a climb");
    }
    // 60 m below the step before. The picture comes from the change of the chart, and from then on
    // 490 m is the height to compare with.
    flight.measure(Altitude_Data(490, 0));
    map().OnChartChanged();
    expectPictures(1, "another change, after a short descent");
    flight.measure(Altitude_Data(570, 0));
    expectPictures(1, "a climb of 80 m since that picture");

    panels.nextPage();
    otherMap().processPanelEvent("gotoPos", {{"longitude", "20"}, {"latitude", "20"}});
    // A single frame on the other page, for a place far away, so that the shared tiles are put to
    // another use.
    wait(0.04);
    panels.previousPage();
    // A single frame again, not settle(), which would give the map time to draw anew and hide a
    // wrong first frame.
    wait(0.04);
    EXPECT_TRUE(showsSpot(spot)) << "in the first frame, although the other page has used the tiles";
    // Drops whatever the change of pages has cost, which isn't what the next counts are about.
    spots.calls.clear();

    // The way north, in metres, that brings the view near the edge of the grid. About 111195 m
    // make a degree of latitude, which turns it into degrees below.
    const double metresToEdge = (1024 - view().getHeight() * 0.62) * view().getMetresPerPixel();
    flyTo({11.5, 49.5 + metresToEdge / 111195});
    expectPictures(0, "coming near the edge");
    tapMap(compass());
    expectPictures(1, "turning track up, which shows more ahead");
    flyTo(start);
    expectPictures(1, "leaving the grid");

    parts().controls.modifyZoom(0.00125, true, false);
    spots.calls.clear();
    // Ten changes in 0.4 s: time for one wait of a quarter of a second, but not for two.
    for (int i = 0; i < 10; ++i) {
        map().OnChartChanged();
        wait(0.04);
    }
    EXPECT_EQ(countPictures(), 1) << "a wide view waits a quarter of a second each time";
}

TEST_F(MapDrawing, ShowsAirspacesAsTheAircraftClimbsTowardsThem) {
    const auto airspaceAround = [](double halfSideDeg, int bottomFt) {
        AirspaceElement airspace;
        airspace.airspaceClass = "C";
        airspace.bottomFt = bottomFt;
        // The corners run clockwise from the north-west, and the first isn't repeated at the end.
        for (const auto& [x, y] : {std::pair{-1, 1}, {1, 1}, {1, -1}, {-1, -1}})
            airspace.vertices.emplace_back(start.longitude + x * halfSideDeg,
                                           start.latitude + y * halfSideDeg);
        return airspace;
    };
    // The nearby one gets the id 0 and the vast one 1. Their bottoms are 500 ft apart, so they
    // appear at different heights during the climb.
    const AirspaceElement nearby = airspaceAround(0.2, 15000), vast = airspaceAround(10, 15500);
    installChartPackage(home, {nearby, vast});
    context.chart->reloadPackages();
    context.setStyle2D(IChartElementRenderer::Dark);
    const auto showsNearby = [&] {
        // A place on the western border of the nearby airspace, a little north of the start. A few
        // pixels to each side are searched because the border is thin.
        const Point edge = pointOf({start.longitude - 0.2, start.latitude + 0.05});
        for (int x = -3; x <= 3; ++x) {
            // Strong red and blue with little green, the colour of the border.
            const video::SColor colour = colourAt(edge + Point(x, 0));
            if (colour.getRed() > 180 && colour.getGreen() < 80 && colour.getBlue() > 180) return true;
        }
        return false;
    };

    for (const double zoomedOut : {1, 4}) {
        SCOPED_TRACE(zoomedOut);
        // The second round shows four times as much in each direction, where the same heights must
        // lead to the same result.
        view().zoom /= zoomedOut;
        // Back down before each round, as the steps begin with no airspace shown.
        flight.measure(Altitude_Data(5000 * metresPerFoot, 0));
        map().OnChartChanged();
        settle();
        // Stands for a step without a new altitude. No real step uses the height 0.
        constexpr int lost = 0;
        struct Step {
            int feet;
            long pictures;
            std::vector<int> ids;
        };
        // The nearby one appears at 13000 ft, 2000 ft below its bottom, and stays at 12900. The
        // vast one is 2000 ft away at 13500 ft, but comes at 13600: small steps since the last
        // look don't yet count. Losing the altitude changes nothing, and the descent to 5000 ft
        // removes both.
        for (const auto& [feet, pictures, ids] : {Step{9000, 0, {}},
                                                  {13000, 1, {0}},
                                                  {12900, 0, {0}},
                                                  {13100, 0, {0}},
                                                  {13300, 0, {0}},
                                                  {13500, 0, {0}},
                                                  {13600, 1, {0, 1}},
                                                  {20000, 0, {0, 1}},
                                                  {lost, 0, {0, 1}},
                                                  {5000, 1, {}}}) {
            SCOPED_TRACE(feet);
            spots.calls.clear();
            if (feet == lost)
                flight.pass(60);
            else
                flight.measure(Altitude_Data(feet * metresPerFoot, 0));
            settle();
            // The renderer of spots notes each picture, though this package has no waypoint.
            EXPECT_EQ(countPictures(), pictures);
            // The start lies inside both airspaces, so a tap there must find the ones that are
            // drawn, in whatever order.
            EXPECT_THAT(findElementsAt(parts().scene, start), UnorderedElementsAreArray(ids));
            // This looks at the border of the nearby one, which is shown whenever the list has an
            // entry.
            EXPECT_EQ(showsNearby(), !ids.empty());
        }
    }
}

/// The aircraft flies at 984 ft, north unless a test turns it.
class MapWithMasts : public MapDrawing {
protected:
    // The height is above the ground and the top above sea level, and the two limits are tested
    // apart from each other.
    struct Mast {
        ChartPosition place;
        int heightFt, topFt;
    };
    void install(const std::vector<Mast>& masts) {
        std::vector<ObstructionElement> obstacles(masts.size());
        for (std::size_t i = 0; i < masts.size(); ++i) {
            obstacles[i].position = masts[i].place;
            obstacles[i].heightAglFt = masts[i].heightFt;
            obstacles[i].topMslFt = masts[i].topFt;
        }
        installChartPackage(home, {obstacles.begin(), obstacles.end()});
        context.chart->reloadPackages();
        panels.OnChartChanged();
        settle();
    }

    /// A few pixels above its foot, as the chart has it.
    Point bodyOf(ChartPosition mast) {
        // The eight pixels are taken off before the turn, so the point lies along the mast as the
        // chart draws it, even when the chart lies askew.
        const core::vector2df foot = view().getProjection().project(mast);
        return roundToPixel(view().turn(foot - core::vector2df(0, 8)));
    }
    bool isMast(Point point) {
        const video::SColor colour = colourAt(point);
        return colour.getRed() > 200 && colour.getBlue() < 40;
    }
    /// One layer without all others.
    void drawAlone(const std::function<void()>& layer) {
        // Begins with black, which isMast() can't take for a mast.
        engine::beginFrame(window.driver, 0xff000000);
        const engine::ViewportScope viewport(window.driver, view().getPanel());
        // The layer's transform must last through several drawing calls. Afterwards the automatic
        // reset is switched on again and the transform cleared, so that later frames begin as
        // usual.
        context.drawer->setAutoResetTransformEnabled(false);
        layer();
        context.drawer->setAutoResetTransformEnabled(true);
        context.drawer->reset2DTransforms();
    }
    /// How far from a point the colour of masts is seen: the least and the most, in pixels.
    std::pair<int, int> findMasts(Point from) {
        // If there is no mast, the result is 1000 and 0, which fails a check for something near.
        int nearest = 1000, farthest = 0;
        // Looks at one pixel in four to save time, which is enough for a figure of several pixels.
        for (int y = 0; y < view().getHeight(); y += 2)
            for (int x = 0; x < view().getWidth(); x += 2) {
                if (!isMast({x, y})) continue;
                nearest = std::min(nearest, from.getDistanceFrom({x, y}));
                farthest = std::max(farthest, from.getDistanceFrom({x, y}));
            }
        return {nearest, farthest};
    }
};

TEST_F(MapWithMasts, ShowsThoseAheadOverTheNoseLine) {
    const auto ahead = [](double degrees) {
        return ChartPosition{start.longitude, start.latitude + degrees};
    };
    // The first passes each limit, and the next two miss one: 199 ft is too low, and a top of 650
    // ft, or 198 m, lies 102 m below the aircraft at 300 m, while 660 ft lies 99 m below. The last
    // two stand 14.4 and 16.8 nautical miles ahead, on either side of the greatest distance.
    const std::vector<std::pair<Mast, bool>> cases{{{ahead(0.06), 200, 660}, true},
                                                   {{ahead(0.1), 199, 660}, false},
                                                   {{ahead(0.14), 200, 650}, false},
                                                   {{ahead(0.24), 2000, 5000}, true},
                                                   {{ahead(0.28), 2000, 5000}, false}};
    std::vector<Mast> masts;
    for (const auto& [mast, isOver] : cases) masts.push_back(mast);
    parts().scene.options.noseLength = 30;
    install(masts);
    keepPicture("masts");
    for (const auto& [mast, isOver] : cases)
        EXPECT_EQ(isMast(bodyOf(mast.place)), isOver) << mast.place.latitude;

    // They don't wait for the next picture, in which other elements come first.
    map().OnChartChanged();
    wait(0.4);
    // Two metres more put the first mast's top, at 201 m, over 100 m below the aircraft. The frame
    // takes no time, so the chart can't have been completed in between.
    flight.measure(Altitude_Data(302, 0));
    frame();
    EXPECT_FALSE(isMast(bodyOf(masts[0].place))) << "102 m below";
}

TEST_F(MapWithMasts, ShowsAWindParkInItsColour) {
    // Closer than the figures are wide, so they overlap. Twelve of them span 44 pixels.
    constexpr int pixelsBetween = 4;
    std::vector<Mast> park;
    for (int i = 0; i < 12; ++i)
        park.push_back({positionAt(middle() + Point(50 + i * pixelsBetween, -50)), 400, 1000});
    install(park);
    keepPicture("park");
    // None may be covered by a neighbour in another colour.
    for (const Mast& mast : park) EXPECT_TRUE(isMast(bodyOf(mast.place))) << mast.place.longitude;
}

TEST_F(MapWithMasts, ShowsThemWhereTheChartDoesHoweverItLies) {
    const ChartPosition place{start.longitude + 0.03, start.latitude + 0.02};
    install({{place, 300, 900}});
    const auto expectOneMast = [&](const std::string& when) {
        // The chart and the layer of near obstacles draw the same mast by different ways, so each
        // is drawn alone and held to the same place.
        for (const bool isChart : {true, false}) {
            drawAlone([&] { isChart ? parts().chart.render(false) : parts().nearObstacles.render(); });
            const auto [nearest, farthest] = findMasts(bodyOf(place));
            // The first limit wants a mast where it belongs. The second allows nothing farther
            // away, such as another copy or one turned about the wrong point.
            EXPECT_LT(nearest, 5) << when << ", of the chart: " << isChart;
            EXPECT_LT(farthest, 15) << when << ", of the chart: " << isChart;
        }
    };
    for (const bool trackUp : {false, true}) {
        ASSERT_EQ(view().isTrackUp(), trackUp);
        for (const double zoom : {1., 4.})
            for (const double track : {0, 100, 230}) {
                const std::string when = "track up: " + std::to_string(trackUp) + ", track " +
                                         std::to_string(track) + ", zoom " + std::to_string(zoom);
                parts().controls.modifyZoom(zoom, true, true);
                flyTo(start, track);
                settle();
                expectOneMast(when);
                // The aircraft moves, turns by 20 degrees and zooms in, and a single short frame
                // follows. The chart then has its former picture, which must be moved, turned and
                // scaled to fit.
                flyTo({start.longitude + 0.01, start.latitude}, track + 20);
                parts().controls.modifyZoom(1.2, false, true);
                wait(0.04);
                expectOneMast(when + ", between two pictures");
                // Undoes both zooms, since 4, 1.2 and 1 / 4.8 multiply to one. Each round
                // therefore starts from the same scale.
                parts().controls.modifyZoom(1 / zoom / 1.2, true, true);
            }
        tapMap(compass());
    }
}

TEST_F(MapDrawing, MovesLabelsApartAndKeepsThemUpright) {
    spots.withLabels = true;
    flyTo({150, -30});  // far from where the user looks
    frame();
    map().processPanelEvent("gotoPos", {{"longitude", "11"}, {"latitude", "49.5"}});
    // They are so close together that the two labels can't both take the same side without care.
    const std::array<ChartPosition, 2> places{{{11.1, 49.5}, {11.15, 49.5}}};  // on the edge of two leaves
    installSpots({{"ALPHA", places[0]}, {"BRAVO", places[1]}});
    const auto expectApart = [&] {
        solveLabels();
        const auto& boxes = parts().labels.getBoxes();
        // Two labels, though a place on the edge may be drawn for more than one part of the chart:
        // the one-time lock in the renderer lets each through once.
        ASSERT_EQ(boxes.size(), 2u);
        std::array<core::recti, 2> areas;
        for (const int i : {0, 1}) {
            // Taking off the panel's corner turns window coordinates into those of pointOf().
            areas[i] = map().calcFinalRGDContentRect(boxes[i]) - inWindow({0, 0});
            // Five letters in a row are much wider than high, which a label turned with the chart
            // wouldn't be.
            EXPECT_GT(areas[i].getWidth(), 2 * areas[i].getHeight());
            // The label must touch the 14 pixels around its spot, so that it is clear which it
            // belongs to, but it may not cover the spot itself.
            EXPECT_TRUE(areas[i].isRectCollided({pointOf(places[i]) - 7, pointOf(places[i]) + 7}));
            EXPECT_FALSE(areas[i].isPointInside(pointOf(places[i])));
        }
        // One pixel less on each side, so that labels which merely touch don't count as
        // overlapping. The corner then also lies within the label's background, whose colour is
        // read below.
        areas[0].LowerRightCorner -= 1;
        areas[0].UpperLeftCorner += 1;
        EXPECT_FALSE(areas[0].isRectCollided(areas[1]));
        EXPECT_TRUE(isNear(colourAt(areas[0].UpperLeftCorner), 0xff600060));
    };
    expectApart();
    keepPicture("labels");

    for (const double degreesEast : {0.1, -0.1}) {
        spots.secsPerCall = 0.05;  // each label in a frame of its own
        map().OnChartChanged();
        // At least two steps, so that the new picture has begun and the old boxes are gone, and
        // then on until the first label has arrived.
        for (int i = 0; i < 2 || parts().labels.getBoxes().empty(); ++i) wait(0.1);
        ASSERT_EQ(parts().labels.getBoxes().size(), 1u);
        // The view moves while one label is known and the other still to come. Both must then be
        // placed for the same view. The second round moves it back.
        parts().scene.view.settledOffset.X += degreesEast;
        expectApart();
    }
    // From here on drawing takes no time again.
    spots.secsPerCall = 0;

    tapMap({20, view().getHeight() - 70});  // the compass stands higher on a free map
    flyTo({11.2, 49.6}, 200);
    expectApart();
    ASSERT_TRUE(view().isTrackUp());

    // Kept to be set again below, as the wide view would leave the new maps without labels.
    const double zoom = view().zoom;
    parts().controls.modifyZoom(0.00125, true, false);
    settle();
    EXPECT_TRUE(parts().labels.getBoxes().empty()) << "too far away";

    parts().controls.modifyZoom(zoom, true, false);
    tapMap(compass());  // new maps begin as these are left
    setup.useRenderTargets = false;
    flyTo({11.2, 49.6});
    loadMaps();
    expectApart();
}

TEST_F(MapDrawing, LaysRasterChartsEdgeToEdge) {
    const std::string folder = context.getPath("Images/");
    std::vector<int> areas;
    // Calls itself for the children, so it needs a name with a declared type, which a plain lambda
    // lacks.
    const std::function<void(int, const GeoBox&)> paintAreas = [&](int index, const GeoBox& wanted) {
        const IArea& area = *context.chart->getArea(index);
        const GeoBox box = getBox(area);
        if (!box.overlaps(wanted)) return;
        // Larger areas get no picture, but the search goes on below them. Smaller ones are painted
        // and searched too, so several levels of detail exist for the same place.
        if (box.width <= 2) {
            areas.push_back(index);
            paint(folder + "Test_Backgrounds/ifrh_" + std::to_string(index) + ".png",
                  [&](double u, double v) {
                      // A picture's rows run from north to south, so `v` is taken off the northern
                      // edge.
                      return ChartPosition{box.west + u * box.width, box.north - v * box.height};
                  });
        }
        if (!area.isLeaf())
            for (const int child : getChildren(area)) paintAreas(child, wanted);
    };
    const std::array<ChartPosition, 2> places{{{0.1, 51.4}, {179.9, -17.2}}};
    for (const ChartPosition place : places) paintAreas(IArea::rootIndex, GeoBox::around(place, 1.2));
    // The file lists the areas that have a picture, so it is written after they are painted and
    // before the backgrounds are loaded.
    ASSERT_TRUE(writeBgFile(folder + "test.bg", "Test", IArea::IFR_HIGH, false, areas));
    context.chart->loadBackgrounds("Test");

    // The nose line would cover some of the pixels that are compared.
    parts().scene.options.drawNose = false;
    parts().scene.options.bgType = MapOptions::Background::HighIFR;
    for (const ChartPosition place : places) {
        flyTo(place, 40);
        expectPicturesInPlace();
    }

    // Now the style decides: the present one shows its plain background, and the one set below
    // lets the pictures through.
    parts().scene.options.bgType = MapOptions::Background::Auto;
    frame();
    EXPECT_TRUE(isNear(colourAt({120, 60}), map2dStyle[0].background));
    context.setStyle2D(IChartElementRenderer::LightOverTiles);
    expectPicturesInPlace();
}

TEST_F(MapDrawing, ShowsTheSeaWhereARasterChartEnds) {
    const Counted<video::IImage> sea(window.driver.createImage(video::ECF_A8R8G8B8, {64, 64}));
    // The lower part of the value is the height in metres plus 12000, so this is ground at sea
    // level.
    sea->fill(0x80800000 | 12000);
    map().OnTerrainImageResult({10.1, 50.3}, {12.1, 48.3}, sea.get(), false, 0, 145, 290);
    parts().scene.options.bgType = MapOptions::Background::VFR;

    constexpr u32 paper = 0xffff8000, transparent = 0;
    // One point on either side of 11.4 degrees east, where the vendors' pictures begin to differ.
    const Point west = pointOf({11.3, 49.3}), east = pointOf({11.6, 49.3});
    const auto install = [&](const std::string& vendor, std::optional<u32> eastern) {
        const std::string folder = context.getPath("Images/");
        std::vector<int> areas;
        const std::function<void(int)> paintLeaves = [&](int index) {
            const IArea& area = *context.chart->getArea(index);
            const GeoBox box = getBox(area);
            if (!box.overlaps(view().getVisibleBounds())) return;
            // An area counts as western by its western edge. Without a colour it gets neither a
            // picture nor an entry in the list, which differs from a picture that is transparent.
            const std::optional<u32> colour = box.west < 11.4 ? paper : eastern;
            if (!area.isLeaf()) {
                for (const int child : getChildren(area)) paintLeaves(child);
            } else if (colour) {
                areas.push_back(index);
                writePicture(window.driver,
                             folder + vendor + "_Backgrounds/vfr_" + std::to_string(index) + ".png", *colour);
            }
        };
        paintLeaves(IArea::rootIndex);
        ASSERT_TRUE(writeBgFile(folder + vendor + ".bg", vendor, IArea::VFR, false, areas));
        context.chart->loadBackgrounds(vendor);
    };
    // What one vendor lacks, the program takes from another.
    for (const auto& [vendor, eastern] :
         {std::pair("None", std::optional<u32>()), {"Cut", transparent}, {"Whole", paper}}) {
        SCOPED_TRACE(vendor);
        // "Whole" has to come last: its pictures stay in the folder and would fill the gaps of the
        // others.
        install(vendor, eastern);
        // An absent colour isn't equal to `paper`, so both a missing and a transparent picture are
        // expected to show the sea.
        const u32 expected = eastern == paper ? paper : map2dStyle[0].water;
        // Pictures arrive in real time, so frames are drawn until both points are right.
        EXPECT_TRUE(waitUntil([&] {
            context.yieldAndUpdate();
            frame();
            return isNear(colourAt(west), paper) && isNear(colourAt(east), expected);
        }));
        frame();
        // A transparent picture counts as a gap like a missing one, while the complete chart lets
        // the map skip the ground.
        EXPECT_EQ(parts().background.hasGaps(), eastern != paper) << "to draw the ground costs time";
    }
}

TEST_F(MapDrawing, LaysMapTilesEdgeToEdge) {
    parts().scene.options.drawNose = false;
    context.setStyle2D(IChartElementRenderer::LightOverTiles);
    for (const ChartPosition place : {ChartPosition{0.1, 51.4}, ChartPosition{179.9, -17.2}}) {
        for (int zoom = 8; zoom <= 10; ++zoom) {
            // The world is this many tiles wide and high: 256 at zoom 8 and 1024 at zoom 10.
            const double count = 1 << zoom;
            // The inverse of the Web Mercator projection. Half the count in both directions gives
            // longitude 0 and latitude 0, and `y` grows southwards.
            const auto locate = [&](double x, double y) {
                return ChartPosition{
                    x / count * 360 - 180,
                    std::atan(std::sinh(core::PI64 * (1 - 2 * y / count))) * core::RADTODEG64};
            };
            // At zoom 8, longitude 0.1 falls into tile 128 and 179.9 into tile 255, the last one.
            const int midX = int((place.longitude + 180) / 360 * count);
            const int midY =
                int((1 - std::asinh(std::tan(place.latitude * core::DEGTORAD64)) / core::PI64) / 2 * count);
            // Tiles halve in size with each zoom, so more are needed to cover the view: 5, 7 and 9
            // in each direction.
            const int reach = zoom - 6;
            for (int x = midX - reach; x <= midX + reach; ++x)
                for (int y = midY - reach; y <= midY + reach; ++y)
                    paint(context.getPath("Images/tiles/") + std::to_string(zoom) + "/" +
                              std::to_string(x % int(count)) + "/" + std::to_string(y) + ".png",
                          [&](double u, double v) { return locate(x + u, y + v); });
        }
        flyTo(place, 40);
        expectPicturesInPlace();
    }
}

TEST_F(MapDrawing, ShowsWaterAndWarnsOfHighGround) {
    // The west is sea, the east lies 10 m below the aircraft.
    const Counted<video::IImage> image(window.driver.createImage(video::ECF_A8R8G8B8, {64, 64}));
    // 12000 stands for sea level and 12290 for 290 m. The halves meet at 11.1 degrees east, so the
    // two points below lie on either side.
    for (u32 y = 0; y < 64; ++y)
        for (u32 x = 0; x < 64; ++x) image->setPixel(x, y, 0x80800000 | (x < 32 ? 12000 : 12290));
    const auto deliver = [&](bool undefined) {
        map().OnTerrainImageResult({10.1, 50.3}, {12.1, 48.3}, image.get(), undefined, 0, 145, 290);
        frame();
    };
    const Point sea = pointOf({11.07, 49.5}), land = pointOf({11.13, 49.5});
    const auto isRed = [&] { return colourAt(land).getRed() > 2 * colourAt(land).getGreen(); };
    deliver(false);
    EXPECT_TRUE(isNear(colourAt(sea), map2dStyle[0].water));
    EXPECT_TRUE(isRed());
    // Up to 15 knots the aircraft isn't taken to be flying, and ground close beneath it is no
    // reason to warn.
    for (const double knots : {15, 16}) {
        flight.measure(GroundSpeed_Data(knots, 0));
        frame();
        EXPECT_EQ(isRed(), knots > 15);
    }

    constexpr double silentSecs = 3;
    // The altitude grows too old, while flyTo() renews the position. The map then reckons with a
    // height of 0, below the land at 290 m, and warns.
    flight.pass(silentSecs);
    flyTo(start);
    frame();
    EXPECT_TRUE(isRed()) << "nobody knows how high the aircraft is";
    EXPECT_EQ(map().getAltitude(), 0);
    // Now the position has run out as well. The warning ends, and the map goes back to the 300 m
    // it had before.
    flight.pass(silentSecs);
    frame();
    EXPECT_FALSE(isRed()) << "nor where";
    EXPECT_EQ(map().getAltitude(), 300) << "the chart stays as it was";
    // The same picture, but declared undefined: its heights mustn't be used, so the plain
    // background appears instead of water.
    deliver(true);
    EXPECT_TRUE(isNear(colourAt(sea), map2dStyle[0].background));
}

TEST_F(MapDrawing, ShowsTrafficButNotTheOwnAircraft) {
    Aircraft& own = *context.aircraftManager->getAircraft(
        context.aircraftManager->addAircraft(std::make_unique<Aircraft>()));
    own.icaoAddress = 0x3d1234;
    // A reference into the sensor's record, so that isShown() can change the target in place.
    TrafficElement& target = flight.sensor->add(Traffic_Data()).targets[1];
    flight.pass(0.04);
    const auto isShown = [&](std::uint32_t address, const char* name, int feet, Point point = {200, 150}) {
        const ChartPosition position = positionAt(point);
        // Replaces the whole target, so nothing remains from an earlier call. The map needs a
        // frame to show it.
        target = {.icaoAddress = address,
                  .longitude = position.longitude,
                  .latitude = position.latitude,
                  .altitude = feet,
                  .track = 45,
                  .name = name};
        frame();
        return bool(isNear(colourAt(point), 0xff87a3ff));
    };
    EXPECT_TRUE(isShown(1, "", 5000)) << "two empty call signs aren't the same";
    own.callsign = "D-eabc";
    // Call signs are compared without regard to case. With the same address, as in the next check,
    // a different name doesn't matter.
    EXPECT_FALSE(isShown(1, "d-EABC", 5000));
    EXPECT_FALSE(isShown(0x3d1234, "OTHER", 5000));
    parts().scene.options.trafficFilterAlt = 1000;
    // 300 m are 984 ft, so the target flies 1010 ft higher, 10 ft beyond the filter. It may be
    // hidden only when the two heights can be compared.
    EXPECT_TRUE(isShown(1, "OTHER", 984 + 1010)) << "it may be as high: nobody knows the QNH";
    context.sensorManager->setFallbackSeaLevelPressure(standardPressure);
    EXPECT_TRUE(isShown(1, "OTHER", 984 + 1010)) << "the QNH may be another one";
    // A measured pressure gives the aircraft a height on the same scale as the target's, and the
    // filter takes effect.
    flight.measure(Pressure_Data(calcPressureFromAltitude(300, standardPressure), false, 0));
    EXPECT_FALSE(isShown(1, "OTHER", 984 + 1010));
    // A target of unknown height is kept, as it might be close.
    EXPECT_TRUE(isShown(1, "OTHER", TrafficElement::invalidInt));
    EXPECT_TRUE(isShown(1, "OTHER", 984 + 990));
    keepPicture("traffic");
    const Point abovePlus = Point(200, 150) + Point(0, roundToPixel(parts().scene.sizes.traffic / 2) + 1);
    EXPECT_LT(colourAt(abovePlus).getLuminance(), 40) << "the figure lies on a dark plate";

    tapMap(compass());
    settle();
    // Track up shows more of what lies ahead, so the traffic must be chosen by the turned view and
    // not by the one before.
    EXPECT_TRUE(isShown(1, "AHEAD", 1000, {300, 20})) << "beyond what the map would show north up";
    keepPicture("trackUp");

    target.track = TrafficElement::invalidAngle;
    frame();
    EXPECT_FALSE(isNear(colourAt({300, 20}), 0xff87a3ff)) << "nobody knows where it flies: a ring";
    // The ring is empty in the middle, so the colour is looked for at its radius to the right.
    const auto radius = static_cast<int>(parts().scene.sizes.traffic * 50 / 128);
    EXPECT_TRUE(isNear(colourAt({300 + radius, 20}), 0xff87a3ff));
}

TEST_F(MapDrawing, ShowsWhoeverFliesAtTheOwnHeightOverOthers) {
    auto& targets = flight.sensor->add(Traffic_Data()).targets;
    const Point point(200, 150);
    // Places a target at the same point whatever its address, so that the figures cover one
    // another.
    const auto put = [&](std::uint32_t address, int feet) {
        const ChartPosition position = positionAt(point);
        targets[address] = {
            .longitude = position.longitude, .latitude = position.latitude, .altitude = feet, .name = ""};
    };
    // Looks below and beside the point, in 80 by 40 pixels, for the red of a target at the own
    // height.
    const auto countRedPixels = [&] {
        frame();
        int count = 0;
        for (int y = point.Y; y < point.Y + 40; ++y)
            for (int x = point.X - 40; x < point.X + 40; ++x) {
                const video::SColor colour = colourAt({x, y});
                count += colour.getRed() > 150 && colour.getGreen() < 50 && colour.getBlue() < 50;
            }
        return count;
    };
    flight.measure(Pressure_Data(calcPressureFromAltitude(300, standardPressure), false, 0));
    put(5, 984 + 20);
    const int alone = countRedPixels();
    EXPECT_GT(alone, 10);
    // One address comes before 5 and one after it, so an order by address would fail for one of
    // them. The first stays when the second is added.
    for (const std::uint32_t other : {1, 9}) {
        put(other, 984 + 2700);
        EXPECT_EQ(countRedPixels(), alone) << other;
    }
}

TEST_F(MapDrawing, ShowsTheOwnAircraftAndWhoeverIsAtItsPlace) {
    flight.sensor->add(Traffic_Data()).targets[1] = {
        .longitude = start.longitude, .latitude = start.latitude, .track = 90, .name = ""};
    flight.pass(0.04);
    frame();
    // A value between the two shows that one figure lies partly transparent over the other. Either
    // of them alone would be outside these limits.
    const u32 red = colourAt(pointOf(start)).getRed();  // theirs has 135, the own one 255
    EXPECT_GT(red, 160U);
    EXPECT_LT(red, 190U);
}

TEST_F(MapDrawing, GetsAlongWithoutPositionChartOrRoom) {
    // White is the aircraft's colour while all is well. Yellow below stands for a doubtful heading
    // or position, and red for none.
    EXPECT_TRUE(isNear(colourAt(middle()), 0xffffffff));
    flight.sensor->warnings[ISensorData::HEADING] = ISensor::MAYBE_WRONG;
    // Not a number, and a latitude far out of range: the map must keep the place it had.
    flight.measure(Position_Data(NAN, 1e9, 0));
    frame();
    EXPECT_TRUE(isNear(colourAt(middle()), 0xffffff00));

    // Taken away for a while and put back at the end, as the context still owns them when the
    // program is closed.
    IChart* const chart = std::exchange(context.chart, nullptr);
    TerrainManager* const terrain = std::exchange(context.terrainManager, nullptr);
    context.sensorManager->unload();
    map().OnChartChanged();
    settle();
    // Without sensors the last position is kept, but the altitude is 0.
    EXPECT_EQ(map().getPosition(), start);
    EXPECT_EQ(map().getAltitude(), 0);
    EXPECT_TRUE(isNear(colourAt(middle()), 0xffff0000));

    tapMap({200, 200});
    tapText(L"Create");
    // An empty area, one beyond the window's right edge, a single pixel, and one larger than the
    // window. Nothing is compared afterwards: the test is that drawing gets through.
    for (const core::recti& area :
         {core::recti(5, 5, 5, 5), {900, 0, 950, 50}, {5, 5, 6, 6}, {-50, -50, 900, 600}}) {
        map().render(area);
        // Far beyond any coordinate, between two renderings, so that the second has to cope with
        // what the event left.
        map().processPanelEvent("gotoPos", {{"longitude", "1e300"}, {"latitude", "-1e300"}});
        map().render(area);
    }
    context.chart = chart;
    context.terrainManager = terrain;
}
