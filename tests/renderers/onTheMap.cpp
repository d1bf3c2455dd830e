// Which elements the map shows, how they look there and in lists, and where a tap hits them.

#include "charts/IChart.h"
#include "charts/elements/AirwayElement.h"
#include "charts/elements/GroundGeometryElement.h"
#include "charts/elements/MarkElement.h"
#include "charts/elements/NDBElement.h"
#include "charts/elements/ObstructionElement.h"
#include "charts/elements/POIElement.h"
#include "charts/elements/VORElement.h"
#include "charts/elements/WaypointElement.h"
#include "foundation/Member.h"
#include "graphics/contrast.h"
#include "panels/instruments/Flight.h"
#include "procedures/IProcedureFactory.h"
#include "renderers/Easel.h"
#include "renderers/ObstructionRenderer.h"
#include "renderers/airspace/AirspaceRenderer.h"
#include "sensors/records/Altitude_Data.h"
#include "support/chartPackages.h"

using namespace irr;
using Ground = GroundGeometryElement;

TEST_F(Easel, EachKindAppearsAtItsOwnZoom) {
    options.airways = options.lowObstacles = true;
    // Tests one percent to either side of the limit. A larger measure means a map zoomed further
    // out, so the element has to vanish on the far side. The map is left there, just beyond the
    // limit.
    const auto expectShownUpTo = [&](const IChartElement& element, double zoomMeasure, const char* what) {
        zoomTo(zoomMeasure * 0.99);
        EXPECT_TRUE(isQueued(element)) << what;
        zoomTo(zoomMeasure * 1.01);
        EXPECT_FALSE(isQueued(element)) << what;
    };

    WaypointElement waypoint;
    expectShownUpTo(waypoint, 0.3, "waypoint");
    // The zoom is still 1.01 times the limit, where the same waypoint under an ordinary id has
    // just been refused.
    EXPECT_TRUE(isQueued(waypoint, -1)) << "the user's own";
    waypoint.reportingPoint = true;
    expectShownUpTo(waypoint, 1, "reporting point");
    // The high level is off, so the airway adds nothing and the limit of 1 comes from the
    // reporting point, which is still set.
    waypoint.usedByAirways = waypoint.highAltitudeUse = true;
    expectShownUpTo(waypoint, 1, "on an airway of a level that is off");
    waypoint.lowAltitudeUse = true;
    expectShownUpTo(waypoint, 15, "on an airway");

    VORElement vor;
    NDBElement ndb;
    expectShownUpTo(vor, 13.5, "VOR");
    expectShownUpTo(ndb, 2.5, "NDB");
    // Belonging to an airway of a level that is on raises the limit from 2.5 to 30.
    ndb.usedByAirways = ndb.lowAltitudeUse = true;
    expectShownUpTo(ndb, 30, "NDB on an airway");

    AirwayElement airway;
    airway.lowAltitudeUse = true;
    expectShownUpTo(airway, 30, "airway");
    expectShownUpTo(ObstructionElement(), 15, "obstacle");
    expectShownUpTo(AirportElement(), 55, "airport without a tower");

    POIElement village;
    village.kind = POIElement::VILLAGE;
    expectShownUpTo(village, 0.044, "village");
    AirspaceElement pattern;
    pattern.airspaceClass = "TP";
    expectShownUpTo(pattern, 0.3, "traffic pattern");

    Ground ground = outline<Ground>(box(0, 0, 100, 100));
    for (const auto& [kind, limit] : {std::pair{Ground::APRON, 0.085},
                                      {Ground::HIGHWAY, 4.21},
                                      {Ground::RAILWAY, 0.44},
                                      {Ground::RIVER, 0.085},
                                      {Ground::COASTLINE, 12},
                                      {Ground::LAKE, 27},
                                      {Ground::BORDER_HIGHWAY, 11}}) {
        ground.kind = kind;
        expectShownUpTo(ground, limit, Ground::defaultLabel[kind].data());
    }

    // All three elements carry the id of the target, and 60 is beyond each of their own limits.
    // Being the target keeps the VOR on the map, but not the waypoint or the airport.
    flyTo(anyId);
    zoomTo(60);
    EXPECT_TRUE(isQueued(vor));
    EXPECT_FALSE(isQueued(waypoint));
    EXPECT_FALSE(isQueued(AirportElement()));
}

