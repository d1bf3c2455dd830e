/*
 * Turns the filtered vertical speed into a needle angle and a number in the pilot's unit.
 * drawDial() gets both from getNeedle() and draws the dial in any case, but needle and number only
 * when the source has some trust.
 */
#include "panels/instruments/VerticalSpeedIndicator.h"

#include <cmath>

#include "foundation/geo/units.h"
#include "foundation/text/UnitConverter.h"
#include "sensors/core/SensorManager.h"
#include "shell/Context.h"

static bool isInMetres(const Context& context) {
    return context.unitConverter->getDefaultUnit(units::VERTICAL_SPEED) == units::M_PER_S;
}

VerticalSpeedIndicator::VerticalSpeedIndicator(Context& context)
    : RoundInstrument(context),
      dial_(loadPicture(isInMetres(context) ? "vsi_bg_m" : "vsi_bg")),
      needle_(loadPicture("alt_100")) {}

VerticalSpeedIndicator::Needle VerticalSpeedIndicator::getNeedle(const SensorManager& sensors) {
    const Trust trust = getTrust(sensors, sensors.getVerticalSpeedSource());
    if (trust == Trust::None) return {};
    // The speed comes in metres per second: 5.08 become 1000 feet per minute.
    const double feetPerMinute = sensors.getFilteredVerticalSpeed() / metresPerFoot * 60;
    // 1500 feet per minute are half of the way to the end of the scale, 3000 three quarters.
    const double deflection = 180 * (1 - std::exp2(-std::abs(feetPerMinute) / 1500));
    // The sign puts a climb above 270 and a descent below: 1500 up gives 270 + 90 = 360, the top,
    // and 3000 down 270 - 135 = 135.
    return {trust, feetPerMinute, 270 + std::copysign(deflection, feetPerMinute)};
}

Trust VerticalSpeedIndicator::drawDial() {
    const Needle needle = getNeedle(*context_.sensorManager);
    draw(dial_);
    if (needle.trust == Trust::None) return Trust::None;
    draw(needle_, needle.angle);
    if (isInMetres(context_)) {
        readout_.set(needle.feetPerMinute * metresPerFoot / 60, 1);
    } else {
        readout_.set(needle.feetPerMinute, 0);
    }
    draw(readout_, 0.6, 0, 0.5, 0.24);
    return needle.trust;
}
