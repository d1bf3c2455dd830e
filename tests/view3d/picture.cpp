// Whether things are seen where they are.

#include "ViewProgram.h"
#include "charts/IChart.h"
#include "charts/IChartElementRenderer.h"
#include "charts/elements/ObstructionElement.h"
#include "foundation/geo/units.h"
#include "procedures/ProcedureManager.h"
#include "procedures/flyDirectTo.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/LocGs_Data.h"
#include "sensors/records/Traffic_Data.h"
#include "sensors/records/TurnRate_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"
#include "support/chartPackages.h"
#include "support/terrain.h"
#include "terrain/TerrainManager.h"

using namespace irr;
using video::SColor;

namespace {

// Flies a simulated aircraft past terrain, traffic, routes and obstacles, draws the view and
// compares its pixels with places worked out by hand. The predicates here sort colours into kinds,
// and the fixture looks for those kinds in the picture. Expected places follow from one
// projection: a point is seen at column 300 + 285.6 * east / ahead and row 200 - 285.6 * up /
// ahead, so (300, 200) is the middle and rows grow downwards. The tests feed the flight's sensor,
// call fly() or draw(), and only then look, since pixels and flight data are those of the last
// frame drawn.
bool isBlack(SColor colour) { return (colour.color & 0xffffff) == 0; }
bool isAny(SColor colour) { return !isBlack(colour); }
bool isSymbol(SColor c) { return c.getRed() > 110 && c.getGreen() > 110 && c.getBlue() > 110; }
bool isWater(SColor c) { return c.getBlue() > c.getRed() + 20 && c.getBlue() > c.getGreen() + 10; }
// A ratio instead of a fixed threshold, so that shaded red passes too: (60, 5, 5) does, as 60 >
// 45, but (60, 15, 15) doesn't, as 60 < 75.
bool isRed(SColor c) { return c.getRed() > 3 * c.getGreen() + 30 && c.getRed() > 3 * c.getBlue() + 30; }
bool isRing(SColor c) { return c.getBlue() > 220 && c.getRed() > 110 && c.getRed() < 150; }
bool isMagenta(SColor c) { return c.getRed() > 200 && c.getBlue() > 200 && c.getGreen() < 120; }

/// Labels an obstacle of 1000 ft in red, the others in magenta.
struct LabelRenderer : IChartElementRenderer {
    bool isPotentiallyRenderable(int, Map2D&, const ElementInfo&) override { return false; }
    void render2D(const IChartElement&, Map2D&, int, bool, bool) override {}
    bool isMouseOver2D(Map2D&, const IChartElement&, int, core::vector2di) override { return false; }
    bool isPotentiallyRenderable3D(int id, Map3D&, const ElementInfo&) override { return id != refused; }
    void render3D(const IChartElement& element, Map3D& view, int id) override {
        // Noted apart from the pixels, because a label can be drawn and then be covered by
        // another.
        drawn.insert(id);
        // The colour of the box tells in the picture which of several overlapping labels was drawn
        // last.
        const SColor box =
            elementCast<ObstructionElement>(&element)->topMslFt == 1000 ? 0xffff0000 : 0xffff00ff;
        view.renderLabel("X", element.getPosition(), 500, 0, 0, false, nullptr, true, &box,
                         calcDistance2(view.getPosition(), element.getPosition()));
    }
    // The ids start at 0, so -1 refuses none.
    int refused = -1;
    std::set<int> drawn;
};

class View : public ViewProgram {
protected:
    /// The first row that passes.
    int findTop(int column, bool (*test)(SColor)) {
        // The area is one column wide and spans all 400 rows. No hit gives -1, which can't be
        // mistaken for a row.
        return find({column, 0, column + 1, 400}, test).value_or(core::recti(0, -1, 0, -1)).UpperLeftCorner.Y;
    }
    /// At a height of 1000 m.
    std::vector<Point> listWhitePixels(const core::recti& area) {
        fly(1000);
        std::vector<Point> white;
        // Row by row and from left to right: includes() relies on this order.
        for (int y = area.UpperLeftCorner.Y; y < area.LowerRightCorner.Y; ++y)
            for (int x = area.UpperLeftCorner.X; x < area.LowerRightCorner.X; ++x)
                if (colourAt({x, y}).getAverage() > 200) white.push_back({x, y});
        return white;
    }
    /// Both as they were listed.
    static bool includes(const std::vector<Point>& all, const std::vector<Point>& some) {
        // Both lists must be sorted by the order given here, first the row, then the column. Extra
        // pixels in the first list do no harm, so more may be drawn beside what has to stay
        // visible.
        return std::ranges::includes(all, some, [](const Point& one, const Point& next) {
            return std::pair(one.Y, one.X) < std::pair(next.Y, next.X);
        });
    }
};

}  // namespace

