#include "procedures/plan/DestinationWatch.h"

#include <algorithm>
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

bool DestinationWatch::Heights::haveRisen() const {
    constexpr double climbFt = 300;
    return highestFt - lowestFt > climbFt;
}

void DestinationWatch::OnPassed(const AirportElement& airport) {
    passed_ = {airport.position, airport.elevationFt};
}

void DestinationWatch::update(IScreen& screen, const Aircraft& aircraft, const AirportElement* airport,
                              const std::wstring& reminder) {
    const bool isOnGround = isTaxiing(aircraft.groundSpeedKnots, aircraft.aboveGroundMetres);
    if (passed_ && (isOnGround || (flown_ && flown_->haveRisen()) ||
                    calcDistance2(aircraft.position, passed_->position) > reminderMetres))
        passed_.reset();
    if (!passed_ && !airport) return flown_.reset();
    const Field field = passed_ ? *passed_ : Field{airport->position, airport->elevationFt};

    const double distance = calcDistance2(aircraft.position, field.position);
    const bool hasElevation = field.elevationFt != AirportElement::unknownElevation;
    const double heightFt =
        std::round(hasElevation ? aircraft.altitudeMetres / metresPerFoot - field.elevationFt
                                : aircraft.aboveGroundMetres.value_or(0) / metresPerFoot);
    if (hasElevation && distance < warningMetres && std::abs(heightFt) < warningHeightFt && !isOnGround) {
        const std::wstring tens = std::to_wstring(static_cast<int>(heightFt) / 10 * 10);
        screen.setMessage(&warningOwner_, L"Altitude Warning:\n" + tens + L" ft above dest.", IScreen::RED,
                          warningMs);
    }

    if (std::abs(heightFt) >= reminderHeightFt || distance >= reminderMetres)
        flown_.reset();
    else if (isReminderDue(heightFt, isOnGround) && !reminder.empty())
        screen.setMessage(&reminderOwner_, L"!!! " + reminder + L" !!!", IScreen::RED, reminderMs);
}

/// When he arrives, and after each climb when he comes down again.
bool DestinationWatch::isReminderDue(double heightFt, bool isOnGround) {
    constexpr double descentFt = 150;
    const bool isDue = !flown_ || (flown_->haveRisen() && flown_->highestFt - heightFt > descentFt);
    if (isDue || isOnGround || heightFt < flown_->lowestFt) flown_ = {heightFt, heightFt};
    flown_->highestFt = std::max(flown_->highestFt, heightFt);
    return isDue && !isOnGround;
}
