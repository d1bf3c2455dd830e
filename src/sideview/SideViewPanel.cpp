/*
 * Renders the side view once per frame: it settles the area, places the buttons, and draws either
 * the profile or just the panel's name. The area and scale are stored in a frame that the painter
 * draws by and the input handling later uses to turn fingers into places. The search for airspaces
 * is spread over frames, with a small state telling which notice to lay over the profile.
 */
#include "sideview/SideViewPanel.h"

#include <algorithm>

#include "charts/IChart.h"
#include "charts/IChartElementRenderer.h"
#include "foundation/clock.h"
#include "panels/PanelManager.h"
#include "panels/drawingNotice.h"
#include "procedures/ProcedureManager.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Altitude_Data.h"
#include "shell/Context.h"
#include "sideview/AirspaceFill.h"

using namespace irr;

// The drag needs the painter's marker size, so the painter must stay declared before it: members
// are initialized in the order of their declaration.
SideViewPanel::SideViewPanel(Context& context)
    : context_(context),
      gui_(*context.device->getGUIEnvironment()),
      painter_(context),
      text_(context),
      buttons_(context),
      drag_(context, painter_.getMarkerSize()) {}

void SideViewPanel::OnHideGUI() {
    buttons_.hide();
    drag_.cancel();
    scale_.liftFingers();
}

void SideViewPanel::render(const core::recti& area) {
    // Comes first, as the buttons and the background are laid out in this area.
    frame_.area = wide_ ? widen(area) : area;
    buttons_.update(frame_.area, wide_, isFullScreen(), static_cast<std::uint32_t>(getMilliSecs()));
    drawBackground();

    const ProcedureManager& plan = *context_.procedureManager;
    if (plan.getLastPointCall() && plan.getProcedureCount() > 0) {
        renderProfile(*plan.getLastPointCall());
    } else {
        if (!isFullScreen()) buttons_.hide();  // else they are the way back
        text_.draw(L"SideView", frame_.area, 0xFFFFFFFF);
    }
    context_.panelManager->drawPanelSeperator(frame_.area, {128, 0, 0, 0});
}

/// As wide as the screen. One that is so already grows in height.
core::recti SideViewPanel::widen(core::recti area) const {
    const core::recti free = context_.getPanelArea();
    const int top = area.UpperLeftCorner.Y, bottom = area.LowerRightCorner.Y;
    if (area.getWidth() < free.getWidth()) return {0, top, free.getWidth(), bottom};
    // On a screen 1000 high, an area from 400 to 700 grows to 200 to 900, as far as the free area
    // allows.
    const int more = context_.getScreenHeight() / 5;
    area.UpperLeftCorner.Y = std::max(top - more, free.UpperLeftCorner.Y);
    area.LowerRightCorner.Y = std::min(bottom + more, free.LowerRightCorner.Y);
    return area;
}

bool SideViewPanel::isFullScreen() const { return context_.panelManager->getFullScreenPanel() == this; }

void SideViewPanel::drawBackground() const {
    const bool isDark = context_.getStyle2D() == IChartElementRenderer::Dark;
    const video::SColor top = isDark ? video::SColor(255, 25, 50, 128) : video::SColor(255, 50, 100, 255);
    const video::SColor bottom = isDark ? video::SColor(255, 80, 80, 110) : video::SColor(255, 160, 160, 220);
    gui_.getVideoDriver()->draw2DRectangle(frame_.area, top, top, bottom, bottom);
}

void SideViewPanel::renderProfile(PointCall& call) {
    // Before the painting, so that airspaces found in this slice already show in this frame.
    fillAirspaces(call);

    const auto* const altitude = context_.sensorManager->getDefaultData<Altitude_Data>(ISensorData::ALTITUDE);
    frame_.sampleCount = call.count;
    frame_.bottomAltitude = call.minHeight;
    frame_.altitudeRange = scale_.fit(call, altitude ? std::optional(altitude->altitude) : std::nullopt);
    painter_.draw(call, frame_, drag_.getLastMarker());

    if (fill_ == Fill::Announced) drawWaitNotice();
    if (fill_ == Fill::Running) drawDrawingNotice(context_, text_, frame_.area.getCenter(), &frame_.area);
}

/// A profile that follows one whose search was still running isn't announced.
void SideViewPanel::fillAirspaces(PointCall& call) {
    if (call.isFillingFinished() || !context_.chart) {
        fill_ = Fill::Idle;
        return;
    }
    // Returns without searching, so that this frame can still show the notice. The next call finds
    // the state Announced and goes on to the long step.
    if (!call.isFilled() && fill_ == Fill::Idle) {
        fill_ = Fill::Announced;
        return;
    }
    const PanelManager& panels = *context_.panelManager;
    // Lives for one frame only, so nothing that the next slice needs may be kept in it alone.
    AirspaceFill fill(
        *context_.chart, [&panels](const std::string& name) { return panels.isIrrelevantAirspace(name); },
        call);
    if (!call.isFilled()) fill.prepareAirspaceFill();
    constexpr double sliceSecs = 0.03;
    // True means that the search is through. A search of 0.1 seconds thus takes about four frames,
    // and the panel stays usable in between.
    fill_ = fill.continueAirspaceFill(sliceSecs) ? Fill::Idle : Fill::Running;
    // Makes the next frame leave at the top instead of searching again.
    if (fill_ == Fill::Idle) call.finishAirspaceFill();
}

void SideViewPanel::drawWaitNotice() {
    const int width = context_.getScreenWidth(), height = context_.getScreenHeight();
    // The middle half of the whole screen, not of the panel: 250 to 750 on a width of 1000.
    const core::recti box(width / 4, height / 4, width - width / 4, height - height / 4);
    gui_.getVideoDriver()->draw2DRectangle({160, 0, 0, 0}, box);
    text_.draw(L"Please wait...", box, 0xFFFFFFFF);
}
