/*
 * Gives renderer tests a map as large as the window and one way to draw, query and measure a
 * single element on it. A test sets the zoom, builds an element from window points, draws it and
 * then looks at pixels or label boxes. Drawing and sketching both begin a fresh picture, while the
 * queued and hit queries ask the renderer without drawing. Window points are converted under the
 * view of that moment, so zoom before building an element that must cover given pixels.
 */
#pragma once

#include <gmock/gmock.h>

#include <thread>

#include "charts/IChartElementRenderer.h"
#include "charts/elements/AirportElement.h"
#include "charts/elements/AirspaceElement.h"
#include "graphics/drawing/Drawer2D.h"
#include "map2d/Map2D.h"
#include "map2d/MapParts.h"
#include "map2d/view/pixels.h"
#include "procedures/flyDirectTo.h"
#include "support/RunningProgram.h"

/// A map that fills the window, on which the program's renderers draw one element at a time on white.
class Easel : public RunningProgram {
protected:
    using Point = irr::core::vector2di;
    static constexpr irr::u32 paper = 0xffffffff;
    // Elements are drawn, queried and hit under this id, so flying to it makes whatever is on the
    // easel the route's target.
    static constexpr int anyId = 7;
    static inline const Point middle{400, 240};

    Easel() {
        view.position = {11, 49};
        context.setStyle2D(IChartElementRenderer::Dark);
        zoomTo(0.1);
    }

    void zoomTo(double zoomMeasure) {
        // The area must be current before it is compared, since position or mode may have changed.
        // Zoom goes by the root because area shrinks with its square: four times the wanted
        // measure doubles the zoom.
        view.recalculate();
        view.zoom *= std::sqrt(view.currentDegAreaOverScreenArea() / zoomMeasure);
        view.recalculate();
    }
    ChartPosition at(Point point) { return view.getProjection().unproject(toFloat(point)); }

    void flyTo(int id) { flyDirectTo(*context.procedureManager, context.chart, id); }

    IChartElementRenderer& rendererOf(const IChartElement& element) {
        return *context.getChartElementRenderer(element.getType());
    }
    static ElementInfo infoOf(const IChartElement& element) {
        ElementInfo info{};
        element.writeStaticData(info);
        return info;
    }
    bool isQueued(const IChartElement& element, int id = anyId) {
        // Judges by the static data alone, so it may let through an element that is then not
        // drawn.
        return rendererOf(element).isPotentiallyRenderable(id, map, infoOf(element));
    }
    bool isHit(const IChartElement& element, Point point = middle) {
        return rendererOf(element).isMouseOver2D(map, element, anyId, point);
    }

    /// Begins a new picture.
    void clear() {
        engine::beginFrame(window.driver, paper);
        map.getParts().labels.clear();
        map.getParts().chart.getPass().beginPicture();
        // Renderers keep state within a picture, so each type is told that a new one begins.
        // Calling render2D again without this counts as another tile of the same picture.
        for (int type = 0; type < IChartElement::typeCount; ++type)
            context.getChartElementRenderer(type)->OnPreRender2D();
    }
    void draw(const IChartElement& element, bool selected = false) {
        clear();
        rendererOf(element).render2D(element, map, anyId, false, selected);
    }
    void sketch(const IChartElement& element, const irr::core::recti& area) {
        clear();
        rendererOf(element).renderSketch(element, area);
    }

    irr::video::SColor colourAt(Point point) { return window.pixel(point.X, point.Y); }
    /// Whether any pixel up to `reach` away is drawn on.
    bool isInked(Point point, int reach = 0) {
        // A reach of 3 searches a square of 7 by 7 pixels.
        for (int y = -reach; y <= reach; ++y)
            for (int x = -reach; x <= reach; ++x)
                if (!isNear(colourAt(point + Point(x, y)), paper)) return true;
        return false;
    }
    void solveLabels() {
        do {
            map.getParts().labels.render();
            std::this_thread::yield();
        } while (!map.getParts().labels.isSolved());
    }
    const std::deque<RGDContent>& labels() { return map.getParts().labels.getBoxes(); }

    /// An outline through points of the window.
    template <class Element>
    Element outline(const std::vector<Point>& points) {
        Element element;
        for (const Point& point : points) element.vertices.push_back(at(point));
        element.recalculateBoundingBox();
        return element;
    }
    static std::vector<Point> box(int left, int top, int right, int bottom) {
        return {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
    }
    /// In the middle of the map, with runways towards the east.
    AirportElement airportWith(const std::vector<int>& lengthsFt) {
        AirportElement airport;
        airport.position = at(middle);
        for (const int length : lengthsFt) {
            Runway& runway = airport.runways.emplace_back();
            runway.surface = Runway::SOLID;
            runway.directionDeg = 90;
            runway.lengthFt = length;
        }
        // The sketch is derived from the runways, so it comes after them, and again whenever a
        // test changes their number.
        airport.rebuildSketch();
        return airport;
    }

    // Declared before the two references below, which point into it and are initialised in this
    // order.
    Map2D map{context, MapSetup{}};
    MapOptions& options = map.getParts().scene.options;
    MapView& view = map.getParts().scene.view;
};
