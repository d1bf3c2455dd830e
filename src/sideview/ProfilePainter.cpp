/*
 * Paints one frame of the side view in layers, from airspaces at the back to altitude handles in
 * front. draw() copies the frame and sets up the viewport and the drawer, then runs the layers in
 * a fixed order and puts the drawer's settings back. Positions are worked out in pixels from the
 * frame's upper left corner; text and thin lines get that corner added just before they are drawn.
 * Labels share one record of taken places, emptied for each drawing, so whoever draws earlier has
 * first choice of room. Names, line points and number texts live in members that are reused from
 * frame to frame.
 */
#include "sideview/ProfilePainter.h"

#include <algorithm>
#include <cmath>

#include "charts/IChart.h"
#include "charts/elements/AirspaceElement.h"
#include "foundation/clock.h"
#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"
#include "foundation/text/UnitConverter.h"
#include "foundation/text/utf8.h"
#include "graphics/engine.h"
#include "graphics/materials/MaterialManager.h"
#include "panels/PanelManager.h"
#include "panels/numberText.h"
#include "procedures/ProcedureManager.h"
#include "renderers/airspace/AirspaceRenderer.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Position_Data.h"
#include "shell/Context.h"
#include "sideview/profileShapes.h"

using namespace irr;

namespace {

const video::SColor white{0xFFFFFFFF};
const video::SColor black{0xFF000000};
const core::vector2df middle{0.5f, 0.5f};

// Rounds to the closest pixel, halves away from zero: 2.5 gives 3 and -2.5 gives -3, where a plain
// cast would give 2 and -2.
s32 nearest(double value) { return static_cast<s32>(std::lround(value)); }

}  // namespace

// Dereferences the context's drawer and device, so both must exist before a painter is made. The
// marker size is cut to whole pixels: a button height of 41 gives 61.
ProfilePainter::ProfilePainter(Context& context)
    : context_(context),
      drawer_(*context.drawer),
      driver_(*context.device->getVideoDriver()),
      text_(context),
      markerSize_(static_cast<int>(1.5 * context.getRecommendedButtonHeight())),
      aircraftTexture_(context.getPicture("media/plane_side.png")),
      tickTexture_(context.getPicture("media/roundline.png")),
      entryTexture_(context.getPicture("media/entry.png")),
      courseTexture_(context.getPicture("media/course.png")),
      dragTexture_(context.getPicture("media/drag.png")),
      pointerTexture_(context.getPicture("media/aoaPointer.png")) {}

void ProfilePainter::draw(const PointCall& call, const ProfileFrame& frame,
                          const PointCall::AltitudeMarker* foremost) {
    // The helpers below read this copy, so it must be set before any of them runs.
    frame_ = frame;
    labelPlaces_.clear();
    const engine::ViewportScope viewport(driver_, frame.area);
    // Leaves before the drawer's settings are touched, so there is nothing to put back.
    if (!viewport) return;
    drawer_.setAutoResetTransformEnabled(false);
    drawAirspaces(call);
    drawTargets(call);

    // Remembered because the layers below change it; the handles even switch to a material of
    // their own.
    const video::E_MATERIAL_TYPE usualMaterial = drawer_.getMaterialType();
    drawer_.setMaterialType(video::EMT_TRANSPARENT_ALPHA_CHANNEL);
    drawer_.setTextureWrap(video::ETC_CLAMP, video::ETC_CLAMP);
    drawTerrain(call);
    // The route's texture repeats along the line, while the pictures before and after it are
    // clamped so that their opposite edges don't bleed into each other.
    drawer_.setTextureWrap(video::ETC_REPEAT, video::ETC_REPEAT);
    drawRoute(call);
    drawer_.setTextureWrap(video::ETC_CLAMP, video::ETC_CLAMP);
    // Has to come before the scale, whose figures dodge the box returned here.
    const core::recti aircraft = drawAircraft(call);
    drawInterestingPoint(call);
    drawScale(aircraft);
    drawHandles(call, foremost);

    drawer_.setMaterialType(usualMaterial);
    drawer_.setColor(white);
    drawer_.setTextureWrap(video::ETC_REPEAT, video::ETC_REPEAT);
    drawer_.setAutoResetTransformEnabled(true);
    drawer_.reset2DTransforms();
}

void ProfilePainter::drawAirspaces(const PointCall& call) {
    auto* const renderer =
        dynamic_cast<AirspaceRenderer*>(context_.getChartElementRenderer(IChartElement::AIRSPACE));
    // The cast also gives null when the renderer is of another type, so both cases simply leave
    // the airspaces out.
    if (!renderer || !context_.chart) return;
    const double seaLevelPressure = context_.sensorManager->getSeaLevelPressure();
    // A crossing holds only an element's id. One that the chart can't resolve to an airspace is
    // skipped.
    for (const PointCall::CrossedAirspace& crossing : call.crossedAirspaces)
        if (const auto* airspace =
                elementCast<AirspaceElement>(context_.chart->getChartElement(crossing.elementId)))
            renderer->renderSide(*airspace,
                                 getAirspaceBox(frame_, call, crossing, *airspace, seaLevelPressure));
}

