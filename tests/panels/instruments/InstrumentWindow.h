#pragma once

#include <cmath>

#include "foundation/math/angles.h"
#include "panels/instruments/Flight.h"
#include "support/RunningProgram.h"
#include "support/mouseEvent.h"

/// The program with instruments that show the flight of a test.
class InstrumentWindow : public RunningProgram {
protected:
    /// From the section "P1" of the settings.
    static std::unique_ptr<IPanel> createPanel(IPanelFactory& factory, const char* settings) {
        IniFile ini;
        ini.setFromString(settings);
        factory.loadSetupFromIni(ini, "P1");
        return factory.Create();
    }

    void draw(IPanel& panel, const irr::core::recti& area) {
        engine::beginFrame(window.driver, 0xFF00FF00);
        panel.render(area);
        window.driver.endScene();
    }

    /// Colour on an instrument drawn at `dial`: in radii of its dial, and degrees clockwise from the top.
    irr::video::SColor at(double radii, double degrees) {
        const double radius = radii * dial.getWidth() * 512 / 610 / 2, angle = degrees / degreesPerRadian;
        return window.pixel(irr::s32(std::lround(dial.getCenter().X + radius * std::sin(angle))),
                            irr::s32(std::lround(dial.getCenter().Y - radius * std::cos(angle))));
    }
    static constexpr int size = 300;
    const irr::core::recti dial{50, 60, 50 + size, 60 + size};

    static irr::SEvent mouse(irr::EMOUSE_INPUT_EVENT kind, int x, int y, irr::u32 buttons = 0) {
        return mouseEvent(kind, {x, y}, buttons);
    }

    Flight flight{*context.sensorManager};
};
