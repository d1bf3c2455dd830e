#include "map2d/overlays/Ownship.h"

#include "foundation/math/angles.h"
#include "graphics/drawing/Drawer2D.h"
#include "map2d/view/MapMotion.h"
#include "map2d/view/pixels.h"
#include "panels/PanelManager.h"
#include "procedures/ownAircraft.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "shell/Context.h"

using namespace irr;

constexpr u32 tints[] = {opaqueWhite, 0xffffff00, 0xffff0000};  // by ISensor::WarningLevel
constexpr double noseScalePerMeasure = 0.79057 / 500;
constexpr int marksPerBigMark = 5;

Ownship::Ownship(MapScene& scene)
    : scene_(scene),
      plane_(scene.getPicture("plane")),
      nose_(scene.getPicture("nose")),
      mark_(scene.getPicture("nose_segment")),
      bigMark_(scene.getPicture("nose_segment_big")) {}

/// A record that nobody has filled yet holds a placeholder in the Atlantic.
static bool isPosition(const Position_Data& record) {
    const Position_Data nowhere;
    return std::abs(record.latitude) <= 90 && std::abs(record.longitude) <= 360 &&
           (record.longitude != nowhere.longitude || record.latitude != nowhere.latitude);
}

void Ownship::readSensors(MapMotion& motion) {
    const SensorManager& sensors = *scene_.context.sensorManager;
    const auto* position = sensors.getLastData<Position_Data>(ISensorData::POSITION);
    if (position && isPosition(*position))
        motion.setAircraft({position->longitude, position->latitude}, isPlanning(sensors));
    const auto* heading = sensors.getLastData<Heading_Data>(ISensorData::HEADING);
    scene_.view.setTrack(heading && std::isfinite(heading->heading) ? heading->heading : 0);
    warning_ = std::max(sensors.getWarning(ISensorData::POSITION), sensors.getWarning(ISensorData::HEADING));
}

core::vector2df Ownship::getPoint() const {
    return toFloat(roundToPixel(scene_.view.getSeenPoint(scene_.view.position)));
}

core::recti Ownship::getPlace() const {
    const core::vector2df half = core::vector2df(0.5f, 0.5f) * static_cast<float>(scene_.sizes.ownship);
    return {roundToPixel(getPoint() - half), roundToPixel(getPoint() + half)};
}

void Ownship::render() const {
    draw(255);
    scene_.context.panelManager->keepInSight(getPlace());
}

void Ownship::renderFaintly() const {
    constexpr u32 alpha = 80;  // more bleaches the symbols of others
    draw(alpha);
}

void Ownship::draw(u32 alpha) const {
    const auto side = static_cast<float>(scene_.sizes.ownship);
    video::SColor tint = tints[warning_];
    tint.setAlpha(alpha);
    scene_.drawCentred(plane_, getPoint(), {side, side}, static_cast<float>(-getAngleDeg()), tint);
}

void Ownship::renderNose() const {
    if (!scene_.options.drawNose || scene_.options.noseLength <= 0) return;
    const MapView& view = scene_.view;
    const core::vector2df from = getPoint();
    const double angleDeg = getAngleDeg();
    const auto scale = static_cast<float>(scene_.sizes.measure * noseScalePerMeasure);
    const double stepPixels = view.zoom * scene_.getDistanceStep();
    const core::vector2df step(static_cast<float>(std::sin(angleDeg / degreesPerRadian) * stepPixels),
                               static_cast<float>(-std::cos(angleDeg / degreesPerRadian) * stepPixels));

    // However long the user has made it, only these steps can cross the panel.
    const double toMiddle = from.getDistanceFrom(view.getMiddle()),
                 reach = view.getWidth() + view.getHeight();
    const int first = std::max(roundToPixel((toMiddle - reach) / stepPixels), 1);
    const int last = std::min(roundToPixel((toMiddle + reach) / stepPixels) + 1, scene_.options.noseLength);

    if (nose_)
        scene_.drawer.drawLine(nose_, roundToPixel(from),
                               roundToPixel(from + step * static_cast<float>(last)),
                               roundToPixel(nose_->getOriginalSize().Height * scale), 0.5f);
    for (int i = first; i < last; ++i)
        if (video::ITexture* const mark = i % marksPerBigMark == 0 ? bigMark_ : mark_)
            scene_.drawCentred(mark, from + step * static_cast<float>(i),
                               core::dimension2df(mark->getOriginalSize()) * scale,
                               static_cast<float>(90 - angleDeg));
}
