/*
 * Runs two maps under a clock and sensors that the test controls, so that what a frame draws can
 * be foretold. The constructor points mapSecs at testSecs, registers the recording renderer and
 * the panel factory, feeds a position and a height, and then loads the maps. Loading writes the
 * settings into the configuration, from which the panels create their maps through the factory,
 * which keeps raw pointers to them. Tests then feed the sensors, let time pass, and read pixels or
 * the renderer's notes. The renderer moves the same clock, so its calls can make drawing seem
 * slow.
 */
#pragma once

#include <thread>

#include "charts/IChart.h"
#include "charts/IChartElementRenderer.h"
#include "charts/elements/WaypointElement.h"
#include "foundation/text/utf8.h"
#include "graphics/drawing/Drawer2D.h"
#include "map2d/Map2D.h"
#include "map2d/MapParts.h"
#include "map2d/mapSecs.h"
#include "map2d/view/pixels.h"
#include "panels/instruments/Flight.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "support/RunningProgram.h"
#include "support/chartPackages.h"

// Seconds on the maps' clock. It stands still unless wait() or a call of the renderer moves it, so
// a plain frame() takes no time.
inline double testSecs = 0;

/// Draws waypoints as blue squares, and notes what it is asked. One whose name begins with 'H' is shown only
/// with the option `heliports`; a digit at the end of the name is its priority.
struct SpotRenderer : IChartElementRenderer {
    static constexpr irr::u32 blue = 0xff0000ff, orange = 0xffff8000;

    std::vector<std::string> calls;
    // Added to the clock by note() and getPriority(), as if the element had taken that long to
    // load, draw or label.
    double secsPerCall = 0;
    bool withLabels = false;
    bool minds500Metres = false;  // looks different above and below
    // Must be set before the first render2D(), which draws through it.
    Context* context = nullptr;

    // The cast holds because the renderer is registered for waypoints alone.
    static const std::string& nameOf(const IChartElement& element) {
        return static_cast<const WaypointElement&>(element).identifier;
    }
    static bool isShown(const IChartElement& element, Map2D& map) {
        return nameOf(element)[0] != 'H' || map.getOptions().heliports;
    }
    // The hooks for a picture's start, its end and its priorities write to `calls` directly, so
    // they cost no time.
    void note(const std::string& call) {
        calls.push_back(call);
        testSecs += secsPerCall;
    }

    void OnPreRTTRender2D() override { calls.push_back("picture"); }
    void OnPostRender2D() override { calls.push_back("end"); }
    void OnPostPriority2D(Map2D&, int priority) override { calls.push_back(std::to_string(priority)); }
    bool isPotentiallyRenderable(int, Map2D&, const ElementInfo& info) override {
        return readKindInfo(info) & WaypointElement::publicBit;
    }
    // Costs time, unlike getSelectPriority(), from which it takes its result. Loading an element
    // thus counts as work too.
    int getPriority(const IChartElement& element) override {
        testSecs += secsPerCall;
        return getSelectPriority(element);
    }
    // "B2" gives 2 and "ALPHA" gives 0. The name must not be empty, since its last character is
    // read.
    int getSelectPriority(const IChartElement& element) override {
        return std::isdigit(nameOf(element).back()) ? nameOf(element).back() - '0' : 0;
    }
    void render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) override {
        if (!isShown(element, map)) return;
        // Drawing a selected spot leaves no note and costs no time, so a selection doesn't disturb
        // the expected calls.
        if (!selected) note(nameOf(element));
        context->drawer->setColor(selected ? orange : blue);
        map.drawSingleMapElement(context->getPicture("media/white.png"), element.getPosition(), grid, 0.25f);
        // The drawer keeps its colour, so white is set again lest whatever comes next be tinted.
        context->drawer->setColor(0xffffffff);
        if (withLabels && !map.handleOneTimeRenderLock(id, selected))
            map.addRGDText(convertUtf8ToWString(nameOf(element)), {element.getPosition(), 0, 10, 10},
                           {.backgroundColor = 0xff600060, .scale = 0.7f, .withBackground = true});
    }
    void render2DText(const IChartElement& element, Map2D&, int, bool, bool) override {
        note("text " + nameOf(element));
    }
    // The line runs from the spot to itself, which leaves its distance from the point as the test.
    // A hidden spot can't be hit.
    bool isMouseOver2D(Map2D& map, const IChartElement& element, int, irr::core::vector2di point) override {
        const irr::core::vector2df spot = map.calcScreenCoordinatesf32(element.getPosition(), false);
        return isShown(element, map) && map.isMouseOverLine({spot, spot}, point);
    }
    bool may2DMapPotentiallyChange(Map2D&, const ElementInfo&, double, double) override {
        return minds500Metres;
    }
    // True if exactly one of the two heights is above 500 m: from 490 to 570 it is, from 540 to
    // 700 it isn't. 500 itself counts as below.
    bool will2DMapChange(Map2D&, const IChartElement&, double from, double to) override {
        return (from > 500) != (to > 500);
    }
    bool isPotentiallyRenderable3D(int, Map3D&, const ElementInfo&) override { return false; }
    void render3D(const IChartElement&, Map3D&, int) override {}
};

