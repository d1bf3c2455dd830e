#include "sensors/core/trafficWarning.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <utility>

#include "foundation/geo/aviation.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "foundation/text/UnitConverter.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "sensors/records/Traffic_Data.h"

namespace {

constexpr double farAway = std::numeric_limits<double>::infinity();

/// The targets within a distance that are outside of the next smaller one.
struct Band {
    const wchar_t* label;
    ISensorHost::MessageLevel level;
    int count = 0;
    bool allHavePosition = true;
    bool allHaveAltitude = true;
    double leastClimb = farAway;  // metres up or down to the target that is nearest in altitude
};

/// In metres. Receivers guess it for targets that don't send their position.
double calcTargetDistance(const TrafficElement& target, const std::optional<ChartPosition>& from) {
    if (target.hasPosition())
        return from ? calcDistance2(*from, {target.longitude, target.latitude}) : farAway;
    switch (target.capabilityIndex) {
        case 8:
            return 1.5 * metresPerNauticalMile;
        case 9:
            return 0.5 * metresPerNauticalMile;
        case 10:
            return 0.25 * metresPerNauticalMile;
        default:
            return farAway;
    }
}

std::wstring describe(const Band& band, const units::UnitConverter& unitConverter) {
    std::wstring text = band.label;
    if (band.allHaveAltitude) {
        const int unit = unitConverter.getDefaultUnit(units::ALTITUDE);
        const double climb = band.leastClimb * units::UnitConverter::lengthFactors[unit][units::M];
        const long rounded = std::lround(climb / 10) * 10;
        text += rounded >= 0 ? L" +" : L" ";
        text += convertToWString(rounded) + unitConverter.getDefaultUnitLabel(units::ALTITUDE) + L" ";
    }
    text += band.allHavePosition ? L" ADS-B " : L" Mode-S/C ";
    return text + convertToWString(band.count) + L"x\n";
}

/// As transponders send it: a registration is painted with a hyphen, but sent without one.
std::string toSentCallSign(std::string_view callSign) {
    std::string sent = convertStringToUpper(callSign);
    std::erase_if(sent, [](char ch) { return ch == '-' || ch == ' '; });
    return sent;
}

bool hasCallSign(const TrafficElement& target, const ISensorHost::OwnAircraft& own) {
    const std::string callSign = toSentCallSign(own.callsign);
    return !callSign.empty() && callSign == toSentCallSign(target.name);
}

/// Edited files have 0 for an address that is missing or can't be read.
bool hasAddress(const ISensorHost::OwnAircraft& own) { return own.icaoAddress > 0; }

}  // namespace

bool isSameAircraft(const TrafficElement& target, const ISensorHost::OwnAircraft& own) {
    return (hasAddress(own) && target.icaoAddress == own.icaoAddress) || hasCallSign(target, own);
}

bool isProfileOf(const TrafficElement& own, const ISensorHost::OwnAircraft& profile) {
    return hasAddress(profile) ? own.icaoAddress == profile.icaoAddress : hasCallSign(own, profile);
}

std::optional<double> calcClimb(const TrafficElement& target, const OwnFlight& own) {
    if (!target.hasAltitude() || !own.altitude) return {};
    const double climb =
        convertPressureAltitude2MSL(target.altitude * metresPerFoot, own.seaLevelPressure) - *own.altitude;
    return std::isfinite(climb) ? std::optional(climb) : std::nullopt;
}

bool isAtOwnHeight(std::optional<double> climb, int withinFt) {
    return !climb || std::abs(*climb) <= withinFt * metresPerFoot;
}

bool isOutsideBand(const TrafficElement& target, const OwnFlight& own, int bandFt, BandEdge edge) {
    // Metres between a height above the sea and one by the standard pressure, in any weather
    constexpr double greatestDeviation = 750;
    const double band = std::abs(bandFt * metresPerFoot);
    if (band == 0 || !target.hasAltitude()) return false;
    if (const std::optional<double> climb = calcClimb(target, own); climb && !own.isPressureSetByHand)
        return edge == BandEdge::Inside ? std::abs(*climb) > band : std::abs(*climb) >= band;
    return own.heightAboveSea &&
           std::abs(target.altitude * metresPerFoot - *own.heightAboveSea) > band + greatestDeviation;
}

double Threat::calcSeparation() const {
    constexpr double weight = 0.5 * metresPerNauticalMile / (ownHeightFt * metresPerFoot);
    return std::hypot(distance, weight * climb.value_or(0));
}

ISensorHost::MessageLevel getDistanceLevel(double distance) {
    const double nauticalMiles = distance / metresPerNauticalMile;
    if (nauticalMiles < 0.5) return ISensorHost::RED;
    if (nauticalMiles < 1) return ISensorHost::YELLOW;
    return nauticalMiles < 2 ? ISensorHost::GREY : ISensorHost::GREEN;
}

std::wstring describeTarget(const wchar_t* label, const TrafficElement& target, const OwnFlight& own) {
    std::wstring text;
    const std::string name = stripSpaces(target.name);
    if (!name.empty()) text += L" Callsign: " + convertUtf8ToWString(name);
    if (target.hasPosition() && own.position && own.heading) {
        const double bearing = calcBearing2(*own.position, {target.longitude, target.latitude});
        const long hour = std::lround(Angle0to360(bearing - *own.heading) / 30);
        text += L" (" + convertToWString(hour == 0 ? 12 : hour) + L" o'clock)";
    }
    return text.empty() ? text : label + text;
}

std::optional<TrafficWarning> calcTrafficWarning(const Traffic_Data& traffic, const OwnFlight& own,
                                                 int altitudeBandFt,
                                                 const units::UnitConverter& unitConverter) {
    std::array bands = {Band{L"<0.5NM", ISensorHost::RED}, Band{L"<1.0NM", ISensorHost::YELLOW},
                        Band{L"<2.0NM", ISensorHost::GREY}};
    Threats threats;
    const TrafficElement* closest = nullptr;
    double leastSeparation = farAway;

    for (const auto& [address, target] : traffic.targets) {
        if (isSameAircraft(target, own.aircraft)) continue;
        if (isOutsideBand(target, own, altitudeBandFt, BandEdge::Inside)) continue;
        const std::optional<double> climb = calcClimb(target, own);
        const double distance = calcTargetDistance(target, own.position);
        const auto band = std::ranges::find(bands, getDistanceLevel(distance), &Band::level);
        if (band == bands.end()) continue;

        const Threat& threat = threats[address] = {distance, climb};
        ++band->count;
        if (!target.hasPosition()) band->allHavePosition = false;
        if (!climb) band->allHaveAltitude = false;
        if (climb && std::abs(*climb) < std::abs(band->leastClimb)) band->leastClimb = *climb;
        if (const double separation = threat.calcSeparation(); separation < leastSeparation) {
            closest = &target;
            leastSeparation = separation;
        }
    }
    if (!closest) return {};

    TrafficWarning warning = {L"TRAFFIC WARNING:\n", ISensorHost::GREEN, std::move(threats)};
    for (const Band& band : bands) {
        if (band.count == 0) continue;
        warning.text += describe(band, unitConverter);
        warning.level = std::max(warning.level, band.level);
    }
    warning.text += describeTarget(L"Closest:", *closest, own);
    if (warning.text.back() == L'\n') warning.text.pop_back();
    return warning;
}
