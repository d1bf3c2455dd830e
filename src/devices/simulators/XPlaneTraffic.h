#pragma once

#include <array>

#include "devices/simulators/XPlanePositionStack.h"
#include "foundation/math/SampleList.h"
#include "sensors/records/Traffic_Data.h"

/// Keeps a traffic record up to date with the aircraft that X-Plane lists. It tells no tracks: they come from
/// how the aircraft move.
class XPlaneTraffic {
public:
    static constexpr unsigned mostAircraft = 8;
    /// One for each aircraft, the user's own first. A 0 ends the list.
    using Values = std::array<float, mostAircraft>;

    explicit XPlaneTraffic(Traffic_Data& traffic) : traffic_(traffic) {}

    // `now` is in seconds.
    void setLatitudes(const Values& degrees, double now);
    void setLongitudes(const Values& degrees, double now);
    void setAltitudes(const Values& feet);

private:
    static constexpr unsigned firstOther = 1;

    struct History {
        XPlanePositionStack positions;
        SampleList<double> bearings{{.resolution = 0.001, .sigma = 2, .angles = true}, 0, 0};
    };

    unsigned reallocTraffic(const Values& values);
    void hlp_calcTrafficHeading(unsigned key, double now);

    Traffic_Data& traffic_;
    std::array<History, mostAircraft> histories_;
};