TEST_F(Easel, AirportsAreHiddenByTheirOptionUnlessTheRouteLeadsThere) {
    struct Case {
        Member<AirportElement, FlagByte> flag;
        Member<MapSwitches, bool> option;
        std::vector<int> runwaysFt;
    };
    const Case cases[] = {{&AirportElement::heliport, &MapSwitches::heliports, {}},
                          {&AirportElement::heliport, &MapSwitches::heliports, {150}},
                          {&AirportElement::isPrivate, &MapSwitches::privateAirports, {2000}},
                          {&AirportElement::glider, &MapSwitches::glider, {2000}},
                          {&AirportElement::closed, &MapSwitches::closed, {2000}}};
    // The route stays once it is set, so the round without a target has to come first.
    for (const bool isTarget : {false, true}) {
        if (isTarget) flyTo(anyId);
        for (const Case& each : cases) {
            // A new airport for each case keeps the flag of the previous one from hiding it.
            AirportElement airport = airportWith(each.runwaysFt);
            airport.*each.flag = true;
            // Off comes last, so every option is left off for the round with the target and for
            // the checks after the loops.
            for (const bool on : {true, false}) {
                options.*each.option = on;
                draw(airport);
                EXPECT_EQ(isInked(middle, 3), on || isTarget);
                EXPECT_EQ(isHit(airport), on || isTarget);
                // Whatever is shown must have been queued. The reverse is not asked, because the
                // renderer may still refuse a queued airport when it draws.
                EXPECT_TRUE(isQueued(airport) || !(on || isTarget));
            }
        }
    }

    // With the route gone and the options off, neither can show the next airport. It has a tower
    // and one foot more runway than the heliport above, and is hit in spite of its heliport and
    // glider flags.
    context.procedureManager->edit(&FlightPlan::deleteAllProcedures);
    AirportElement airport = airportWith({151});
    airport.heliport = airport.glider = airport.towered = true;
    // The hit area is a square, since its corner 15 pixels away in both directions still counts
    // while 16 pixels to the side do not.
    EXPECT_TRUE(isHit(airport, middle + Point(15, -15)));
    EXPECT_FALSE(isHit(airport, middle + Point(16, 0)));
}

TEST_F(Easel, AnAirportIsASymbolFromAfarAndItsRunwaysFromNear) {
    AirportElement airport = airportWith({9000});
    airport.runways[0].lighted = true;
    zoomTo(1);
    draw(airport);
    EXPECT_TRUE(isNear(colourAt(middle + Point(0, 7)), 0xff882858));
    EXPECT_TRUE(isNear(colourAt(middle + Point(6, 0)), 0xffdcdcdc));
    ASSERT_EQ(labels().size(), 1u);
    EXPECT_EQ(labels()[0].text->background.Vertices[0].Color.color, 0xff323232) << "under light letters";
    // Drawn without a new picture, as a second tile showing the same airport would be.
    rendererOf(airport).render2D(airport, map, anyId, false, false);
    EXPECT_EQ(labels().size(), 1u) << "another tile adds no label";

    context.setStyle2D(IChartElementRenderer::Light);
    draw(airport);
    // The runway points east, so the bar sticks out of the symbol to the right but not downwards.
    EXPECT_TRUE(isInked(middle + Point(10, 0)));
    EXPECT_FALSE(isInked(middle + Point(0, 11))) << "the bar lies along the runway";

    zoomTo(0.005);
    draw(airport);
    // Half of 9000 ft is 1372 m, turned into pixels at this zoom. Three pixels inside the end must
    // be runway and three beyond it must be blank.
    const int half = int(9000 * metresPerFoot / 2 / view.getMetresPerPixel());
    EXPECT_TRUE(isNear(colourAt(middle + Point(half - 3, 0)), 0xff000000));
    // The mask ignores the lowest four bits of blue, so slight blending still passes as yellow.
    EXPECT_TRUE(isNear(colourAt(middle + Point(half - 3, 2)).color & 0xfffffff0, 0xffffff00));
    EXPECT_FALSE(isInked(middle + Point(half + 3, 0)));
    // From near, each runway end has its own designator, and the one for take-offs to the east
    // comes first.
    ASSERT_EQ(labels().size(), 2u);
    EXPECT_LT(map.calcFinalRGDContentRect(labels()[0]).getCenter().X, middle.X - half) << "09 is in the west";
    view.mode = MapView::Mode::TrackUp;
    view.setTrack(180);
    // Only the labels are rendered anew here. The picture dates from before the turn, so the
    // labels have to follow the view by themselves.
    solveLabels();
    EXPECT_GT(map.calcFinalRGDContentRect(labels()[0]).getCenter().X, middle.X + half)
        << "and off the runway, also in a picture from before the turn";
    draw(airport);
    EXPECT_GT(map.calcFinalRGDContentRect(labels()[0]).getCenter().X, middle.X + half);
    // The pixel checks below expect east to be on the right again.
    view.mode = MapView::Mode::NorthUp;

    flyTo(anyId);
    zoomTo(0.5);
    draw(airport);
    // The line to the target reaches 10 nautical miles, or 18520 m, beyond each runway end. From
    // the middle that makes 18520 + 1372 = 19892 m.
    const int tenMiles = int((18520 + 9000 * metresPerFoot / 2) / view.getMetresPerPixel());
    for (const int side : {-1, 1}) {
        // With a reach of 8, the two checks come within 2 pixels of the line's end from either
        // side.
        EXPECT_TRUE(isInked(middle + Point(side * (tenMiles - 10), 0), 8));
        EXPECT_FALSE(isInked(middle + Point(side * (tenMiles + 10), 0), 8));
    }
    EXPECT_EQ(labels().size(), 3u);
    // The selected drawing leaves out both the long lines and the labels.
    draw(airport, true);
    EXPECT_FALSE(isInked(middle + Point(tenMiles - 10, 0), 8));
    EXPECT_TRUE(labels().empty());
}

