/*
 * Paints the feedback for a leg that is being dragged, reading the state of a LegDrag without
 * changing it. Once a frame, render() looks up the leg and, on a north up map, works from the
 * bottom up: the highlight of a snapped element, the trash, the rubber lines to the neighbouring
 * points, the title, and last the knob at the dragged point, so that nothing hides it.
 */
#include "map2d/route/LegDragOverlay.h"

#include <algorithm>

#include "charts/IChartElementRenderer.h"
#include "foundation/clock.h"
#include "graphics/engine.h"
#include "map2d/Map2D.h"
#include "procedures/IProcedure.h"
#include "shell/Context.h"

using namespace irr;

constexpr u32 dragBgColor = 0xf5ffb366;
constexpr u32 rubberColour = 0xffff0000;

LegDragOverlay::LegDragOverlay(const MapScene& scene, const LegDrag& drag)
    : scene_(scene),
      drag_(drag),
      text_(scene.context),
      line_(scene.getPicture("line")),
      trash_(scene.getPicture("garbage")),
      knob_(scene.getPicture("procnob")),
      dragSymbol_(scene.getPicture("drag")) {}

void LegDragOverlay::render() {
    // Asked for anew in each frame and not stored, because the plan may delete the leg between two
    // frames.
    const IProcedure* const leg = drag_.getProcedure();
    if (!leg || scene_.view.mode != MapView::Mode::NorthUp) return;
    const engine::ViewportScope viewport(scene_.driver, scene_.view.getPanel());
    if (!viewport) return;

    const bool snapped = drag_.getSnapElement() != noChartElement;
    if (snapped) scene_.highlight(drag_.getSnapElement());
    drawTrash();
    drawRubberLine(leg->getStartPosition());
    if (const IProcedure* onward = drag_.getOnwardLeg()) drawRubberLine(onward->getFinalPosition());
    if (snapped) drawTitle();

    scene_.drawCentred(knob_, drag_.getPoint(), {scene_.sizes.knob, scene_.sizes.knob});
    const float side = 1.5f * static_cast<float>(scene_.context.getRecommendedButtonHeight());
    scene_.drawCentred(dragSymbol_, drag_.getPoint(), {side, side}, 0, scene_.getStyle().overlay);
}

// Over the trash, green and blue drop to 0, which turns the picture red; elsewhere the three
// channels are equal and only the brightness changes.
void LegDragOverlay::drawTrash() const {
    const auto level = static_cast<u32>(250 + blink() * 5);
    const u32 others = drag_.isOverTrash() ? 0 : level;
    scene_.drawStretched(trash_, drag_.getTrash(), {255, level, others, others});
}

void LegDragOverlay::drawRubberLine(ChartPosition to) const {
    // A measure of 800 gives 6 pixels. One of 200 gives 1.5, cut to 1, which the lower limit
    // raises to 2.
    const int width = std::max(static_cast<int>(scene_.sizes.measure * 0.0075), 2);
    const core::vector2df end = scene_.view.getProjection().projectTowards(to, drag_.getPosition());
    scene_.map.drawLine({end, drag_.getPoint()}, line_, rubberColour, 0.5f, width, false);
}

void LegDragOverlay::drawTitle() {
    const MapScene::Drawable target = scene_.load(drag_.getSnapElement());
    if (!target) return;
    const std::wstring title =
        target.renderer->getTitles(*target.element, *scene_.context.unitConverter).title;
    const core::recti bar(0, 0, scene_.view.getWidth(), text_.measure(title.c_str()).Height);
    scene_.fill(bar, dragBgColor);
    text_.drawInViewport(title.c_str(), bar, {});
}
