/*
 * Draws the rest of the flight plan: each leg as textured strips, and a knob at its end. The lines
 * go either into a map tile, through the projection of that tile, or straight onto the panel,
 * through the view. Both passes start from the current leg, and both do nothing without a plan.
 * The point buffer is shared by all legs and emptied for each.
 */
#include "map2d/route/RouteLayer.h"

#include "graphics/drawing/Drawer2D.h"
#include "map2d/route/legs.h"
#include "shell/Context.h"

using namespace irr;

constexpr double lineWidthPerMeasure = 0.016443700339272616;
constexpr float repeatsPerPixel = 0.1f;
constexpr u32 fixedKnobColour = 0xdcbebebe;

RouteLayer::RouteLayer(const MapScene& scene)
    : scene_(scene),
      course_(scene.getPicture("course")),
      entry_(scene.getPicture("entry")),
      proceeding_(scene.getPicture("proceeding")),
      knob_(scene.getPicture("procnob")) {
    strip_.reallocate(20);
}

void RouteLayer::drawAllProcedures(const Projection* tile, int mostSucceeding) {
    const ProcedureManager* const plan = scene_.context.procedureManager;
    if (!plan || plan->getProcedures().empty()) return;
    if (scene_.options.succeedingProcedures) {
        int drawn = 0;
        // next() leaves out the current leg, which is drawn after the loop so that it lies on top
        // where legs cross.
        for (const auto& leg : getRemainingLegs(*plan).next()) {
            drawProcedure(*leg, tile, true);
            // The count is 1 at the first comparison, so `noLimit`, being 0, never matches and all
            // legs are drawn.
            if (++drawn == mostSucceeding) break;
        }
    }
    drawProcedure(*plan->getCurrentProcedure(), tile, false);
}

/// In strips of one colour. Each begins where the last has ended.
void RouteLayer::drawProcedure(const IProcedure& procedure, const Projection* tile, bool succeeding) {
    const CourseList& course = procedure.getCourseList();
    const auto width = static_cast<float>(scene_.sizes.measure * lineWidthPerMeasure);
    strip_.set_used(0);
    for (std::size_t i = 0; i < course.size(); ++i) {
        const ChartPosition position = course[i].position;
        // In a tile the point stays north up; on the panel it is also turned by the track.
        const core::vector2df point = tile ? tile->project(position) : scene_.view.getSeenPoint(position);
        strip_.push_back(point);
        // A strip is drawn when the flag changes or the course ends. With the flags entry, entry,
        // course, course, points 0 to 2 are drawn as entry, then 2 to 3 as course. A course of one
        // point draws nothing.
        if (i == 0 || (course[i].isEntry == course[i - 1].isEntry && i + 1 < course.size())) continue;

        // The strip takes the flag of the point before this one, since this one may already belong
        // to the next strip.
        video::ITexture* const texture = succeeding ? proceeding_ : course[i - 1].isEntry ? entry_ : course_;
        scene_.drawer.drawPolygon(strip_, opaqueWhite, width, repeatsPerPixel, texture, false, 0.5f, true);
        strip_.set_used(0);
        strip_.push_back(point);
    }
}

// Leaves out the dragged leg. Points are projected but not turned, so they match what is seen only
// while the map isn't track up.
void RouteLayer::drawKnobs(const IProcedure* dragged) const {
    const ProcedureManager* const plan = scene_.context.procedureManager;
    if (!plan) return;
    const Projection& projection = scene_.view.getProjection();
    for (const auto& leg : getRemainingLegs(*plan)) {
        const ChartPosition end = leg->getLocationPosition();
        if (leg.get() == dragged || leg->getLocationType() == IProcedure::LOCATION_NONE ||
            !projection.getExtendedBounds().contains(end))
            continue;
        scene_.drawCentred(knob_, projection.project(end), {scene_.sizes.knob, scene_.sizes.knob}, 0,
                           leg->isDraggable() ? opaqueWhite : fixedKnobColour);
    }
}