TEST_F(View, ShowsSeaAndMountainWhereTheyAre) {
    // An island with a flat top at 2000 m, from 7 to 9 km north and 1 km to each side of 5 km west.
    addTerrain(*context.terrainManager, 10, 47, [](ChartPosition position) {
        const core::vector3df place = ChartPosition2Vector3df(start, position);
        return std::hypot(place.X + 5000, place.Z - 8000) < 1000 ? 2000 : 0;
    });
    fly(500);
    // Without a mesh the safe altitude is empty and not zero, which would be taken for a figure.
    EXPECT_FALSE(parts.flight.safeAltitude);
    waitForNewMeshes();
    EXPECT_NEAR(parts.flight.safeAltitude.value(), 2000 + 110, 5);
    EXPECT_TRUE(isNear(window.pixel(99, 300), 0xff123456)) << "outside of the panel";
    EXPECT_NEAR(findTop(550, isSymbol), 200, 1) << "the horizon";
    EXPECT_NEAR(findTop(550, isWater), 201, 1);
    // Both columns have to be filled from just below the horizon to the lower edge; the background
    // would show through as black.
    EXPECT_FALSE(find({560, 203, 562, 400}, isBlack)) << "no gap between the meshes";

    // The vertex that stands highest in the picture, by the rule of three.
    const scene::IMeshBuffer& land = *context.terrainManager->getActiveMesh()->getMeshBuffer(0);
    core::vector2df peak(0, 400);
    for (u32 i = 0; i < land.getVertexCount(); ++i) {
        const core::vector3df v = land.getPosition(i);
        const core::vector2df seen(300 + 285.6f * v.X / v.Z, 200 - 285.6f * (v.Y - 500) / v.Z);
        // Vertices behind the eye would be mirrored by the division and those close to it thrown
        // far out of the picture, so neither may become the peak.
        if (v.Z > 100 && seen.Y < peak.Y) peak = seen;
    }
    // The top is 1500 m above the eye. At 7500 m this makes 57 rows, so row 143; the tolerance of
    // 4 lets the first high vertex lie anywhere from about 7 to 8 km away, as the mesh's grid has
    // it.
    EXPECT_NEAR(peak.Y, 200 - 285.6 * 1500 / 7500, 4);
    const core::recti sky(0, 120, 230, 195);
    const core::recti island = find(sky, isRed).value();
    EXPECT_NEAR(island.UpperLeftCorner.Y, peak.Y, 2);
    EXPECT_NEAR(findTop(int(peak.X), isRed), peak.Y, 2);

    fly(500, 5);
    // In the middle of the picture 5 degrees make 285.6 * tan(5) = 25 columns, and more towards
    // its edges, so the island on the left has to move by more than that.
    EXPECT_LT(find(sky, isRed).value().LowerRightCorner.X, island.LowerRightCorner.X - 25) << "a right turn";

    flight.measure(GroundSpeed_Data(15, 0));
    fly(500);
    EXPECT_TRUE(find(sky, isRed)) << "so slow is also who soars in a strong wind";
    // Only slow and low together count as taxiing: at the same speed the warning was there at 500
    // m.
    fly(100);
    EXPECT_FALSE(find(sky, isRed)) << "no warning while taxiing";
    flight.measure(GroundSpeed_Data(15.1, 0));

    // To the south there is just the sea, so the island can't hide the horizon. With the nose 10
    // degrees up, the horizon sinks by 285.6 * tan(10) = 50 rows.
    fly(500, 180, 10);
    EXPECT_NEAR(findTop(550, isWater), 201 + 285.6 * std::tan(10 / degreesPerRadian), 2);
    for (const int bank : {-30, 20}) {
        fly(500, 180, 0, bank);
        for (const int column : {30, 570}) {
            // At a bank of -30 degrees, column 30 gives 200 - 270 * 0.577 = 44 and column 570
            // gives 356: with the left wing down, the horizon stands higher on the left.
            const double row = 200 - (column - 300) * std::tan(bank / degreesPerRadian);
            EXPECT_NEAR(findTop(column, isSymbol), row, 2) << bank;
            EXPECT_NEAR(findTop(column, isWater), row + 1, 2) << bank;
        }
    }

    // The land keeps its place when the mesh is made anew around another one.
    const ChartPosition later = at(-3500, -1500);
    // This frame still uses the mesh around the former place. From here the island is 1.5 km west
    // and 9.5 km north, near column 255, and it must not jump when the mesh around the new place
    // takes over.
    fly(500, 0, 0, 0, later);
    const core::recti before = find({150, 120, 400, 195}, isRed).value();
    waitForNewMeshes();
    const core::recti after = find({150, 120, 400, 195}, isRed).value();
    EXPECT_NEAR(after.UpperLeftCorner.Y, before.UpperLeftCorner.Y, 2);
    EXPECT_NEAR(after.getCenter().X, before.getCenter().X, 2);

    // Slightly below sea level the eye is lifted to 2 m, whereas far below it the altitude is
    // taken as it is.
    for (const auto& [altitude, eye] : {std::pair(-3, 2), {-23, -23}}) {
        fly(altitude);
        EXPECT_EQ(parts.camera.getAircraftPlace().Y, eye);
    }

    fly(500);
    ViewOptions options;
    options.terrain = false;
    view.saveOptions(options, false);
    draw();
    EXPECT_EQ(findTop(550, isWater), -1);
    // The settings for this kind of flight switch the terrain on again, whatever was saved before.
    view.applyOptimizedSettings(IPanel::VFR);
    draw();
    EXPECT_NEAR(findTop(550, isWater), 201, 1);
}

