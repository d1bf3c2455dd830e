#include "map2d/route/LegDrag.h"

#include <algorithm>
#include <cstdio>
#include <optional>

#include "charts/IChart.h"
#include "charts/IChartElementRenderer.h"
#include "map2d/route/legs.h"
#include "map2d/view/pixels.h"
#include "procedures/IProcedureFactory.h"
#include "procedures/direct/DirectProcedure.h"
#include "shell/Context.h"

using namespace irr;

constexpr double snapSearchNm = 5;
constexpr double shortestLegNm = 0.01;

/// The first of the legs whose place, if it has one, is nearest to the point and within a knob's size.
template <class PlaceOf>
static IProcedure* findNearest(const MapScene& scene, core::vector2df point, PlaceOf placeOf) {
    IProcedure* nearest = nullptr;
    float least = scene.sizes.knob;
    for (const auto& leg : getRemainingLegs(*scene.context.procedureManager)) {
        const std::optional<ChartPosition> place = placeOf(*leg);
        if (!place) continue;
        const float distance = scene.view.getProjection().project(*place).getDistanceFrom(point);
        if (distance < least) {
            least = distance;
            nearest = leg.get();
        }
    }
    return nearest;
}

IProcedure* LegDrag::getDraggableProcedure(core::vector2df point) const {
    return findNearest(scene_, point, [&](const IProcedure& leg) {
        const ChartPosition end = leg.getLocationPosition();
        const bool hasKnob =
            leg.isDraggable() && scene_.view.getProjection().getExtendedBounds().contains(end);
        return hasKnob ? std::optional(end) : std::nullopt;
    });
}

IProcedure* LegDrag::getClosestProcedure(core::vector2df point) const {
    const ChartPosition position = scene_.view.getProjection().unproject(point);
    return findNearest(scene_, point, [&](const IProcedure& leg) {
        const auto closest = leg.findAhead(position, scene_.getAltitude());
        return closest ? std::optional(closest->position) : std::nullopt;
    });
}

bool LegDrag::pick(core::vector2df point) {
    picked_ = nullptr;
    if (!scene_.context.procedureManager || !scene_.options.succeedingProcedures) return false;
    picked_ = getDraggableProcedure(point);
    existingLeg_ = picked_ != nullptr;
    if (!picked_) picked_ = getClosestProcedure(point);
    if (!picked_) return false;
    std::puts(existingLeg_ ? "existing proc dragging" : "new proc dragging");
    moveTo(point);
    return true;
}

IProcedure* LegDrag::getProcedure() const {
    const ProcedureManager* const plan = scene_.context.procedureManager;
    return scene_.isFingerOn(MapFinger::Leg) && plan && plan->contains(picked_) ? picked_ : nullptr;
}

const IProcedure* LegDrag::getOnwardLeg() const {
    const IProcedure* const dragged = getProcedure();
    if (!dragged || !existingLeg_) return dragged;
    const auto& legs = scene_.context.procedureManager->getProcedures();
    const auto next = std::next(std::ranges::find(legs, dragged, [](const auto& leg) { return leg.get(); }));
    return next == legs.end() ? nullptr : next->get();
}

void LegDrag::moveTo(core::vector2df point) {
    point_ = point;
    determineDragPosAndSnap();
}

/// Only to what is shown: the renderers hit nothing else.
void LegDrag::determineDragPosAndSnap() {
    const Projection& projection = scene_.view.getProjection();
    const core::vector2df finger = point_;
    position_ = projection.unproject(finger);
    snapElement_ = noChartElement;
    IChart* const chart = scene_.context.chart;
    const IProcedureFactory* const direct =
        scene_.context.procedureManager->findProcedureFactorybyType(IProcedure::TYPE_DIRECT);
    if (!chart || !direct) return;

    auto least = static_cast<float>(scene_.view.getWidth() + scene_.view.getHeight());
    for (const int id : chart->findChartElementsInVicinity(position_, snapSearchNm, false, false)) {
        const MapScene::Drawable drawable = scene_.load(id);
        if (!drawable || !direct->areProceduresPossible(drawable.element)) continue;
        const ChartPosition position = drawable.element->getPosition();
        const core::vector2df point = projection.project(position);
        const float distance = point.getDistanceFrom(finger);
        if (distance > scene_.sizes.knob || distance >= least ||
            !drawable.renderer->isMouseOver2D(scene_.map, *drawable.element, id, roundToPixel(point)))
            continue;
        least = distance;
        snapElement_ = id;
        position_ = position;
        point_ = point;
    }
}

core::recti LegDrag::getTrash() const {
    const int side = scene_.context.getRecommendedButtonWidth() * 3 / 4;
    const core::vector2di corner(scene_.view.getWidth(), scene_.view.getHeight());
    return {corner - core::vector2di(side, side), corner};
}

bool LegDrag::isOverTrash() const { return getTrash().isPointInside(roundToPixel(point_)); }

void LegDrag::drop(core::vector2df point) {
    IProcedure* const leg = getProcedure();
    point_ = point;
    if (!leg || !core::rectf({0, 0}, scene_.view.getMiddle() * 2).isPointInside(point)) return;

    ProcedureManager& plan = *scene_.context.procedureManager;
    const bool isRemoved = isOverTrash();
    if (isRemoved && !existingLeg_) return;
    plan.edit([&](FlightPlan& legs) { isRemoved ? legs.deleteProcedure(leg) : applyTo(legs, *leg); });
    plan.removeProceduresWithShortCourseLists(shortestLegNm, true);
}

void LegDrag::applyTo(FlightPlan& plan, IProcedure& leg) {
    determineDragPosAndSnap();
    IChart* const chart = scene_.context.chart;
    const bool snapped = snapElement_ != noChartElement;
    if (existingLeg_) {
        snapped ? leg.dragTo(chart, snapElement_) : leg.dragTo(position_);
    } else if (IProcedureFactory* direct =
                   scene_.context.procedureManager->findProcedureFactorybyType(IProcedure::TYPE_DIRECT)) {
        plan.addProcedureBeforeOther(snapped ? std::make_unique<DirectProcedure>(chart, snapElement_, direct)
                                             : std::make_unique<DirectProcedure>(position_, direct),
                                     &leg);
    }
}