TEST_F(Easel, AClosedAirportLooksClosedWhateverItsKind) {
    using Airport = AirportElement;
    // Surface and flags have defaults, so a row only names what differs from a plain hard runway.
    const struct {
        const char* name;
        std::vector<int> runways;
        Runway::Surface surface = Runway::SOLID;
        std::vector<FlagByte Airport::*> flags = {};
    } kinds[] = {{"hard", {3000}},
                 {"grass", {3000}, Runway::GRASS},
                 {"glider site", {3000}, Runway::GRASS, {&Airport::glider}},
                 {"glider site without runway", {}, Runway::GRASS, {&Airport::glider}},
                 {"water", {3000}, Runway::WATER},
                 {"heliport", {}, Runway::SOLID, {&Airport::heliport}},
                 {"private heliport", {}, Runway::SOLID, {&Airport::heliport, &Airport::isPrivate}},
                 {"military", {3000}, Runway::SOLID, {&Airport::military}},
                 {"tower", {3000}, Runway::SOLID, {&Airport::towered}}};
    // Takes every third pixel of a square around the middle, 21 by 21, which makes 441 samples.
    const auto look = [this] {
        std::vector<u32> pixels;
        for (int y = -30; y <= 30; y += 3)
            for (int x = -30; x <= 30; x += 3) pixels.push_back(colourAt(middle + Point(x, y)).color);
        return pixels;
    };
    const auto countDifferences = [](const std::vector<u32>& a, const std::vector<u32>& b) {
        int count = 0;
        for (std::size_t i = 0; i < a.size(); ++i) count += a[i] != b[i];
        return count;
    };
    // All kinds must be visible. With the option for closed airports off, the closed picture would
    // be blank and would differ from the open one for the wrong reason.
    options.closed = options.glider = options.heliports = options.privateAirports = true;
    for (const auto& [kind, runways, surface, flags] : kinds) {
        AirportElement airport = airportWith(runways);
        for (Runway& runway : airport.runways) runway.surface = surface;
        for (const auto flag : flags) airport.*flag = true;
        // Draws the same airport open and then closed in the same way, so any difference comes
        // from the flag alone. More than 10 of the 441 samples must change, which a few stray
        // pixels cannot achieve.
        const auto expectMarked = [&](const char* where, const auto& drawIt) {
            airport.closed = false;
            drawIt();
            const std::vector<u32> open = look();
            airport.closed = true;
            drawIt();
            EXPECT_GT(countDifferences(open, look()), 10) << kind << ", " << where;
        };
        for (const int style : {0, 1, 2}) {
            context.setStyle2D(style);
            zoomTo(1);
            expectMarked(style == 0 ? "dark symbol" : "light symbol", [&] { draw(airport); });
            zoomTo(0.005);
            expectMarked("near", [&] { draw(airport); });
        }
        // A sketch fills its area at a scale of its own, so it is compared once for each kind and
        // not at both zooms.
        expectMarked("sketch", [&] { sketch(airport, {200, 90, 600, 390}); });
    }
}

