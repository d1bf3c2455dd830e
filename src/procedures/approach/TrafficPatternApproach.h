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
    void insertInIni(IChart* chart, IniFile* file, const std::string& section, unsigned index) const override;

private:
    void raise(double metres) override;
    TrafficCircuit makeCircuit() const;
    struct Join {
        CourseList::const_iterator point;
        double turnRate;  // degrees per second, of the way there
    };
    /// Where an aircraft that isn't in the circuit yet joins that easiest.
    Join chooseJoin(const CourseList& lap, std::size_t finalBegin, std::size_t landing,
                    const CourseElement& aircraft) const;

    bool isLeftTraffic_;
    double tpAltitude_;
};