TEST_F(View, ShowsTrafficBeamsAndRouteWhereTheyAre) {
    Traffic_Data& traffic = flight.sensor->add(Traffic_Data());
    TrafficElement& target = traffic.targets[1];
    context.sensorManager->setFallbackSeaLevelPressure(standardPressure);  // else it has no figure
    const auto put = [&](double east, double north, double altitude) {
        target.longitude = at(east, north).longitude;
        target.latitude = at(east, north).latitude;
        // The records hold whole feet, so 1500 m becomes 4921 ft; the error of less than a foot is
        // far below a pixel here.
        target.altitude = int(altitude / metresPerFoot);
        fly(1000);
        return find({420, 80, 500, 195}, isRing);
    };
    const Point ring = put(1000, 2000, 1500).value().getCenter();
    // 1000 m east, 2000 m north and 500 m above the eye: column 443, row 129.
    EXPECT_NEAR(ring.X, 300 + 285.6 / 2, 2);
    EXPECT_NEAR(ring.Y, 200 - 285.6 / 4, 2);
    EXPECT_TRUE(find({420, 90, 470, 113}, isSymbol)) << "its figure, above the ring";
    // This one is 45.6 km away and the next one 47 km, on either side of 25 NM, which are 46.3 km.
    // Both would lie inside the searched area.
    EXPECT_TRUE(put(20000, 41000, 9000));
    EXPECT_FALSE(put(21000, 42000, 9000)) << "beyond 25 NM";
    // All three distances have changed their sign, so a projection that doesn't check the depth
    // would put the ring exactly where the first one was.
    EXPECT_FALSE(put(-1000, -2000, 500)) << "behind";

    // Seen from its right side and climbing, it has its tail at the lower left.
    target.track = 90 + 27;
    target.velocity = 100;
    target.climbRate = 10000;
    put(1000, 2000, 1500);
    EXPECT_TRUE(find({425, 134, 431, 140}, isAny)) << "its tail";
    EXPECT_FALSE(find({425, 115, 429, 123}, isAny));
    // From here on neither target nor put() may be used, as both refer to the erased entry.
    traffic.targets.clear();

    LocGs_Data& localizer = flight.sensor->add(LocGs_Data(true));
    // Equal amplitudes of the two tones mean that the aircraft is on the centre line.
    localizer.amplitude90Hz = localizer.amplitude150Hz = 0.5f;
    fly(1000);
    const auto isCyan = [](SColor c) { return c.getRed() < 40 && c.getGreen() > 150; };
    EXPECT_NEAR(find({200, 110, 400, 111}, isCyan).value().getCenter().X, 279, 1);
    flight.sensor->warnings[ISensorData::LOCALIZER] = ISensor::WRONG;
    fly(1000);
    EXPECT_FALSE(find({200, 110, 400, 111}, isCyan)) << "the needle of a lost source";
    localizer.amplitude90Hz = localizer.amplitude150Hz = 0;

    // First the tunnel, then the procedure manager's boxes: both lead to the right.
    ProcedureManager& plan = *context.procedureManager;
    fly(1000, 90);
    ASSERT_TRUE(flyDirectTo(plan, at(20000, 0)));
    for (int round = 0; round < 2; ++round) {
        // The route leads east and the nose points to 60 degrees, so far boxes gather at 300 +
        // 285.6 * tan(30) = 465. The boxes meant here are at 1000 and 1264 m in the first round,
        // at 800 and 1064 m in the second, hence the two sets of places.
        fly(1000, 60, 0, 0, at(round == 0 ? 700 : 500, 0));  // 300 m before one
        EXPECT_NEAR(find({420, 170, 520, 230}, isMagenta).value().getCenter().X, 466, 2) << round;
        fly(1000, 60, 0, 0, at(round == 0 ? 1244 : 1044, 0));  // 20 m before one
        EXPECT_FALSE(find({300, 0, 420, 400}, isMagenta)) << "up close it would hide what is ahead";
        while (plan.getActiveMesh()->getMeshBuffer(0)->getIndexCount() == 0) plan.Update(false);
        // The view is told of the exchange only after the loop above has given the mesh some
        // indices; from then on the procedure manager's boxes stand in for the tunnel.
        view.OnProcedureMeshExchanged();
    }
    plan.edit(&FlightPlan::deleteCurrentProcedure);
    draw();
    EXPECT_FALSE(find({420, 170, 520, 230}, isMagenta));
}

