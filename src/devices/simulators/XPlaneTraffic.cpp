#include "devices/simulators/XPlaneTraffic.h"

#include "devices/measurements.h"

/// Gives the number of aircraft in the list, with the user's. The record gets one more, without a position,
/// while there is room.
unsigned XPlaneTraffic::reallocTraffic(const Values& values) {
    const auto end = std::find(values.begin() + firstOther, values.end(), 0.f);
    const auto listed = static_cast<unsigned>(end - values.begin());
    const unsigned count = std::min(listed + 1, mostAircraft);
    if (count - firstOther != traffic_.targets.size()) {
        traffic_.deleteTraffic();
        for (unsigned key = firstOther; key < count; ++key) traffic_.targets[key].icaoAddress = key;
    }
    return listed;
}

void XPlaneTraffic::setLatitudes(const Values& degrees, double now) {
    const unsigned count = reallocTraffic(degrees);
    for (unsigned key = firstOther; key < count; ++key) {
        const bool isKnown = isPosition(0, degrees[key]);
        traffic_.targets[key].latitude = isKnown ? degrees[key] : TrafficElement::invalidAngle;
        if (!isKnown) continue;
        histories_[key].positions.OnNewLatitude(degrees[key]);
        hlp_calcTrafficHeading(key, now);
    }
}

void XPlaneTraffic::setLongitudes(const Values& degrees, double now) {
    const unsigned count = reallocTraffic(degrees);
    for (unsigned key = firstOther; key < count; ++key) {
        const bool isKnown = isPosition(degrees[key], 0);
        traffic_.targets[key].longitude = isKnown ? degrees[key] : TrafficElement::invalidAngle;
        if (!isKnown) continue;
        histories_[key].positions.OnNewLongitude(degrees[key]);
        hlp_calcTrafficHeading(key, now);
    }
}

void XPlaneTraffic::setAltitudes(const Values& feet) {
    const unsigned count = reallocTraffic(feet);
    for (unsigned key = firstOther; key < count; ++key) {
        traffic_.targets[key].altitude = areMeasurements(feet[key])
                                             ? static_cast<std::int32_t>(std::lround(feet[key]))
                                             : TrafficElement::invalidInt;
    }
}

void XPlaneTraffic::hlp_calcTrafficHeading(unsigned key, double now) {
    const std::optional<double> bearing = histories_[key].positions.calculateHeading();
    if (!bearing) return;
    // Counted on across north, so that the mean of 359° and 1° is 0°.
    SampleList<double>& bearings = histories_[key].bearings;
    const double previous = bearings.newest().value;
    bearings.addSample(previous + Angle180(*bearing - previous), now);
    traffic_.targets[key].track = static_cast<float>(Angle0to360(bearings.calcLastValueBlured()));
}