void ProfilePainter::drawTargets(const PointCall& call) {
    // Keeps the division below from failing on a path without length.
    constexpr double leastLengthMetres = 1;
    const double pixelsPerMetre = frame_.area.getWidth() / std::max(call.pathLength, leastLengthMetres);
    for (std::size_t i = 0; i < call.targetLabels.size(); ++i) {
        const std::wstring& name = getTargetName(i, call.targetLabels[i].elementId);
        if (name.empty()) continue;
        // One pixel to the left, so that a target at the very end still falls into the last
        // column. With 10000 m on 500 pixels, a target at 2000 m gets x = 99, one at 10000 m gets
        // 499, and one at 0 is lifted from -1 to 0.
        const int x = std::max(nearest(call.targetLabels[i].distance * pixelsPerMetre) - 1, 0);
        const core::dimension2di size = text_.measure(name.c_str());
        drawColumn(x, size.Height, white);
        // Centred over its column at the top edge, or one text height lower when a neighbour has
        // that place. If both are taken, the column stays without a name.
        drawLabel(name.c_str(), size, {{x - size.Width / 2, 0}, {x - size.Width / 2, size.Height}});
    }
}

void ProfilePainter::drawTerrain(const PointCall& call) {
    const int width = frame_.area.getWidth(), height = frame_.area.getHeight();
    // The share of the frame's height that the terrain texture fills, at most all of it. Terrain
    // from 0 to 500 m in a range of 2000 m gives 0.25, so 100 of 400 pixels, standing on the
    // bottom edge.
    const double part = std::min((call.maxHeight - call.minHeight) / frame_.altitudeRange, 1.);
    drawer_.setColor(white);
    drawer_.draw(context_.procedureManager->getSideTexture(), core::vector2di(0, height),
                 core::dimension2di(width, static_cast<s32>(height * part)), 0, {0, 1});
}

/// About five ticks, whole thousands of feet apart. One that is too near the last figure gets none.
void ProfilePainter::drawScale(const core::recti& aircraft) {
    constexpr int thousand = 1000;
    const double topFt = (frame_.bottomAltitude + frame_.altitudeRange) / metresPerFoot;
    // The division drops the remainder, so this is the next thousand above the bottom: 300 m are
    // 984 ft and give 1000, while exactly 2000 ft give 3000.
    const int firstFt = (static_cast<int>(frame_.bottomAltitude / metresPerFoot) / thousand + 1) * thousand;
    // A range of 6000 m is 19685 ft; a fifth is 3937, cut to 3000 ft. The lower limit of one
    // thousand also keeps the step from becoming zero, with which the loop would never end.
    const int stepFt =
        std::max(static_cast<int>(frame_.altitudeRange / metresPerFoot / 5 / thousand), 1) * thousand;
    const bool inFeet = context_.unitConverter->getDefaultUnit(units::ALTITUDE) == units::FT;

    drawer_.setColor(black);
    for (int feet = firstFt; feet < topFt; feet += stepFt) {
        const auto y = static_cast<s32>(frame_.getY(feet * metresPerFoot));
        drawer_.drawLine(tickTexture_, {0, y}, {ofScreenWidth(0.01), y}, ofScreenWidth(0.008), 0.5f);
        // With feet as the unit the figure counts thousands, so 4000 ft reads 4. Otherwise it is
        // the whole altitude in the user's unit. The text lies in the shared buffer and is used up
        // before the next round overwrites it.
        const wchar_t* const label =
            inFeet ? formatNumber(feet / thousand) : formatAltitude(feet * metresPerFoot);
        const core::dimension2di size = text_.measure(label);
        core::position2di corner(ofScreenWidth(0.0125), y - size.Height / 2);
        if (aircraft.isRectCollided({corner, size})) corner.X = aircraft.LowerRightCorner.X;
        drawLabel(label, size, {corner});
    }
}

// Collects the vertices of a stretch with equal flags and draws it when the flag changes or the
// samples end. Flags 0, 0, 1, 1, 1 give two parts, of samples 0 to 1 and 2 to 4. Samples with an
// altitude of practically zero add no point.
void ProfilePainter::drawRoute(const PointCall& call) {
    constexpr float noAltitude = 0.0001f;
    drawer_.setColor(white);
    for (std::uint32_t sample = 0; sample < call.count; ++sample) {
        const float altitude = call.altitudes[sample];
        if (std::abs(altitude) > noAltitude && isRouteVertex(call, sample))
            linePoints_.push_back(
                {static_cast<f32>(frame_.getX(sample)), static_cast<f32>(frame_.getY(altitude))});
        // Stands outside the condition above, because a stretch may end on a sample that isn't a
        // vertex. The end is tested first, so that the flag after the last one is never read.
        if (sample + 1 == call.count || call.flags[sample + 1] != call.flags[sample])
            drawRoutePart(call.flags[sample] != 0);
    }
}

