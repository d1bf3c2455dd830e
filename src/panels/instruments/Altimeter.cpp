#include "panels/instruments/Altimeter.h"

#include <cmath>

#include "foundation/math/angles.h"
#include "foundation/text/UnitConverter.h"
#include "sensors/core/SensorManager.h"
#include "shell/Context.h"

using namespace irr;

Altimeter::Altimeter(Context& context, std::function<void()> showSettings)
    : RoundInstrument(context),
      showSettings_(std::move(showSettings)),
      dial_(loadPicture("alt_bg")),
      tenThousands_(loadPicture("alt_10000")),
      thousands_(loadPicture("alt_1000")),
      hundreds_(loadPicture("alt_100")) {}

Altimeter::Hands Altimeter::getHands(const SensorManager& sensors,
                                     const units::UnitConverter& unitConverter) {
    const Trust trust = getTrust(sensors, sensors.getIndicatedAltitudeSource());
    const double altitude =
        unitConverter.convertToDefaultUnit(units::ALTITUDE, sensors.getLastIndicatedAltitude(), units::M);
    if (trust == Trust::None || !std::isfinite(altitude)) return {};
    const auto turn = [altitude](double fullTurn) { return Angle0to360(altitude / fullTurn * 360); };
    return {trust, turn(1000), turn(10000), turn(100000)};
}

Trust Altimeter::drawDial() {
    const Hands hands = getHands(*context_.sensorManager, *context_.unitConverter);
    draw(dial_);
    updateSetting();
    draw(settingText_, 0, 0.4, 0.5, 0.2);
    if (hands.trust != Trust::None) {
        draw(tenThousands_, hands.tenThousands);
        draw(thousands_, hands.thousands);
        draw(hundreds_, hands.hundreds);
    }
    return hands.trust;
}

void Altimeter::updateSetting() {
    const SensorManager& sensors = *context_.sensorManager;
    const Setting setting = {sensors.getIndicatedAltitudeSource() != ISensorData::ALTITUDE,
                             sensors.getFallbackSeaLevelPressure(),
                             context_.unitConverter->getDefaultUnit(units::PRESSURE)};
    if (setting == setting_) return;
    setting_ = setting;
    settingText_.set(sensors.getAltimeterSetting());
}

bool Altimeter::processEvent(const SEvent& event) {
    if (event.EventType != EET_MOUSE_INPUT_EVENT || !showSettings_ || square_.getArea() == 0 ||
        !square_.isPointInside({event.MouseInput.X, event.MouseInput.Y}))
        return true;
    if (event.MouseInput.Event == EMIE_LMOUSE_LEFT_UP) showSettings_();
    return event.MouseInput.Event != EMIE_LMOUSE_PRESSED_DOWN;
}
