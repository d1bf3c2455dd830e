#include "panels/instruments/TurnRateIndicator.h"

#include <cmath>

#include "foundation/text/IniFile.h"
#include "graphics/drawing/Drawer2D.h"
#include "panels/instruments/TurnAndSlip.h"
#include "shell/Context.h"
#include "shell/IniEditor.h"

using namespace irr;

TurnRateIndicator::TurnRateIndicator(Context& context, bool drawText)
    : RoundInstrument(context),
      drawText_(drawText),
      dial_(loadPicture("turn_bg")),
      ball_(loadPicture("turn_ball")),
      aircraft_(loadPicture("turn_plane")) {}

double TurnRateIndicator::getBank(double turnRate) {
    // 20 degrees for a standard turn of 3 degrees a second, never more than 90.
    return std::copysign(90 - 90 * std::exp(-0.08377147609363535 * std::abs(turnRate)), turnRate);
}

double TurnRateIndicator::getBallOffset(double slip) { return 0.3359 * getSlipDeflection(slip); }

Trust TurnRateIndicator::drawDial() {
    TurnAndSlip data = TurnAndSlip::read(*context_.sensorManager);
    const Trust trust = data.dropWorse();
    draw(dial_);
    if (data.turnRate.trust == Trust::None) return Trust::None;
    if (data.slip.trust != Trust::None) {
        const core::vector2di middle = origin_;
        origin_.X += s32(square_.getWidth() * getBallOffset(data.slip.value));
        draw(ball_);
        origin_ = middle;
    }
    draw(aircraft_, getBank(data.turnRate.value));
    if (drawText_) {
        readout_.set(data.turnRate.value, 1, L" °/s");
        draw(readout_, 0, -0.5, 0.9, 0.27);
    }
    return trust;
}

void TurnRateIndicatorFactory::loadSetupFromIni(const IniFile& ini, const std::string& section) {
    drawText_ = ini.getFlag(section, "DrawText?");
}

bool TurnRateIndicatorFactory::setup(IniFile& ini, const std::string& section) {
    IniEditor editor(context_, section, {{"DrawText?", L"Draw turnrate text", "1", IniEntry::BOOLEAN}},
                     "PanelSetup.hti");
    if (!editor.run(ini)) return false;
    ini.set(section, "SensorCount", "2");
    ini.set(section, "Sensor0", "-1");
    ini.set(section, "Sensor1", "-1");
    return true;
}
