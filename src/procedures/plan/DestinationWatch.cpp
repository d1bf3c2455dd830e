#include "procedures/plan/DestinationWatch.h"

#include <cmath>

#include "charts/elements/AirportElement.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "procedures/ownAircraft.h"
#include "shell/IScreen.h"

constexpr double warningHeightFt = 600;
constexpr double warningMetres = 5 * metresPerNauticalMile;
constexpr int warningMs = 1000;

constexpr double reminderHeightFt = 1500;
constexpr double reminderMetres = 2 * metresPerNauticalMile;
constexpr int reminderMs = 120000;

void DestinationWatch::update(IScreen& screen, const Aircraft& aircraft, const AirportElement& airport,
                              const std::wstring& reminder) {
    const double distance = calcDistance2(aircraft.position, airport.position);
    const bool hasElevation = airport.elevationFt != AirportElement::unknownElevation;
    const double heightFt =
        std::round(hasElevation ? aircraft.altitudeMetres / metresPerFoot - airport.elevationFt
                                : aircraft.aboveGroundMetres.value_or(0) / metresPerFoot);
    if (hasElevation && distance < warningMetres && std::abs(heightFt) < warningHeightFt &&
        !isTaxiing(aircraft.groundSpeedKnots)) {
        const std::wstring tens = std::to_wstring(static_cast<int>(heightFt) / 10 * 10);
        screen.setMessage(&warningOwner_, L"Altitude Warning:\n" + tens + L" ft above dest.", IScreen::RED,
                          warningMs);
    }

    const bool isDue =
        !reminder.empty() && std::abs(heightFt) < reminderHeightFt && distance < reminderMetres;
    if (isDue && !reminderShown_)
        screen.setMessage(&reminderOwner_, L"!!! " + reminder + L" !!!", IScreen::RED, reminderMs);
    reminderShown_ = isDue;
}