/// The program with one map on each of two pages, in a flight and at a time that the test moves on. Points
/// are pixels of the first map's panel.
class MapProgram : public RunningProgram {
protected:
    using Point = irr::core::vector2di;
    using Mode = MapView::Mode;
    static constexpr ChartPosition start{11.2, 49.3};

    // The order matters: the clock is replaced before a map can read it, and the renderer, the
    // factory and the first measurements are in place before loadMaps() draws.
    explicit MapProgram(irr::core::dimension2du size = {800, 480}) : RunningProgram(size) {
        testSecs = 100;
        mapSecs = [] { return testSecs; };
        // The using-declaration makes a protected member of Context accessible here. A pointer to
        // it still has the type of a member of Context, so it can be applied to `context` itself.
        struct Access : Context {
            using Context::chartElementRenderers_;
        };
        spots.context = &context;
        (context.*&Access::chartElementRenderers_)[IChartElement::WAYPOINT] = &spots;
        panels.addPanelFactory(factoryIndex, std::make_unique<Factory>(*this));
        flyTo(start);
        flight.measure(Altitude_Data(300, 0));
        loadMaps();
    }
    // mapSecs outlives the test, so it gets the real clock back.
    ~MapProgram() override { mapSecs = getSecs; }

    /// With `setup`, but for its options, which go through the configuration.
    void loadMaps() {
        IniFile ini(context.getPath("data/config.ini"));
        ini.set("", "PanelCount", "2");
        for (const std::string page : {"0", "1"}) {
            // Removed first, so that no key from an earlier load remains beside the new ones.
            ini.removeSection("P" + page);
            ini.setFromString("[P" + page +
                              "]\nFactoryName = 2D-Map\nFactoryIndex = " + std::to_string(factoryIndex) +
                              "\nPage = " + page + "\nPortrait = " + (context.isPortrait() ? "1" : "0") +
                              "\nViewPortSX = 0.05\nViewPortSY = 0.05\nViewPortTX = 1\nViewPortTY = 1\n");
            setup.options.write(ini, "P" + page);
        }
        // Sections from P2 upwards would be further panels. The loop ends at the first number that
        // is missing.
        for (int i = 2; ini.isSectionAvailable("P" + std::to_string(i)); ++i)
            ini.removeSection("P" + std::to_string(i));
        ASSERT_TRUE(ini.save(context.getPath("data/config.ini")));
        // Here the factory creates the maps and fills maps_. A reference got from map() or view()
        // before must be fetched anew.
        panels.OnScreenChanged(ini);
        settle();
    }

    Map2D& map() { return *maps_[0]; }
    Map2D& otherMap() { return *maps_[1]; }
    MapParts& parts() { return map().getParts(); }
    MapView& view() { return parts().scene.view; }

    void flyTo(ChartPosition position, double track = 0) {
        flight.measure(Position_Data(position.longitude, position.latitude, 0));
        flight.measure(Heading_Data(track, 0));
    }

