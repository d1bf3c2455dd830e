#include "view3d/scene/ViewTraffic.h"

#include "foundation/geo/aviation.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "foundation/text/UnitConverter.h"
#include "graphics/materials/MaterialManager.h"
#include "map2d/view/pixels.h"
#include "panels/PanelManager.h"
#include "panels/numberText.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/trafficWarning.h"
#include "sensors/records/Traffic_Data.h"
#include "shell/Context.h"
#include "view3d/overlay/ViewSheet.h"
#include "view3d/scene/ViewCamera.h"

using namespace irr;

/// Radians, up positive.
static double getClimbAngle(const TrafficElement& target) {
    if (!target.hasClimbRate() || !target.hasVelocity()) return 0;
    return std::atan2(target.climbRate * metresPerFoot / 60, target.velocity * metresPerSecondPerKnot);
}

ViewTraffic::ViewTraffic(const Context& context)
    : context_(context), model_(addModel(context, "media/traffic.b3d")) {
    forEachMaterial(*model_, [&](video::SMaterial& material) {
        material.MaterialType = context.materialManager->getMaterialType("Aircraft");
        material.ColorMaterial = video::ECM_NONE;
        material.Lighting = false;
    });
    sightings_.reserve(32);
}

void ViewTraffic::render(const FlightData& flight, const ViewCamera& camera) {
    constexpr double farthest = 25 * metresPerNauticalMile;
    sightings_.clear();
    const SensorManager& sensors = *context_.sensorManager;
    const auto* const traffic = sensors.getDefaultData<Traffic_Data>(ISensorData::TRAFFIC);
    const OwnFlight own = sensors.getOwnFlight();
    if (!traffic || !own.position) return;
    for (const auto& [address, target] : traffic->targets) {
        if (!target.hasPosition() || !target.hasAltitude()) continue;
        if (isSameAircraft(target, own.aircraft)) continue;
        const ChartPosition position{target.longitude, target.latitude};
        if (!(calcDistance2(flight.position, position) <= farthest)) continue;
        // Without a comparable altitude its direction is still worth to be seen.
        const std::optional<double> climb = calcClimb(target, own);
        const double altitude = climb ? flight.altitude + *climb
                                      : convertPressureAltitude2MSL(target.altitude * metresPerFoot,
                                                                    sensors.getSeaLevelPressure());
        const core::vector3df place = ChartPosition2Vector3df(flight.position, position, f32(altitude));
        const std::optional<core::vector2df> point = camera.project(place);
        if (!point || !camera.isInPanel(*point)) continue;
        if (target.hasTrack()) renderModel(target, place, f32(flight.altitude));
        sightings_.push_back({roundToPixel(*point), climb});
    }
}

/// A quarter of the way there, which is within the camera's reach, and equally large at any distance.
void ViewTraffic::renderModel(const TrafficElement& target, core::vector3df place, float ownAltitude) {
    constexpr float heightPerDistance = 0.00625f;
    const core::vector3df own(0, ownAltitude, 0), way = place - own;
    // The model's nose points to -z.
    const Matrix3x3 orientation =
        createYawMatrix((target.track + 180) / degreesPerRadian) * createPitchMatrix(getClimbAngle(target));
    model_->setPosition(own + way / 4);
    model_->setRotation(Matrix3x32Matrix4x4(orientation).getRotationDegrees());
    model_->setScale(
        core::vector3df(way.getLength() * heightPerDistance / model_->getBoundingBox().getExtent().Y));
    renderNode(context_, *model_);
}

/// Returns its box.
static core::recti drawRing(const ViewSheet& sheet, core::vector2di point) {
    const int size = toPixel(sheet.height * 0.065);
    sheet.canvas.drawPicture(CanvasPicture::Traffic, point, {size, size}, 0xff87a3ff, 0, {0.5f, 0.5f});
    const core::vector2di half(size / 2, size / 2);
    return {point - half, point + half};
}

void ViewTraffic::drawMarks(const ViewSheet& sheet) const {
    // Whoever flies at the own height comes last: nobody else's mark covers theirs.
    for (const bool atOwnHeight : {false, true})
        for (const Sighting& sighting : sightings_)
            if (isAtOwnHeight(sighting.climb) == atOwnHeight) drawMark(sheet, sighting);
}

void ViewTraffic::drawNearRings(const ViewSheet& sheet) const {
    for (const Sighting& sighting : sightings_)
        if (isAtOwnHeight(sighting.climb)) drawRing(sheet, sighting.point);
}

void ViewTraffic::drawMark(const ViewSheet& sheet, const Sighting& sighting) const {
    const auto& [point, climb] = sighting;
    core::recti seen = drawRing(sheet, point);
    if (climb) {
        const double shown =
            std::round(sheet.units.convertToDefaultUnit(units::ALTITUDE, *climb, units::M) * 0.1) * 10;
        std::wstring& text = sheet.startText(shown >= 0 ? L"+" : L"");
        appendNumber(text, shown);
        const core::dimension2di size = sheet.canvas.measure(text.c_str());
        const int gap = roundToPixel(sheet.height * 0.03575);
        const int foot = *climb < 0 ? point.Y + gap + size.Height : point.Y - gap;
        const core::recti box = getBoxAbove({point.X, foot}, size);
        sheet.canvas.drawText(text.c_str(), box, {.shadowed = true});
        seen.addInternalPoint(box.UpperLeftCorner);
        seen.addInternalPoint(box.LowerRightCorner);
    }
    context_.panelManager->keepInSight(seen);
}