TEST_F(View, HidesNobodyAtTheOwnHeight) {
    context.sensorManager->setFallbackSeaLevelPressure(standardPressure);
    auto& targets = flight.sensor->add(Traffic_Data()).targets;
    const auto put = [&](std::uint32_t address, double east, double north, double altitude) {
        targets[address] = {.longitude = at(east, north).longitude,
                            .latitude = at(east, north).latitude,
                            .altitude = static_cast<std::int32_t>(altitude / metresPerFoot),
                            .name = ""};
    };
    const core::recti area(200, 160, 260, 190);
    put(5, -500, 2000, 1010);
    const std::vector<Point> figure = listWhitePixels(area);
    EXPECT_GT(figure.size(), 10U);
    // One address below and one above 5, so that the result can't depend on the order in which the
    // targets are gone through.
    for (const std::uint32_t other : {1, 9}) {
        // 175 m above the eye at 2000 m is row 175, in the midst of the area where the first
        // target's figure stands.
        put(other, -500, 2000, 1175);  // its ring lies there
        EXPECT_TRUE(includes(listWhitePixels(area), figure)) << other;
        targets.erase(other);
    }

    const Point inMessage(400, 405);
    const auto isCovered = [&] {
        // The frame is put together by hand, because the message has to be set before the view is
        // rendered and drawn after it.
        panels.setMessage(this, L"TRAFFIC WARNING:", PanelManager::RED, -1);
        engine::beginFrame(window.driver, 0xff000000);
        view.render(panel);
        panels.RenderAfterGUI();
        window.driver.endScene();
        return panels.isGUICovered(inMessage);
    };
    EXPECT_TRUE(isCovered());
    // The projection solved for the altitude: straight ahead at 500 m, the target gets the row of
    // the message, which then has to give way.
    put(5, 0, 500, 1000 - 500 * (inMessage.Y - panel.getCenter().Y) / 285.6);
    EXPECT_FALSE(isCovered());
}

