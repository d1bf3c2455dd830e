#include "devices/simulators/XPlanePositionStack.h"

#include <utility>

#include "foundation/geo/geodesy.h"

void XPlanePositionStack::take(Member<Position, std::optional<double>> coordinate, double value) {
    if (newest_.*coordinate == value) return;
    if (newest_.isComplete()) previous_ = std::exchange(newest_, {});
    newest_.*coordinate = value;
}

std::optional<double> XPlanePositionStack::calculateHeading() const {
    if (!newest_.isComplete() || !previous_.isComplete()) return {};
    return calcBearing2({*previous_.longitude, *previous_.latitude}, {*newest_.longitude, *newest_.latitude});
}
