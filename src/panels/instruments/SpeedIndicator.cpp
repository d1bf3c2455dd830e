#include "panels/instruments/SpeedIndicator.h"

#include <algorithm>
#include <cmath>

#include "aircraft/AircraftManager.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/UnitConverter.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"
#include "graphics/skin/Skin.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "shell/Context.h"
#include "shell/IniEditor.h"

using namespace irr;

SpeedIndicator::SpeedIndicator(Context& context, const SpeedDial& dial)
    : RoundInstrument(context), dial_(dial.inUnit(getUnitsPerKnot())), needle_(loadPicture("alt_100")) {
    cornerColor_ = context.skin->getColor("bg");
    groundSpeed_.set(L"GroundSpeed");
}

SpeedIndicator::~SpeedIndicator() { engine::removeTexture(driver_, dialPicture_); }

double SpeedIndicator::getUnitsPerKnot() const {
    return units::UnitConverter::speedFactors[context_.unitConverter->getDefaultUnit(units::SPEED)]
                                             [units::KNOTS];
}

SpeedIndicator::Speed SpeedIndicator::getSpeed(const SensorManager& sensors) {
    Speed speeds[2];
    const auto* const airSpeed = sensors.getLastData<AirSpeed_Data>(ISensorData::AIR_SPEED);
    if (airSpeed && airSpeed->hasAirSpeed())
        speeds[0] = {getTrust(sensors, ISensorData::AIR_SPEED), airSpeed->airSpeed, false};
    if (const auto* data = sensors.getLastData<GroundSpeed_Data>(ISensorData::GROUND_SPEED))
        speeds[1] = {getTrust(sensors, ISensorData::GROUND_SPEED), data->groundSpeed, true};
    for (Speed& speed : speeds)
        if (speed.trust == Trust::None || !std::isfinite(speed.knots)) speed = {};
    // A doubtful airspeed is still better than any speed over ground, one that is gone isn't.
    const auto rank = [](const Speed& speed) { return std::max(speed.trust, Trust::Doubtful); };
    return rank(speeds[1]) < rank(speeds[0]) ? speeds[1] : speeds[0];
}

Trust SpeedIndicator::drawDial() {
    const Speed speed = getSpeed(*context_.sensorManager);
    updateDialPicture();
    draw(dialPicture_);
    if (speed.trust == Trust::None || !dial_.isReadable()) return Trust::None;
    if (speed.overGround) draw(groundSpeed_, 0, -0.31, 0.7, 0.2, 0xFFFF0000);
    draw(needle_, dial_.getAngle(speed.knots * getUnitsPerKnot()));
    return speed.trust;
}

/// The dial is drawn once for each size in which the instrument is shown: twice as large, or it had jagged
/// edges.
void SpeedIndicator::updateDialPicture() {
    const u32 size = 2 * u32(square_.getWidth() * DialPart);
    if (size == 0 || (dialPicture_ && dialPicture_->getOriginalSize().Width == size)) return;
    engine::removeTexture(driver_, dialPicture_);
    dialPicture_ = driver_.addRenderTargetTexture({size, size}, "speedDial", video::ECF_A8R8G8B8);
    if (!dialPicture_) return;
    const engine::TargetScope target(driver_, *dialPicture_, video::SColor(255, 0, 0, 0));
    dial_.draw(drawer_, context_.getFlexibleFont(), int(size));
}

void SpeedIndicatorFactory::loadSetupFromIni(const IniFile& ini, const std::string& section) {
    exponent_ = ini.getDouble(section, "speedFallOff");
    labelStep_ = ini.getInt(section, "deltaDesc");
}

bool SpeedIndicatorFactory::setup(IniFile& ini, const std::string& section) {
    IniEditor editor(context_, section,
                     {{"speedFallOff", L"Dash density at low speeds: ", "1.0", IniEntry::DOUBLE},
                      {"deltaDesc", L"Difference between descriptions: ", "20", IniEntry::INT}},
                     "PanelSetup.hti");
    const bool accepted = editor.run(ini);
    ini.set(section, "SensorCount", "0");
    return accepted;
}

SpeedDial SpeedIndicatorFactory::getDial(const Aircraft* aircraft) {
    if (!aircraft)
        return {.min = 40,
                .max = 200,
                .greenStart = 58,
                .greenEnd = 140,
                .yellowEnd = 200,
                .blueLine = -1,
                .whiteStart = 55,
                .whiteEnd = 105,
                .exponent = 1,
                .labelStep = 20};
    const auto toTens = [](float speed) {
        constexpr float limit = 1e6f;  // more is a slip of the finger
        return int(std::min(speed, limit) / 10 + 0.5f) * 10;
    };
    return {.min = toTens(aircraft->Vso * 0.7f),
            .max = toTens(aircraft->Vne),
            .greenStart = aircraft->Vs,
            .greenEnd = aircraft->Vno,
            .yellowEnd = aircraft->Vne,
            .blueLine = aircraft->Vsse,
            .whiteStart = aircraft->Vso,
            .whiteEnd = aircraft->Vfe,
            .exponent = 1,
            .labelStep = 20};
}

std::unique_ptr<IPanel> SpeedIndicatorFactory::createPanel() {
    const AircraftManager& aircrafts = *context_.aircraftManager;
    SpeedDial dial = getDial(aircrafts.getAircraft(aircrafts.getCurrentAircraftIndex()));
    dial.exponent = exponent_;
    dial.labelStep = labelStep_;
    return std::make_unique<SpeedIndicator>(context_, dial);
}