/// Draws and forgets the points collected.
void ProfilePainter::drawRoutePart(bool isEntry) {
    constexpr float width = 0.01f;
    video::ITexture* const texture = isEntry ? entryTexture_ : courseTexture_;
    const auto getPixel = [this](u32 i) {
        return core::vector2di(static_cast<s32>(linePoints_[i].X), static_cast<s32>(linePoints_[i].Y));
    };
    // Two points make a simple line and more make a polygon; fewer draw nothing.
    if (linePoints_.size() == 2)
        drawer_.drawLine(texture, getPixel(0), getPixel(1), ofScreenWidth(0.01), 0.5f);
    if (linePoints_.size() > 2)
        drawer_.drawPolygon(linePoints_, white, width * static_cast<f32>(context_.getScreenWidth()), 0.1f,
                            texture, false, 0.5f, true);
    // Drops the points but keeps their storage. Without this the next stretch would begin with the
    // points of this one.
    linePoints_.set_used(0);
}

/// At the nearest place of the route, and the darker the further that is away.
core::recti ProfilePainter::drawAircraft(const PointCall& call) {
    const SensorManager& sensors = *context_.sensorManager;
    const auto* const altitude = sensors.getDefaultData<Altitude_Data>(ISensorData::ALTITUDE);
    const auto* const place = sensors.getDefaultData<Position_Data>(ISensorData::POSITION);
    // Ground speed is only asked for its presence: without it no aircraft is drawn.
    if (!altitude || !place || !sensors.getDefaultData<GroundSpeed_Data>(ISensorData::GROUND_SPEED))
        return {};
    const auto* const attitude = sensors.getDefaultData<Attitude_Data>(ISensorData::ATTITUDE);
    // The upward part of the forward vector is the sine of the pitch. Rounding may push it
    // slightly past 1, for which asin below would give no number. Without attitude data the
    // aircraft is drawn level.
    const double noseUp = attitude ? std::clamp(attitude->orientation.getForwardVector().Y, -1., 1.) : 0;

    const ChartPosition position{place->longitude, place->latitude};
    const std::uint32_t sample = call.findNearestSample(position);
    constexpr double blackAtMetres = 5 * metresPerNauticalMile;
    // Runs from 1 on the route to 0 at five nautical miles. At 1.25 miles it is 0.75, which makes
    // a grey of 191. Farther off it turns negative, hence the clamp before the unsigned cast.
    const double fade = 1 - calcDistance2(position, call.positions[sample]) / blackAtMetres;
    const auto grey = static_cast<u32>(std::clamp(fade, 0., 1.) * 255);
    const core::vector2di centre(nearest(frame_.getX(sample)), nearest(frame_.getY(altitude->altitude)));
    const core::dimension2di size(ofScreenWidth(0.07), ofScreenWidth(0.035));
    drawer_.setColor({255, grey, grey, grey});
    drawer_.draw(aircraftTexture_, centre, size, static_cast<float>(std::asin(noseUp) * degreesPerRadian),
                 middle);
    const core::recti box(centre - core::vector2di(size.Width / 2, size.Height / 2), size);
    // Claims the box, so that the scale's figures and the handles' labels, which come later, look
    // for other places.
    labelPlaces_.take(box);
    return box;
}

void ProfilePainter::drawInterestingPoint(const PointCall& call) {
    const ChartPosition* const point = context_.panelManager->getInterestingPoint();
    if (!point) return;
    const int x = nearest(frame_.getX(call.findNearestSample(*point)));
    drawColumn(x, 0, {255, static_cast<u32>(blink() * 255), 0, 0});
    const int length = frame_.area.getHeight() / 6;
    // The width keeps the ratio of 48 to 128. Multiplying first matters with whole numbers: a
    // length of 80 gives 30, while 48 / 128 alone would be 0.
    drawer_.draw(pointerTexture_, core::vector2di(x, 0), core::dimension2di(length, 48 * length / 128), -90,
                 {0, 0.5f});
}