TEST_F(Easel, AnAirportsSketchShowsTheSideOfItsTrafficPattern) {
    const core::recti area(200, 90, 600, 390);
    AirportElement airport = airportWith({3000});
    // A take-off towards the east ends 140 pixels right of the middle. Beside its designator lies the arrow.
    const Point left = middle + Point(140 + 19, -13), right = middle + Point(140 + 19, 13);
    for (const auto pattern : {RunwayEnd::LEFT_HAND, RunwayEnd::RIGHT_HAND, RunwayEnd::UNKNOWN_PATTERN}) {
        airport.runways[0].ends[0].trafficPattern = pattern;
        sketch(airport, area);
        // An unknown pattern must leave both places blank, which these two comparisons cover as
        // well.
        EXPECT_EQ(isInked(left, 2), pattern == RunwayEnd::LEFT_HAND);
        EXPECT_EQ(isInked(right, 2), pattern == RunwayEnd::RIGHT_HAND);
    }
    // This is halfway to the runway's end and serves as the mark of a sketched runway strip.
    EXPECT_TRUE(isNear(colourAt(middle + Point(70, 0)), 0xff000000));

    // Both runways have the same place and direction, so two designators fall on each end.
    sketch(airportWith({3000, 3000}), area);
    EXPECT_TRUE(isInked(middle + Point(140, 0), 4))
        << "designators on one spot move apart, but stay in sight";
    // A runway of 120 ft is not stretched across the area as a strip: there is ink below the
    // middle, but none where the runway of 3000 ft was black.
    sketch(airportWith({120}), area);
    EXPECT_TRUE(isInked(middle + Point(0, 20)));
    EXPECT_FALSE(isInked(middle + Point(70, 0)));
}

TEST_F(Easel, ThePreviewOfAProcedureIsTheSketchOfItsTarget) {
    const AirportElement airport = airportWith({3000});
    installChartPackage(home, {airport});
    context.chart->reloadPackages();
    IProcedureFactory& direct = *context.procedureManager->getProcedureFactory(1);
    // The package holds a single element, which has id 0. Nothing is found under id 1, so that
    // preview must stay blank.
    for (const int id : {0, 1}) {
        clear();
        const IndicatedProcedure offer{id, "", &direct};
        // The area is the same as in the sketch test, so the strip is again expected 70 pixels
        // right of the middle.
        direct.renderPreview(&offer, {200, 90, 600, 390});
        EXPECT_EQ(isInked(middle + Point(70, 0)), id == 0);
    }
}

TEST_F(Easel, AnAirspacesBandLiesOnItsOwnSideWhicheverWayItsRingRuns) {
    context.setStyle2D(IChartElementRenderer::Light);
    std::vector<Point> ring = box(300, 140, 500, 340);
    // The ring runs clockwise on the screen at first and is reversed for the second round, so the
    // band cannot simply lie to one hand of the line's direction.
    for (int way = 0; way < 2; ++way, std::ranges::reverse(ring)) {
        AirspaceElement airspace = outline<AirspaceElement>(ring);
        airspace.airspaceClass = "C";
        // Above the surface it is no control zone, so it has only a band and its middle stays
        // white.
        airspace.bottomFt = 1500;
        for (const bool isHole : {false, true}) {
            airspace.excludes = isHole;
            draw(airspace);
            // The left edge is at x = 300. The band lies within it, at 303, or outside it, at 296,
            // if the ring is a hole.
            EXPECT_EQ(isInked({303, 240}), !isHole);
            EXPECT_EQ(isInked({296, 240}), isHole);
            // Less red means darker here. The pixel on the outline has to be darker than the one
            // in the band beside it.
            EXPECT_LT(colourAt({isHole ? 299 : 300, 240}).getRed(),
                      colourAt({isHole ? 296 : 303, 240}).getRed())
                << "the stroke is on the outline";
            EXPECT_FALSE(isInked(middle));
        }
    }
}

TEST_F(Easel, ControlZonesAreFilledOnce) {
    AirspaceElement zone = outline<AirspaceElement>(box(300, 140, 500, 340));
    zone.airspaceClass = "C";
    const video::SColor tint = 0xffffb59e;
    draw(zone);
    // A second tile of the same picture. The tint is see-through, so filling the zone again would
    // deepen it.
    rendererOf(zone).render2D(zone, map, anyId, false, false);
    EXPECT_TRUE(isNear(colourAt(middle), tint));

    Map2D other(context, MapSetup{});
    // The copied view puts the zone on the same pixels of the second map.
    other.getParts().scene.view = view;
    engine::beginFrame(window.driver, paper);
    // The renderer has not been told of a new picture. If it remembered filled zones for all maps
    // together, it would take this one for done and leave it white.
    rendererOf(zone).render2D(zone, other, anyId, false, false);
    EXPECT_TRUE(isNear(colourAt(middle), tint)) << "a second map in the middle of its own pass";

    draw(zone, true);
    EXPECT_FALSE(isInked(middle));
    // This enlarges the zone about 2.3 times around the middle, which therefore still lies inside
    // it. White now means that zones are not filled this near.
    zoomTo(0.019);
    draw(zone);
    EXPECT_FALSE(isInked(middle));
}

