#include "charts/elements/airport/AirportSketch.h"

#include <algorithm>
#include <cmath>

#include "charts/elements/AirportElement.h"
#include "charts/elements/airport/runwayGeometry.h"
#include "charts/elements/airport/runways.h"
#include "foundation/geo/geodesy.h"

static irr::core::vector3d<double> locateEnd(const AirportElement& airport, const Runway& runway, bool end0) {
    int elevationFt = 0;
    ChartPosition threshold;
    selectThreshholdElevation(airport, runway, end0, elevationFt);
    selectThreshholdPosition(airport, runway, end0, threshold);
    return ChartPosition2Vector3df64(airport.position, threshold, elevationFt);
}

RunwaySketch::RunwaySketch(const AirportElement& airport, const Runway& sketched)
    : runway(&sketched), end0(locateEnd(airport, sketched, true)), end1(locateEnd(airport, sketched, false)) {
    correctThreshholdPosition(sketched, end0, end1);
}

AirportSketch::AirportSketch(const AirportElement& airport)
    : origin_(airport.position), eastPoint_(airport.position) {
    // At a larger airport an estimated water lane would lie across the runways on land.
    const bool estimatesWater = airport.runways.size() <= 2 || std::ranges::all_of(airport.runways, isWater);
    for (const Runway& runway : airport.runways)
        if (runway.hasAnyThreshold() || (isLongerThanAPad(runway) && (estimatesWater || !isWater(runway))))
            addRunwaySketch({airport, runway});
}

void AirportSketch::addRunwaySketch(const RunwaySketch& sketch) {
    runways_.push_back(sketch);
    for (const auto& end : {sketch.end0, sketch.end1}) {
        minX_ = std::min(minX_, static_cast<float>(end.X));
        maxX_ = std::max(maxX_, static_cast<float>(end.X));
        minZ_ = std::min(minZ_, static_cast<float>(end.Z));
        maxZ_ = std::max(maxZ_, static_cast<float>(end.Z));
        const auto distance = static_cast<float>(std::hypot(end.X, end.Z));
        if (distance > radius_) {
            radius_ = distance;
            eastPoint_ = Vector3df642ChartPosition(origin_, {radius_, 0, 0});
        }
    }
}

float AirportSketch::calculatePositionFactor(const irr::core::recti& rectangle) const {
    constexpr double filledShare = 0.7;
    // Within a metre of the origin, or without a runway, nothing limits the scale.
    const auto fit = [](int pixels, float minimum, float maximum) {
        const float reach = std::max(-minimum, maximum);
        return reach > 1 ? static_cast<float>(static_cast<int>(pixels * filledShare) / 2) / reach : 1.f;
    };
    return std::min({1.f, fit(rectangle.getWidth(), minX_, maxX_), fit(rectangle.getHeight(), minZ_, maxZ_)});
}
