/*
 * Turns the samples of a PointCall into things to draw: a crossed airspace becomes a rectangle of
 * pixels, and a sample of the plan is tested for being a corner. Both functions only read the
 * call. The box needs heights that are already filled in.
 */
#include "sideview/profileShapes.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "charts/elements/AirspaceElement.h"
#include "foundation/geo/aviation.h"
#include "foundation/geo/units.h"

using namespace irr;

core::recti getAirspaceBox(const ProfileFrame& frame, const PointCall& call,
                           const PointCall::CrossedAirspace& crossing, const AirspaceElement& airspace,
                           double seaLevelPressure) {
    // The + 1 takes in endSample itself, so it must be below the sample count.
    const auto ground = std::ranges::minmax(
        std::span(call.heights).subspan(crossing.firstSample, crossing.endSample - crossing.firstSample + 1));
    const auto getY = [&](int feet, AirspaceElement::AltitudeReference reference, double groundMetres) {
        constexpr double aboveAllAir = 40000;
        double metres = feet * metresPerFoot;
        // Over ground from 200 to 500 m, 1000 ft (304.8 m) gives 804.8 m as a top and 504.8 m as a
        // bottom. A limit of 0 ft stays at sea level.
        if (reference == AirspaceElement::AGL && feet > 0) metres += groundMetres;
        if (reference == AirspaceElement::FL)
            metres = convertPressureAltitude2MSL(std::min(metres, aboveAllAir), seaLevelPressure);
        return static_cast<s32>(frame.getY(metres));
    };
    constexpr int noLimit = AirspaceElement::noLimit;
    return {static_cast<s32>(std::lround(frame.getX(crossing.firstSample))),
            airspace.topFt == noLimit ? 0 : getY(airspace.topFt, airspace.topReference, ground.max),
            static_cast<s32>(std::lround(frame.getX(crossing.endSample))),
            airspace.bottomFt == noLimit ? frame.area.getHeight()
                                         : getY(airspace.bottomFt, airspace.bottomReference, ground.min)};
}

bool isRouteVertex(const PointCall& call, std::uint32_t sample) {
    // Returning for both ends here guarantees that the two neighbours exist below.
    if (sample == 0 || sample + 1 == call.count) return true;
    const std::uint32_t before = sample - 1, after = sample + 1;
    if (call.flags[before] != call.flags[sample] || call.flags[after] != call.flags[sample]) return true;
    constexpr double leastBendMetres = 0.1;
    const auto& altitudes = call.altitudes;
    // Altitudes of 100, 200 and 300 m differ by 0 and make no corner; 100, 200 and 250 m differ by
    // 50 and do.
    return std::abs((altitudes[after] - altitudes[sample]) - (altitudes[sample] - altitudes[before])) >
           leastBendMetres;
}