TEST_F(View, ShowsTheOwnSpeedAndAltitudeAndWhoeverIsBehindThem) {
    context.sensorManager->setFallbackSeaLevelPressure(standardPressure);
    parts.setup.renderSpeedBar = parts.setup.renderAltBar = true;
    flight.measure(GroundSpeed_Data(100, 0));
    TrafficElement& target = flight.sensor->add(Traffic_Data()).targets[1];
    for (const core::recti& box : {core::recti(86, 190, 150, 210), {428, 190, 492, 210}}) {
        // Without its place the target is out of the picture, so the list holds the bar's figures
        // alone and not the ring left from the box before.
        target = {.name = ""};
        const std::vector<Point> figures = listWhitePixels(box);
        EXPECT_GT(figures.size(), 50U);
        for (int x = box.UpperLeftCorner.X; x < box.LowerRightCorner.X; x += 8) {
            // Solved for the distance east, so that the ring gets column x: 86 needs 1499 m to the
            // west. At the eye's own height it lies in row 200, the middle of the box.
            const ChartPosition position = at(2000 * (x - 300) / 285.6, 2000);
            target.longitude = position.longitude;
            target.latitude = position.latitude;
            target.altitude = static_cast<std::int32_t>(1000 / metresPerFoot);
            EXPECT_TRUE(includes(listWhitePixels(box), figures)) << x;
            EXPECT_TRUE(find(box, isRing)) << x;
        }
    }
}

TEST_F(View, KeepsTheRouteInPlaceUntilItsBoxesAreBuiltAnew) {
    // So far north a degree of longitude shrinks quickly: 13 km further on, it is about 0.6 %
    // narrower, which makes some 70 m over 13 km. From 600 m away, such an error would shift the
    // boxes by more than 30 columns.
    constexpr ChartPosition north{10, 69.9};
    const ChartPosition target = Vector3df642ChartPosition(north, {13000, 0, 13000});
    ProcedureManager& plan = *context.procedureManager;
    fly(1000, 45, 0, 0, north);
    ASSERT_TRUE(flyDirectTo(plan, target));
    while (plan.getActiveMesh()->getMeshBuffer(0)->getIndexCount() == 0) plan.Update(false);
    // The boxes are laid out around the place of departure and aren't built again below, which is
    // the case to be tested.
    ASSERT_EQ(plan.getActiveMeshPosition(), north);
    view.OnProcedureMeshExchanged();

    // On the last stretch, in line with the boxes that are left.
    const double course = calcBearing2(target, north) + 180, radians = course / degreesPerRadian;
    const core::vector3d<double> back(-std::sin(radians), 0, -std::cos(radians));
    fly(1000, course, 0, 0, Vector3df642ChartPosition(target, back * 600));
    const core::recti boxes = find({0, 100, 600, 300}, isMagenta).value();
    EXPECT_NEAR(boxes.getCenter().X, 300, 2);
    // Boxes in line hide behind each other; a skewed row of them would be wider.
    EXPECT_LT(boxes.getWidth(), 80);
}

