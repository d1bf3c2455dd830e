#include "view3d/ViewParts.h"

#include "map2d/mapSecs.h"
#include "shell/Context.h"
#include "shell/IScreen.h"
#include "view3d/overlay/ViewSheet.h"
#include "view3d/overlay/cockpitSymbols.h"
#include "view3d/overlay/indicators.h"

using namespace irr;

ViewParts::ViewParts(Context& context, Map3D& view, const ViewSetup& setup)
    : context(context),
      screen(context.getScreenWidth(), context.getScreenHeight()),
      setup(setup),
      configured(setup.options),
      area(ViewArea::around(flight.position, setup.viewRange)),
      elements(context, view),
      controls(context, view, viewpoint) {
    line.reserve(64);
}

/// All that hides each other.
static void renderLand(ViewParts& parts, double nowSecs) {
    constexpr double terrainClearance = 110;  // metres
    FlightData& flight = parts.flight;
    if (parts.setup.options.terrain) parts.ground.render(flight, nowSecs);

    const std::optional<double> highestGround = parts.ground.getMaxElevation();
    double safeAltitude = highestGround.value_or(0) + terrainClearance;
    parts.labels.clear();
    parts.elements.render(parts.area, safeAltitude);
    flight.safeAltitude = highestGround && flight.hasPosition ? std::optional(safeAltitude) : std::nullopt;
    {
        const ViewCanvas::Batch batch(parts.canvas);
        parts.labels.draw(parts.canvas, parts.camera, flight.position);
    }
    parts.route.render(flight);
}

static void renderScene(ViewParts& parts, const ViewSheet& sheet, double nowSecs) {
    video::IVideoDriver& driver = *parts.context.device->getVideoDriver();
    const ViewCamera::Use camera(parts.camera);
    parts.sky.render(parts.camera.getAircraftPlace());
    driver.setAllowZWriteOnTransparent(true);  // the terrain's material blends
    renderLand(parts, nowSecs);
    driver.setAllowZWriteOnTransparent(false);

    driver.clearZBuffer();
    const bool isChasing = parts.viewpoint.getMode() == Viewpoint::Mode::Chase;
    parts.traffic.render(parts.flight, parts.camera);
    {
        const ViewCanvas::Batch batch(parts.canvas);
        if (!isChasing)
            drawCockpitSymbols(sheet, parts.camera, std::sqrt(parts.screen.getArea()),
                               parts.trackBar.getCovered());
    }
    if (isChasing) parts.aircraft.render(parts.flight, parts.camera.getAircraftPlace());
    parts.sky.switchLightOff();
}

/// Messages stand in the middle of the screen. The bar is in pixels of the window.
static void keepMessagesOff(const Context& context, const core::recti& bar) {
    const int middle = context.getScreenWidth() / 2;
    if (!context.isPortrait() && bar.UpperLeftCorner.X < middle && middle < bar.LowerRightCorner.X)
        context.screen->updateNonMessageYArea(bar.UpperLeftCorner.Y, bar.LowerRightCorner.Y);
}

static void drawIndicators(ViewParts& parts, const ViewSheet& sheet, core::vector2di origin, double nowSecs) {
    const ViewSetup& setup = parts.setup;
    const ViewCanvas::Batch batch(parts.canvas);
    if (parts.flight.isFrozen) drawFailureCross(sheet);
    if (setup.renderSpeedBar) drawSpeedBar(sheet);
    if (setup.renderBank) drawBankIndicator(sheet);
    if (setup.renderTrackBar) keepMessagesOff(parts.context, parts.trackBar.draw(sheet, nowSecs) + origin);
    if (setup.renderAltBar) drawAltitudeBar(sheet);
    if (setup.renderVSpeedBar) drawVerticalSpeedBar(sheet);
    if (setup.renderSpeedBar) drawAngleOfAttack(sheet);
    if (setup.options.renderTrueMagHeading) drawHeadingText(sheet);
}

static void drawValues(const ViewSheet& sheet, ValuePart part) {
    if (sheet.setup.renderSpeedBar) drawSpeedValue(sheet, part);
    if (sheet.setup.renderAltBar) drawAltitudeValue(sheet, part);
}

/// Whoever stays behind a tape is on a collision course. Neither he nor the own speed and altitude hide the
/// other.
static void drawTraffic(ViewParts& parts, const ViewSheet& sheet) {
    if (!parts.traffic.isAnyoneInSight()) return;
    const ViewCanvas::Batch batch(parts.canvas);
    parts.traffic.drawMarks(sheet);
    drawValues(sheet, ValuePart::Box);
    parts.traffic.drawNearRings(sheet);
    drawValues(sheet, ValuePart::Figures);
}

void renderFrame(ViewParts& parts, const core::recti& panel) {
    video::IVideoDriver& driver = *parts.context.device->getVideoDriver();
    driver.draw2DRectangle(parts.setup.backgroundColor, panel);
    const engine::ViewportScope viewport(driver, panel);
    if (!viewport) return;

    const double nowSecs = mapSecs();
    parts.reader.update();
    parts.area = ViewArea::around(parts.flight.position, parts.setup.viewRange);
    parts.camera.place(parts.viewpoint, parts.flight, viewport.area.getSize());
    parts.canvas.fitFontTo(viewport.area.getSize());
    const ViewSheet sheet(parts.canvas, viewport.area.getSize(), parts.screen.Height, parts.setup,
                          parts.flight, *parts.context.unitConverter, parts.line);
    renderScene(parts, sheet, nowSecs);
    drawIndicators(parts, sheet, viewport.area.UpperLeftCorner, nowSecs);
    drawTraffic(parts, sheet);
}