    /// They get the ids 0, 1, 2 and so on. The renderer refuses one called "unpublished" before it is loaded.
    void installSpots(const std::vector<std::pair<std::string, ChartPosition>>& places) {
        std::vector<WaypointElement> waypoints(places.size());
        for (std::size_t i = 0; i < places.size(); ++i) {
            std::tie(waypoints[i].identifier, waypoints[i].position) = places[i];
            waypoints[i].isPublic = places[i].first != "unpublished";
        }
        installChartPackage(home, {waypoints.begin(), waypoints.end()});
        context.chart->reloadPackages();
        // Goes through the panels, so the map on the other page hears of it too.
        panels.OnChartChanged();
        settle();
    }

    void wait(double secs) {
        testSecs += secs;
        frame();
    }
    /// Until the chart is drawn.
    void settle() {
        // One long step first, for changes that a map lets rest before it draws. Then come short
        // frames until the chart is complete, at most 1000 of them, or 40 s on the test's clock.
        wait(0.4);
        for (int i = 0; i < 1000 && (parts().chart.isRestartRequested() || !parts().chart.isComplete()); ++i)
            wait(0.04);
    }
    // The clock stands still while it waits: the frames only look whether the labels are solved,
    // and yielding gives other threads real time to do it.
    void solveLabels() {
        for (settle(); !parts().labels.isSolved(); frame()) std::this_thread::yield();
    }

    Point middle() { return {view().getWidth() / 2, view().getHeight() / 2}; }
    Point inWindow(Point point) { return point + view().getPanel().UpperLeftCorner; }
    Point pointOf(ChartPosition position) { return roundToPixel(view().getSeenPoint(position)); }
    // Undoes pointOf() but for its rounding: first the turn of the view is taken back, then the
    // projection.
    ChartPosition positionAt(Point point) {
        return view().getProjection().unproject(view().turnBack(toFloat(point)));
    }
    // Reads what the last frame left in the window, so a change needs a frame before it shows
    // here.
    irr::video::SColor colourAt(Point point) { return window.pixel(inWindow(point).X, inWindow(point).Y); }
    Point compass() { return {20, view().getHeight() - 20}; }

    void tapMap(Point point) { tap(inWindow(point)); }
    // Each pause draws a frame, so the map sees the press, the move and the rest as separate
    // moments. `restSecs` is how long the finger lies still before it is lifted.
    void drag(Point from, Point to, double restSecs = 0.2) {
        press(inWindow(from));
        wait(0.1);
        move(inWindow(to));
        wait(restSecs);
        lift(inWindow(to));
        frame();
    }
    void finger(int number, engine::Touch::Kind kind, Point point) {
        panels.processEvent(engine::touchEvent({irr::u8(number), kind, inWindow(point)}));
    }

    /// For looking at: into the folder that AURILON_PICTURES names, if any.
    void keepPicture(const std::string& name) {
        if (const char* folder = std::getenv("AURILON_PICTURES")) window.save(folder + ("/" + name) + ".png");
    }

    // Changes take effect with the next loadMaps(), as maps get their setup when they are created.
    MapSetup setup;
    SpotRenderer spots;
    Flight flight{*context.sensorManager};

private:
    static constexpr unsigned factoryIndex = 40;

    struct Factory : IPanelFactory {
        explicit Factory(MapProgram& test) : IPanelFactory(test.context), test(test), next(test.setup) {}
        std::string getName() const override { return Map2D::name; }
        bool setup(IniFile&, const std::string&) override { return false; }
        void renderPreview(const irr::core::recti&) override {}
        void loadSetupFromIni(const IniFile& ini, const std::string& section) override {
            // `next` and `page` carry the settings from here to createPanel(), so this must run
            // first for each panel. The options come from the file, the rest from the test.
            next = test.setup;
            next.options = MapOptions::read(ini, section);
            page = section == "P0" ? 0 : 1;
        }
        std::unique_ptr<IPanel> createPanel() override {
            auto map = std::make_unique<Map2D>(context_, next);
            // The caller gets the ownership, and the test keeps a plain pointer that is good for
            // as long as the panel lives.
            test.maps_[page] = map.get();
            return map;
        }

        MapProgram& test;
        MapSetup next;
        int page = 0;
    };

    std::array<Map2D*, 2> maps_{};
};
