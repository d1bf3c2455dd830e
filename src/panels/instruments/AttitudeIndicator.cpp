#include "panels/instruments/AttitudeIndicator.h"

#include <cmath>

#include "foundation/math/angles.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/skin/Skin.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Attitude_Data.h"
#include "shell/Context.h"

using namespace irr;

AttitudeIndicator::AttitudeIndicator(Context& context)
    : RoundInstrument(context),
      skyAndGround_(loadPicture("horizonbg_back")),
      horizon_(loadPicture("horizon")),
      bankScale_(loadPicture("horizon_back")),
      aircraft_(loadPicture("horizon_top")) {
    cornerColor_ = context.skin->getBackgroundColor();
}

void AttitudeIndicator::setStyle(video::SColor corners, const video::SColor* outline) {
    cornerColor_ = corners;
    outlineColor_ = outline ? std::optional(*outline) : std::nullopt;
}

AttitudeIndicator::Attitude AttitudeIndicator::getAttitude(const SensorManager& sensors) {
    const Trust trust = getTrust(sensors, ISensorData::ATTITUDE);
    const auto* const data = sensors.getLastData<Attitude_Data>(ISensorData::ATTITUDE);
    if (trust == Trust::None || !data) return {};
    const auto toFloat = [](const core::vector3d<double>& v) {
        return core::vector3df(f32(v.X), f32(v.Y), f32(v.Z));
    };
    const core::vector3df forward = toFloat(data->orientation.getForwardVector());
    const core::vector3df up = toFloat(data->orientation.getUpVector());
    const double pitch = CalcIndicatedPitch(forward, up), roll = CalcIndicatedRoll(forward, up);
    if (!std::isfinite(pitch) || !std::isfinite(roll)) return {};
    return {trust, Latitudinize(pitch), roll};
}

AttitudeIndicator::Horizon AttitudeIndicator::getHorizon(const Attitude& attitude,
                                                         core::dimension2di instrument) {
    constexpr double onDial = 0.76;    // of the dial's width: the bank scale lies around it
    constexpr double pitchRange = 90;  // degrees from the picture's top to its bottom
    const core::dimension2di size(s32(s32(instrument.Width * DialPart) * onDial),
                                  s32(s32(instrument.Height * DialPart) * onDial));
    const double down = attitude.pitch / pitchRange * size.Height;
    const double roll = attitude.roll / degreesPerRadian;
    return {{f32(instrument.Width / 2.0 + std::sin(roll) * down),
             f32(instrument.Height / 2.0 + std::cos(roll) * down)},
            size};
}

Trust AttitudeIndicator::drawDial() {
    const Attitude attitude = getAttitude(*context_.sensorManager);
    if (attitude.trust == Trust::None) {
        drawer_.setColor(0xFF000000);
        draw(skyAndGround_);
        drawer_.setColor(0xFFFFFFFF);
    } else {
        draw(skyAndGround_, -attitude.roll);
        drawHorizon(attitude);
        draw(bankScale_, -attitude.roll);
    }
    drawOverAll(aircraft_);
    return attitude.trust;
}

/// Steep attitudes move the picture away from the middle: above it all is sky, below it all is ground.
void AttitudeIndicator::drawHorizon(const Attitude& attitude) const {
    const auto [middle, size] = getHorizon(attitude, square_.getSize());
    drawer_.setTextureWrap(video::ETC_CLAMP, video::ETC_CLAMP);
    drawer_.setTextureCoordinates({{{0, -1}, {1, -1}, {0, 2}, {1, 2}}});
    drawer_.draw(horizon_, core::vector2df(f32(origin_.X), f32(origin_.Y)) + middle,
                 core::dimension2df(f32(size.Width), f32(3 * size.Height)), f32(attitude.roll), {0.5f, 0.5f});
    drawer_.setTextureCoordinates({{{0, 0}, {1, 0}, {0, 1}, {1, 1}}});
    drawer_.setTextureWrap(video::ETC_REPEAT, video::ETC_REPEAT);
}
