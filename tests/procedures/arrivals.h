#pragma once

#include <sstream>
#include <vector>

#include "procedures/GuidedAircraft.h"

/// North and south of the equator, on the prime meridian and on the date line.
inline constexpr ChartPosition destinations[] = {{10, 50}, {-70, -33}, {0.001, 51}, {179.999, -17}};

struct Arrival {
    int destination;  // its index
    GuidedAircraft aircraft;
    std::string description;
};

/// From all round the destinations and on all sorts of headings, in calm air and in 20 kt of wind.
inline std::vector<Arrival> listArrivals(double metresAway, double altitude) {
    std::vector<Arrival> arrivals;
    for (int i = 0; i < 12; ++i) {
        for (const double windKnots : {0, 20}) {
            const int destination = i % std::ssize(destinations);
            const double bearing = 30 * i, heading = 100 * i % 360, windTo = 70 * i % 360;
            std::ostringstream text;
            text << "destination " << destination << ", from " << bearing << ", heading " << heading << ", "
                 << windKnots << " kt to " << windTo;
            arrivals.push_back({destination,
                                {.position = moveAlong(destinations[destination], bearing, metresAway),
                                 .altitude = altitude,
                                 .heading = heading,
                                 .windKnots = directionOf(windTo) * windKnots},
                                text.str()});
        }
    }
    return arrivals;
}

/// Metres from a point of a line: X to the right of its course, Y ahead.
inline FlatVector seenFrom(const ChartPosition& point, double course, const ChartPosition& position) {
    const FlatVector offset = toFlat(point, position);
    return {offset.dotProduct(directionOf(course + 90)), offset.dotProduct(directionOf(course))};
}