TEST_F(Easel, AnAirspaceIsFoundWhereverItLiesOverThePlace) {
    // A notch from below has its tip at (400, 200). The point (400, 300) is thus inside the
    // bounding box but outside the airspace, while at x = 150 the lower edge is only at y = 367.
    AirspaceElement notched =
        outline<AirspaceElement>({{100, 100}, {700, 100}, {700, 400}, {400, 200}, {100, 400}});
    EXPECT_TRUE(isHit(notched, {150, 300}));
    EXPECT_FALSE(isHit(notched, {400, 300}));
    EXPECT_TRUE(isHit(outline<AirspaceElement>(box(-50, -50, 850, 530)))) << "no edge is in view";

    for (const int limitFt : {4500, 5000, 10000}) {
        // The limit is inclusive: a bottom exactly at it is shown, and one foot more is not.
        options.airspacesBelow = notched.bottomFt = limitFt;
        EXPECT_TRUE(isQueued(notched) && isHit(notched, {150, 300})) << limitFt;
        ++notched.bottomFt;
        EXPECT_FALSE(isHit(notched, {150, 300}));
        // The check on static data may be a few feet too generous, so it is only required to
        // refuse at 11 ft above the limit.
        notched.bottomFt += 10;
        EXPECT_FALSE(isQueued(notched));
    }

    // The middle of the window is now on the 180th meridian, so the corners of this box lie on
    // both sides of it and their longitudes jump.
    view.position = {180, -17};
    zoomTo(0.1);
    EXPECT_TRUE(isHit(outline<AirspaceElement>(box(300, 140, 500, 340))));
}

TEST_F(Easel, AirspacesThatBeginBelowTheAircraftOrLittleAboveItAreShown) {
    Flight flight(*context.sensorManager);
    AirspaceElement airspace = outline<AirspaceElement>(box(300, 140, 500, 340));
    airspace.airspaceClass = "C";
    struct Case {
        int aircraftFt, below, highestBottomFt;
    };
    // The limit is the option or 2000 ft above the aircraft, whichever is higher. At 7999 ft that
    // is 9999, so the option's 10000 holds, while at 8001 ft it is 10001.
    for (const auto& [aircraftFt, below, highestBottomFt] :
         {Case{0, 500, 500}, {7999, 10000, 10000}, {8001, 10000, 10001}, {12000, 10000, 14000}}) {
        SCOPED_TRACE(aircraftFt);
        // Zero stands for an altitude that was never measured, which leaves the option alone to
        // decide.
        if (aircraftFt) flight.measure(Altitude_Data(aircraftFt * metresPerFoot, 0));
        options.airspacesBelow = below;
        airspace.bottomFt = highestBottomFt;
        draw(airspace);
        EXPECT_TRUE(isQueued(airspace) && isInked({302, 240}) && isHit(airspace));
        ++airspace.bottomFt;
        draw(airspace);
        EXPECT_FALSE(isInked({302, 240}) || isHit(airspace));
        airspace.bottomFt += 10;
        EXPECT_FALSE(isQueued(airspace));
    }

    options.airspacesBelow = 10000;
    IChartElementRenderer& renderer = rendererOf(airspace);
    // Climbing from 12000 to 12260 ft lifts the limit from 14000 to 14260, so bottoms from 14001
    // to 14260 change, and likewise on the way down. Up to 8000 ft the limit stays at the option's
    // 10000. A highest value of -1 makes the range empty, so no airspace may change.
    for (const auto& [className, fromFt, toFt, lowestFt, highestFt] :
         {std::tuple{"C", 12000, 12260, 14001, 14260},
          {"C", 12260, 12000, 14001, 14260},
          {"C", 0, 12000, 0, -1},  // lost and found again
          {"C", 5000, 8000, 0, -1},
          {"TP", 5000, 13000, 0, -1}}) {
        SCOPED_TRACE(className + std::to_string(toFt));
        airspace.airspaceClass = className;
        // The sweep takes in both the option's limit of 10000 ft and the highest limit reached,
        // 14260.
        for (airspace.bottomFt = 9950; airspace.bottomFt < 14300; ++airspace.bottomFt) {
            const double from = fromFt * metresPerFoot, to = toFt * metresPerFoot;
            const auto changes = [&](int toleranceFt) {
                return airspace.bottomFt >= lowestFt - toleranceFt &&
                       airspace.bottomFt <= highestFt + toleranceFt;
            };
            ASSERT_EQ(renderer.will2DMapChange(map, airspace, from, to), changes(0)) << airspace.bottomFt;
            const bool mayChange = renderer.may2DMapPotentiallyChange(map, infoOf(airspace), from, to);
            // The check on static data may announce a change up to 8 ft outside the true range,
            // but it must not miss one inside it.
            ASSERT_TRUE(mayChange ? changes(8) : !changes(0)) << airspace.bottomFt;
        }
    }
}