TEST_F(View, LabelsTheChartFromFarToNear) {
    LabelRenderer renderer;
    // Naming the member in a derived class makes it accessible here, while the pointer formed from
    // it still fits any Context.
    struct Access : Context {
        using Context::chartElementRenderers_;
    };
    IChartElementRenderer*& slot = (context.*&Access::chartElementRenderers_)[IChartElement::OBSTRUCTION];
    IChartElementRenderer* const real = std::exchange(slot, &renderer);
    std::vector<ObstructionElement> obstacles(4);
    // The first and the last share one place, the second is behind them in the same direction, and
    // the third is 23.8 km away on the left.
    const ChartPosition places[] = {at(1000, 2000), at(1100, 2200), at(-11875, 20570), at(1000, 2000)};
    for (int i = 0; i < 4; ++i) {
        obstacles[i].position = places[i];
        obstacles[i].topMslFt = 1000 * (i + 1);
    }
    installChartPackage(home, {obstacles.begin(), obstacles.end()});
    context.chart->reloadPackages();

    fly(500);
    EXPECT_EQ(renderer.drawn, (std::set{0, 1, 2, 3}));
    EXPECT_FALSE(parts.flight.safeAltitude) << "nobody knows the ground";
    const auto getSafeAltitude = [&] {
        double altitude = 0;
        parts.elements.render(parts.area, altitude);
        return altitude;
    };
    // The highest obstacle counts: 4000 ft are 1219.2 m, and with the margin of 61 m this makes
    // 1280.2 m.
    EXPECT_NEAR(getSafeAltitude(), 4000 * metresPerFoot + 61, 0.01);
    EXPECT_FALSE(find({400, 150, 500, 215}, isRed)) << "replaced by one just as far away";

    renderer.refused = 3;
    draw();
    EXPECT_NEAR(getSafeAltitude(), 4000 * metresPerFoot + 61, 0.01) << "also what isn't shown";
    // With the last one refused, the red label is on top of the magenta one behind it, as it is
    // drawn later.
    const core::recti near = find({400, 150, 500, 215}, isRed).value();
    EXPECT_NEAR(near.getCenter().X, 300 + 285.6 / 2, 2);
    EXPECT_NEAR(near.LowerRightCorner.Y, 200 - 5 + 4, 2);
    const auto isFaded = [](SColor c) { return c.getGreen() == 0 && std::abs(int(c.getRed()) - 128) < 6; };
    EXPECT_NEAR(find({100, 100, 170, 160}, isFaded).value().getCenter().Y, 200 - 57 - 10, 2);
    // The renderer is a local object, so the slot must not point to it after the test.
    slot = real;
}

TEST_F(View, ShowsNoZerosOfASourceThatHasHeardNothing) {
    flight.sensor->add(GroundSpeed_Data());
    flight.sensor->add(Heading_Data());
    flight.sensor->add(VerticalSpeed_Data());
    flight.sensor->add(TurnRate_Data());
    flight.sensor->add(Acceleration_Data());
    flight.pass(0.1);
    draw();
    const FlightData& data = parts.flight;
    EXPECT_FALSE(data.groundSpeed || data.hasHeading || data.verticalSpeed || data.turnRate || data.slip);
}

