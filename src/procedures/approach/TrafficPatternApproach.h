#pragma once

#include "procedures/approach/IApproach.h"

class TrafficCircuit;

/// Joins the traffic circuit where that is easiest and follows it to the threshold. For a go-around the
/// course list leads on over the runway and round the circuit, back to where it was joined.
class TrafficPatternApproach final : public IApproach {
public:
    static constexpr const char* appId = "TrafficPatternApproach";

    /// The pattern altitude is in metres.
    TrafficPatternApproach(Context& context, const AppRunway& runway, const FinalApproachFix& fix,
                           bool isLeftTraffic, double tpAltitude, IProcedureFactory* factory);
    TrafficPatternApproach(Context& context, const IniFile* file, const std::string& section, unsigned index,
                           IProcedureFactory* factory);

    std::string getAppId() const override { return appId; }
    void calculateCourseList(ChartPosition start, double startAltitude, double startCourse) override;
    void updatePosRelated(ChartPosition position, double altitudeMetres, double groundSpeedKnots,
                          double headingDegrees) override;
    /// The list ends where the circuit is joined, so that counts only after the upwind.
    bool shallSwitchToNextProc() override { return IApproach::shallSwitchToNextProc() && hasBeenOnUpwind_; }
    void insertInIni(IChart* chart, IniFile* file, const std::string& section, unsigned index) const override;

private:
    void raise(double metres) override;
    bool mayCutTurns() const override { return false; }  // it would leave the final before the runway
    TrafficCircuit makeCircuit() const;

    bool isLeftTraffic_;
    double tpAltitude_;

    // The upwind's first and last point in the course list
    std::size_t upwindBegin_ = 0;
    std::size_t upwindEnd_ = 0;
    bool hasBeenOnUpwind_ = false;  // since the list was calculated
};