TEST_F(Easel, AirspacesGoByTheirClass) {
    struct Case {
        const char *airspaceClass, *name;
        u32 dark, light;
        int priority;
    };
    // The columns give the colour in the dark style, the colour in both light styles and the
    // priority. For RAS and F the name decides the colour too, while the priority stays that of
    // the class.
    const Case cases[] = {
        {"A", "", 0xff339bff, 0xffd11a3f, 433},         {"C", "", 0xfff700f7, 0xff122484, 431},
        {"Q", "", 0xffffffff, 0xffffffff, 444},         {"MRT", "", 0xffffffff, 0xdcb3001b, 448},
        {"OTHER", "", 0xc4404040, 0xc4404040, 401},     {"", "", 0xffffffff, 0xffffffff, 434},
        {"RAS", "X TMZ", 0xe6101112, 0xe6101112, 415},  {"RAS", "X Y", 0xc400a5a5, 0xc400a5a5, 415},
        {"F", "CYA CYR1", 0xffff3c3c, 0xffff003a, 411}, {"F", "CYD2", 0xffffff00, 0xffffff00, 411},
        {"F", "CY", 0xff004080, 0xff004080, 411}};
    AirspaceElement airspace;
    auto& renderer = dynamic_cast<AirspaceRenderer&>(rendererOf(airspace));
    for (const Case& each : cases) {
        SCOPED_TRACE(each.airspaceClass);
        airspace.airspaceClass = each.airspaceClass;
        airspace.name = each.name;
        for (const int style : {0, 1, 2}) {
            context.setStyle2D(style);
            EXPECT_EQ(renderer.getStyle(airspace).colour.color, style == 0 ? each.dark : each.light);
        }
        EXPECT_EQ(renderer.getPriority(airspace), each.priority);
    }

    airspace.airspaceClass = "D";
    EXPECT_FALSE(renderer.getStyle(airspace).joined) << "from the surface it is a control zone";
    // Raising the bottom off the surface is enough to turn the control zone into an airspace that
    // is joined with others.
    airspace.bottomFt = 2500;
    EXPECT_TRUE(renderer.getStyle(airspace).joined);
    airspace.boundingBox.areaSquareMetres = 400e6;
    EXPECT_EQ(renderer.getSelectPriority(airspace), 400 + 700 + 94 + 80000);

    clear();
    // Rectangles given to renderSide count from this panel's corner, so the first one covers x
    // from 50 to 300 in the window and is cut off at the panel's left edge, 100.
    const engine::ViewportScope panel(window.driver, {100, 100, 700, 400});
    renderer.renderSide(airspace, {-50, 50, 200, 150});
    EXPECT_TRUE(isNear(colourAt({110, 160}), 0xffa6add1));
    EXPECT_FALSE(isInked({90, 160}));
    airspace.airspaceClass = "RAS";
    airspace.name = "Langen FIS";
    // This rectangle covers x from 400 to 600 and y from 150 to 250 in the window, so the blank
    // point lies inside it: such an airspace has no side view.
    renderer.renderSide(airspace, {300, 50, 500, 150});
    EXPECT_FALSE(isInked({410, 160}));
}

TEST(Obstacles, TurnFromRedToGreenWithTheClearance) {
    // Up to 76.5 it is pure red, at 137.5 yellow and from 229 pure green, with even steps between.
    // At 100 the green part is 23.5 / 61 of 255, which is 98 or 0x62. Midway to green, at 183.25,
    // red has fallen to half.
    const std::pair<double, u32> cases[] = {{-50, 0xffff0000},   {76.5, 0xffff0000},   {100, 0xffff6200},
                                            {137.5, 0xffffff00}, {183.25, 0xff80ff00}, {229, 0xff00ff00}};
    for (const auto& [clearance, colour] : cases)
        EXPECT_EQ(ObstructionRenderer::calcColor(clearance).color, colour);
}

