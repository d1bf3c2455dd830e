#pragma once

#include "charts/elements/base/BasicElement.h"

/// An element that lies at one place.
class PointElement : public BasicElement {
public:
    ChartPosition getPosition() const final { return position; }
    int getAreaDefiningPointCount() const final { return 1; }
    ChartPosition getAreaDefiningPoint(int) const final { return position; }

    ChartPosition position;

protected:
    using BasicElement::BasicElement;

    /// Sources disagree by up to this about where a radio aid or waypoint lies.
    static constexpr double samePlaceMetres = 3000;
};