void ProfilePainter::drawHandles(const PointCall& call, const PointCall::AltitudeMarker* foremost) {
    drawer_.setMaterialType(context_.materialManager->getMaterialType("VertexAndTextureColor"));
    drawer_.setColor({128, 255, 255, 255});
    // The handles are all drawn before the first label, so that no handle covers a label.
    for (const PointCall::AltitudeMarker& marker : call.altitudeMarkers) {
        const core::vector2d<double> handle = frame_.getHandle(call, marker);
        drawer_.draw(dragTexture_, core::vector2di(nearest(handle.X), nearest(handle.Y)),
                     core::dimension2di(markerSize_, markerSize_), 0, middle);
    }
    // Goes first to choose its place before the other handles' labels. The loop below tells it
    // apart by address, so `foremost` must point into this call's own markers or its label would
    // be tried twice.
    if (foremost) drawHandleLabel(call, *foremost, true);
    for (const PointCall::AltitudeMarker& marker : call.altitudeMarkers)
        if (&marker != foremost) drawHandleLabel(call, marker, false);
}

/// On the side of the handle where there is more room, or else on the other.
void ProfilePainter::drawHandleLabel(const PointCall& call, const PointCall::AltitudeMarker& marker,
                                     bool inAnyCase) {
    const bool isAutomatic = marker.altitude == PointCall::AltitudeMarker::automatic;
    const wchar_t* const label = isAutomatic ? L"Auto" : formatAltitude(marker.altitude);
    const core::dimension2di size = text_.measure(label);
    const core::vector2d<double> handle = frame_.getHandle(call, marker);
    const int left = nearest(handle.X) - size.Width / 2, y = nearest(handle.Y);
    const core::position2di above(left, y - markerSize_ / 2 - size.Height), below(left, y + markerSize_ / 2);
    // With a height of 400, a handle at y = 300 of size 60 and a text 20 high, the label is tried
    // at 250 first, then at 330.
    const bool isLow = y > frame_.area.getHeight() / 2;
    drawLabel(label, size, {isLow ? above : below, isLow ? below : above}, inAnyCase);
}

// Looks a name up only when the id at this index differs from the last one, and remembers an empty
// result too. After a chart change the cache must be cleared, since equal ids would keep their old
// names. The reference holds until a later call enlarges the vector.
const std::wstring& ProfilePainter::getTargetName(std::size_t index, int elementId) {
    if (index >= targetNames_.size()) targetNames_.resize(index + 1);
    TargetName& name = targetNames_[index];
    if (name.elementId != elementId) {
        const IChartElement* const element =
            context_.chart ? context_.chart->getChartElement(elementId) : nullptr;
        name = {
            elementId,
            element ? convertUtf8ToWString(element->getIndicatedLabel(false, *context_.unitConverter)) : L""};
    }
    return name.text;
}

// The result points into a shared buffer and is valid only until the next call, also one through
// formatAltitude().
const wchar_t* ProfilePainter::formatNumber(double value) {
    label_.clear();
    appendNumber(label_, value);
    return label_.c_str();
}

const wchar_t* ProfilePainter::formatAltitude(double metres) {
    return formatNumber(context_.unitConverter->convertToDefaultUnit(units::ALTITUDE, metres, units::M));
}

void ProfilePainter::drawLabel(const wchar_t* text, core::dimension2di size,
                               std::initializer_list<core::position2di> upperLefts, bool inAnyCase) {
    // The upper limit is applied last: a text wider than the area gets a negative corner and keeps
    // its end in view. std::clamp wouldn't do, as its limits must not cross.
    const auto getPlace = [&](core::position2di corner) {
        corner.X = std::min(std::max(corner.X, 0), frame_.area.getWidth() - size.Width);
        corner.Y = std::min(std::max(corner.Y, 0), frame_.area.getHeight() - size.Height);
        return core::recti(corner, size);
    };
    // A successful take() claims the place at once, and the search stops there, so at most one
    // place is claimed.
    const auto* place = std::ranges::find_if(
        upperLefts, [&](core::position2di corner) { return labelPlaces_.take(getPlace(corner)); });
    if (place == upperLefts.end() && inAnyCase) {
        place = upperLefts.begin();
        labelPlaces_.force(getPlace(*place));
    }
    if (place != upperLefts.end())
        text_.drawShadowed(text, getPlace(*place) + frame_.area.UpperLeftCorner, white);
}

/// A thin line down to the bottom. The driver draws its lines only into the whole window.
void ProfilePainter::drawColumn(int x, int top, video::SColor color) const {
    const engine::ViewportScope window(driver_,
                                       {0, 0, context_.getScreenWidth(), context_.getScreenHeight()});
    const core::position2di corner = frame_.area.UpperLeftCorner;
    const int bottom = frame_.area.getHeight();
    // In an area lower than `top` the line shrinks to a point at the bottom rather than running
    // upwards.
    driver_.draw2DLine(corner + core::position2di(x, std::min(top, bottom)),
                       corner + core::position2di(x, bottom), color);
}

int ProfilePainter::ofScreenWidth(double part) const {
    return static_cast<int>(part * context_.getScreenWidth());
}