TEST_F(Easel, ObstaclesFollowTheAircraftsAltitude) {
    Flight flight(*context.sensorManager);
    flight.measure(Altitude_Data(1000, 0));  // 3281 ft
    ObstructionElement mast;
    mast.position = at(middle);
    mast.heightAglFt = 300;
    // From 3281 ft, a top at 2181 ft is 1100 ft below and just shown, and one at 2180 ft is not.
    // Paper as the colour stands for not shown.
    for (const auto& [topFt, colour] : {std::pair{3300, 0xffff0000}, {2181, 0xff00ff00}, {2180, paper}}) {
        mast.topMslFt = topFt;
        draw(mast);
        // The symbol stands on its position, so it has ink above the middle and none below, and
        // its hit area ends there as well.
        EXPECT_TRUE(isNear(colourAt(middle + Point(0, -5)), colour)) << topFt;
        EXPECT_FALSE(isInked(middle + Point(0, 1)));
        EXPECT_EQ(isQueued(mast), colour != paper);
        EXPECT_EQ(isHit(mast, middle + Point(7, -14)), colour != paper);
        EXPECT_FALSE(isHit(mast, middle + Point(0, 1)));
    }

    // 2300 ft and the margin of 1100 ft make 3400 ft, which is 1036 m.
    mast.topMslFt = 2300;  // shown up to 1036 m
    IChartElementRenderer& renderer = rendererOf(mast);
    for (const auto& [from, to, changes] :
         {std::tuple{1000, 1015, false}, {1000, 1021, true}, {1030, 1040, true}, {1040, 1500, false}}) {
        EXPECT_EQ(renderer.may2DMapPotentiallyChange(map, infoOf(mast), from, to), changes) << to;
        EXPECT_EQ(renderer.will2DMapChange(map, mast, from, to), changes) << to;
    }
    // The same climb changed the map for the mast of 300 ft.
    mast.heightAglFt = 15;
    EXPECT_FALSE(renderer.will2DMapChange(map, mast, 1000, 1021));
}

TEST_F(Easel, LinesAndAreasOfTheGroundAndAirways) {
    Ground lake = outline<Ground>(box(300, 140, 500, 340));
    lake.kind = Ground::LAKE;
    lake.geotype = Ground::AREA;
    for (const auto& [style, water] : {std::pair{0, 0xff00326c}, {1, 0xffa1cfe6}, {2, 0xffe7f3f9}}) {
        context.setStyle2D(style);
        draw(lake);
        EXPECT_TRUE(isNear(colourAt(middle), water)) << style;
    }
    // The lake is drawn at this zoom but cannot be tapped until the map is much nearer.
    EXPECT_FALSE(isHit(lake));
    zoomTo(0.008);
    EXPECT_TRUE(isHit(lake));

    // Zoomed before the road is built, so that its points fall on the given pixels. It passes
    // through the middle of the window.
    zoomTo(4);
    Ground road = outline<Ground>({{100, 200}, {700, 280}});
    road.kind = Ground::BORDER_HIGHWAY;
    // This kind is both a highway and a border, so either option is enough to show it.
    for (const auto& [highways, borders] : {std::pair{true, false}, {false, true}, {false, false}}) {
        options.highways = highways;
        options.countryborders = borders;
        draw(road);
        EXPECT_EQ(isInked(middle, 2), highways || borders) << "far thinner than a pixel, yet it shows";
    }

    AirwayElement airway;
    airway.start = at({100, 240});
    airway.end = at({700, 240});
    airway.lowAltitudeUse = options.airways = true;
    // The name alone decides the colour. Only red is compared, with some tolerance because the
    // line is thin and blends with the paper.
    for (const auto& [name, colour] : {std::pair{"T123", 0xff3c96e1}, {"I7", 0xffcdaa78}, {"", 0xff606060}}) {
        airway.name = name;
        draw(airway);
        EXPECT_LT(std::abs(int(colourAt(middle).getRed()) - int(video::SColor(colour).getRed())), 20) << name;
        EXPECT_FALSE(isInked(middle + Point(0, 4)));
    }
    // Selection widens the line, so the pixel 4 below it is now inked.
    draw(airway, true);
    EXPECT_TRUE(isInked(middle + Point(0, 4)));
    // A tap counts up to 12 pixels from the line.
    EXPECT_TRUE(isHit(airway, middle + Point(100, 12)));
    EXPECT_FALSE(isHit(airway, middle + Point(100, 13)));
}

