/*
 * Turns the pilot's choice of landing into a procedure: a straight final from 10 or 5 NM, or a
 * left or right circuit. A profile holds just its distance or side; the runway and descent arrive
 * with create(), which has makeFix() place the final approach fix and passes it on to the new
 * procedure. Altitudes come in as feet and leave in metres.
 */
#include "procedures/approach/approachProfiles.h"

#include <algorithm>
#include <limits>

#include "foundation/geo/units.h"
#include "procedures/approach/FinalApproach.h"
#include "procedures/approach/TrafficPatternApproach.h"

namespace {

/// On the centreline, and no nearer or lower than the descent is at `shortestNm`.
FinalApproachFix makeFix(const AppRunway& runway, const Descent& descent, double shortestNm) {
    // The distance is a whole number, so a positive one is at least 1 NM and beyond the shortest
    // of both callers.
    const double distanceNm = descent.distanceNm > 0 ? descent.distanceNm : shortestNm;
    // With an elevation of 500 ft, 300 ft per NM and 0.5 NM, the fix is never below 650 ft.
    const double lowestFt = descent.elevationFt + shortestNm * descent.descentRate;
    return {FinalApproachFix::ByDistance{distanceNm, runway.direction},
            std::max<double>(descent.altitudeFt, lowestFt) * metresPerFoot};
}

class LongFinal final : public IApproachProfile {
public:
    explicit LongFinal(int distanceNm) : distanceNm_(distanceNm) {}

    std::wstring getLabel() const override { return std::to_wstring(distanceNm_) + L"NM Final"; }
    int getFafDistanceNm() const override { return distanceNm_; }
    // There is no circuit to descend to, so nothing caps the altitude of the fix.
    int getHighestFafFt(int) const override { return std::numeric_limits<int>::max(); }
    std::unique_ptr<IProcedure> create(Context& context, const AppRunway& runway, const Descent& descent,
                                       IProcedureFactory* factory) const override {
        constexpr double shortestNm = 0.1;
        return std::make_unique<FinalApproach>(context, runway, makeFix(runway, descent, shortestNm),
                                               factory);
    }

private:
    const int distanceNm_;
};

class TrafficPattern final : public IApproachProfile {
public:
    explicit TrafficPattern(bool isLeftTraffic) : isLeftTraffic_(isLeftTraffic) {}

    std::wstring getLabel() const override {
        return isLeftTraffic_ ? L"Left Traffic Pattern" : L"Right Traffic Pattern";
    }
    int getFafDistanceNm() const override { return 1; }
    // At an elevation of 500 ft this is 1500 ft, the altitude that create() gives the circuit.
    int getHighestFafFt(int elevationFt) const override { return elevationFt + patternHeightFt; }
    std::unique_ptr<IProcedure> create(Context& context, const AppRunway& runway, const Descent& descent,
                                       IProcedureFactory* factory) const override {
        constexpr double shortestNm = 0.5;
        const double patternAltitude = (descent.elevationFt + patternHeightFt) * metresPerFoot;
        return std::make_unique<TrafficPatternApproach>(context, runway, makeFix(runway, descent, shortestNm),
                                                        isLeftTraffic_, patternAltitude, factory);
    }

private:
    static constexpr int patternHeightFt = 1000;

    const bool isLeftTraffic_;
};

}  // namespace

ApproachProfiles makeApproachProfiles() {
    ApproachProfiles profiles;
    for (const int distanceNm : {10, 5}) profiles.push_back(std::make_unique<LongFinal>(distanceNm));
    for (const bool isLeft : {true, false}) profiles.push_back(std::make_unique<TrafficPattern>(isLeft));
    return profiles;
}
