#include "panels/instruments/GMeter.h"

#include <cmath>

#include "foundation/geo/units.h"
#include "foundation/text/IniFile.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Acceleration_Data.h"
#include "shell/Context.h"

GMeter::GMeter(Context& context)
    : RoundInstrument(context), dial_(loadPicture("acc")), needle_(loadPicture("alt_100")) {}

GMeter::Needle GMeter::getNeedle(const SensorManager& sensors) {
    const auto* const data = sensors.getLastData<Acceleration_Data>(ISensorData::ACCELERATION);
    const Trust trust = getTrust(sensors, ISensorData::ACCELERATION);
    if (trust == Trust::None || !data || !std::isfinite(data->Y)) return {};
    const double g = -data->Y / oneG, magnitude = std::abs(g);
    // Even up to 5 g. Beyond, the needle creeps towards the end of the scale.
    const double deflection = magnitude < 5 ? 27 * magnitude : 180 - 903.8492 * std::exp(-0.6 * magnitude);
    return {trust, g, std::copysign(deflection, g) - 90};
}

Trust GMeter::drawDial() {
    const Needle needle = getNeedle(*context_.sensorManager);
    draw(dial_);
    if (needle.trust == Trust::None) return Trust::None;
    draw(needle_, needle.angle);
    readout_.set(needle.g, 1);
    draw(readout_, 0, 0.3, 0.6, 0.34);
    return needle.trust;
}

bool GMeterFactory::setup(IniFile& ini, const std::string& section) {
    ini.set(section, "SensorCount", "0");
    return true;
}