TEST_F(Easel, NamesCanBeReadOnTerrainOfAnyColour) {
    options.marks = true;
    zoomTo(0.003);
    // The worst terrain has the colour of the letters.
    const auto measureOnOwnColour = [&](const RGDContent& label) {
        const video::SColor letters = label.text->letters.Vertices[0].Color;
        // Paints over the map but keeps the labels, which are then rendered again on top. Letters
        // without a backing of another colour would vanish, and the contrast would stay at 1.
        window.driver.draw2DRectangle(letters, {0, 0, 800, 480});
        map.getParts().labels.render();
        const core::recti area = map.calcFinalRGDContentRect(label);
        double contrast = 1;
        // The best contrast anywhere in the label's box counts, as that comes from what surrounds
        // the letters.
        for (int y = area.UpperLeftCorner.Y; y < area.LowerRightCorner.Y; ++y)
            for (int x = area.UpperLeftCorner.X; x < area.LowerRightCorner.X; ++x)
                contrast = std::max(contrast, getContrast(letters, colourAt({x, y})));
        return contrast;
    };
    const auto expectReadable = [&](const std::string& what, PointElement& element) {
        element.position = at(middle);
        for (const int style : {0, 1, 2}) {
            context.setStyle2D(style);
            draw(element);
            ASSERT_FALSE(labels().empty()) << what;
            // A label's final place has to be known before its pixels can be measured.
            solveLabels();
            EXPECT_GE(labels()[0].getSize().Height, 14u) << what;
            EXPECT_GE(measureOnOwnColour(labels()[0]), 4.5) << what << " in style " << style;
        }
    };

    AirportElement airport = airportWith({9000});  // by the designators of its runway
    expectReadable("runway", airport);
    // Without runways there are no designators, so the first label is now the airport's name.
    airport.runways.clear();
    airport.rebuildSketch();
    airport.name = "Au";
    expectReadable("airport", airport);
    airport.towered = true;
    expectReadable("airport with tower", airport);
    WaypointElement waypoint;
    waypoint.identifier = "XRAY";
    expectReadable("waypoint", waypoint);
    waypoint.reportingPoint = true;
    expectReadable("reporting point", waypoint);
    VORElement vor;
    NDBElement ndb;
    vor.identifier = ndb.identifier = "SMP";
    expectReadable("VOR", vor);
    expectReadable("NDB", ndb);
    MarkElement mark;
    mark.name = "Au";
    expectReadable("mark", mark);
    POIElement place;
    place.name = "Au";
    for (int kind = 0; kind < POIElement::NONE; ++kind) {
        place.kind = static_cast<POIElement::POIType>(kind);
        // Kinds that are not shown at this zoom would have no label to measure.
        if (isQueued(place)) expectReadable("place " + std::to_string(kind), place);  // some never are
    }
}

TEST_F(Easel, PointsHaveASymbolALabelAndASketch) {
    options.marks = true;
    // Just near enough for the village, whose limit is 0.044.
    zoomTo(0.04);
    MarkElement mark;
    WaypointElement waypoint;
    VORElement vor;
    NDBElement ndb;
    POIElement village;
    village.kind = POIElement::VILLAGE;
    village.name = "Au";
    // The number is how far the square hit area reaches from the position. Its corner is still
    // hit, and one pixel further to the side is not.
    const std::pair<PointElement*, int> reaches[] = {
        {&mark, 12}, {&waypoint, 12}, {&vor, 12}, {&ndb, 12}, {&village, 9}};
    for (const auto& [point, reach] : reaches) {
        SCOPED_TRACE(point->getType());
        point->position = at(middle);
        for (const int style : {0, 1, 2}) {
            context.setStyle2D(style);
            draw(*point);
            EXPECT_TRUE(isInked(middle, 6));
            EXPECT_EQ(labels().size(), 1u);
        }
        // Selected points are drawn without their label but can still be tapped.
        draw(*point, true);
        EXPECT_TRUE(labels().empty());
        EXPECT_TRUE(isHit(*point, middle - Point(reach, reach)));
        EXPECT_FALSE(isHit(*point, middle - Point(reach + 1, 0)));
        sketch(*point, {100, 100, 300, 200});
        EXPECT_TRUE(isInked({200, 150}, 20));
    }

    // Even on an airway, a waypoint that is not public has neither symbol nor label, yet a tap
    // still finds it.
    waypoint.isPublic = false;
    waypoint.usedByAirways = true;
    draw(waypoint);
    EXPECT_FALSE(isInked(middle, 6));
    EXPECT_TRUE(labels().empty());
    EXPECT_TRUE(isHit(waypoint));
}