TEST_F(View, IsCrossedOutWhenItNoLongerFollowsTheFlight) {
    const auto isCrossedOut = [&] {
        draw();
        // 20 columns right of the middle and 20 rows above it, where an arm of the cross passes.
        const SColor colour = colourAt({320, 180});
        return colour.getRed() > 200 && colour.getGreen() < 80;
    };
    const Position_Data here(start.longitude, start.latitude, 0);
    flight.sensor->add(Attitude_Data());
    flight.sensor->add(Position_Data());
    EXPECT_TRUE(isCrossedOut()) << "no position yet";
    flight.measure(here);
    EXPECT_TRUE(isCrossedOut()) << "no altitude yet";
    flight.measure(Heading_Data(0, 0));
    flight.measure(Altitude_Data(500, 0));
    EXPECT_FALSE(isCrossedOut()) << "a receiver without gyroscopes";
    fly(500);
    EXPECT_FALSE(isCrossedOut());
    flight.pass(2);
    // The position is fresh again, so only the attitude, now 2 seconds old, can be the cause of
    // the cross.
    flight.measure(here);
    EXPECT_TRUE(isCrossedOut()) << "the attitude has stopped";
    parts.viewpoint.zoomOut();
    EXPECT_TRUE(isCrossedOut()) << "also seen from behind";

    fly(500, 0, 0, 30);
    EXPECT_FALSE(isCrossedOut());
    flight.sensor->warnings[ISensorData::ATTITUDE] = ISensor::WRONG;
    fly(500);
    EXPECT_TRUE(isCrossedOut()) << "the source says so itself";
    // A warning crosses the view out but doesn't discard the orientation. The matrix turns against
    // the bank, hence -30.
    EXPECT_EQ(parts.flight.orientation->elements, createRollMatrix(-30 / degreesPerRadian).elements);
    flight.load();
    draw();
    EXPECT_FALSE(parts.flight.orientation) << "another source knows nothing of it";
}

TEST_F(View, ShowsNothingAsMeasuredThatIsNot) {
    const FlightData& data = parts.flight;
    const auto hasHorizon = [&] { return findTop(550, isSymbol) >= 0; };
    draw();
    EXPECT_EQ(view.getPosition(), (ChartPosition{9.1, 48.52}));
    EXPECT_FALSE(hasHorizon() || data.indicatedAltitude || data.verticalSpeed);

    flight.sensor->add(AirSpeed_Data(0, 0));
    flight.measure(GroundSpeed_Data(80, 0));
    flight.measure(VerticalSpeed_Data(3, 0));
    fly(500);
    EXPECT_TRUE(hasHorizon());
    EXPECT_EQ(data.indicatedAltitude, 500);
    EXPECT_EQ(data.groundSpeed, 80);
    EXPECT_EQ(data.verticalSpeed, 3);
    EXPECT_FALSE(data.airSpeed);

    flight.pass(5);
    draw();
    EXPECT_FALSE(hasHorizon() || data.indicatedAltitude || data.groundSpeed || data.hasHeading);
    // The figures go, yet the eye stays at the last known altitude instead of dropping to zero.
    EXPECT_EQ(view.getAltitude(), 500);
    flight.sensor->records.clear();  // as that of a recording that has ended
    draw();
    EXPECT_FALSE(data.verticalSpeed || data.groundSpeed || data.slip);

    // Neither NaN nor an absurd heading may get into the view: it keeps the last valid place.
    fly(std::nan(""), 1e300, 0, 0, {std::nan(""), 0});
    EXPECT_EQ(view.getPosition(), start);
    EXPECT_FALSE(data.indicatedAltitude);

    parts.viewpoint.zoomOut();
    const auto getModelColour = [&] {
        fly(500);
        const SColor colour = colourAt({300, 200});
        // Three flags make the colour: white as long as all is well, yellow for a doubtful source,
        // red for a wrong one.
        return std::tuple(colour.getRed() > 100, colour.getGreen() > 100, colour.getBlue() > 100);
    };
    EXPECT_EQ(getModelColour(), std::tuple(true, true, true));
    // 20 m seen from 40 m away make 143 columns.
    EXPECT_NEAR(find({150, 180, 450, 220}, isAny).value().getWidth(), 285.6 * 20 / 40, 10) << "the wings";
    flight.sensor->warnings[ISensorData::POSITION] = ISensor::MAYBE_WRONG;
    EXPECT_EQ(getModelColour(), std::tuple(true, true, false));
    // The doubt about the position remains, so this also shows that the worse warning decides.
    flight.sensor->warnings[ISensorData::ATTITUDE] = ISensor::WRONG;
    EXPECT_EQ(getModelColour(), std::tuple(true, false, false));
}
