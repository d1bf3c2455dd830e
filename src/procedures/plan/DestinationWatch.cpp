#include "procedures/plan/DestinationWatch.h"

#include <cmath>

#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "procedures/ownAircraft.h"
#include "shell/IScreen.h"

constexpr double warningHeightFt = 600;
constexpr int warningMs = 1000;

constexpr double reminderHeightFt = 1500;
constexpr double reminderMetres = 2 * metresPerNauticalMile;
constexpr int reminderMs = 120000;

void DestinationWatch::update(IScreen& screen, const Aircraft& aircraft, const ChartPosition& airport,
                              int elevationFt, const std::wstring& reminder) {
    const double heightFt = std::round(aircraft.altitudeMetres / metresPerFoot - elevationFt);
    if (std::abs(heightFt) < warningHeightFt && !isTaxiing(aircraft.groundSpeedKnots)) {
        const std::wstring tens = std::to_wstring(static_cast<int>(heightFt) / 10 * 10);
        screen.setMessage(&warningOwner_, L"Altitude Warning:\n" + tens + L" ft above dest.", IScreen::RED,
                          warningMs);
    }

    const bool isDue = !reminder.empty() && std::abs(heightFt) < reminderHeightFt &&
                       calcDistance2(aircraft.position, airport) < reminderMetres;
    if (isDue && !reminderShown_)
        screen.setMessage(&reminderOwner_, L"!\n!\n!\n          " + reminder + L"          \n!\n!\n!",
                          IScreen::RED, reminderMs);
    reminderShown_ = isDue;
}
