#pragma once

#include <vector>

#include "charts/elements/base/BasicElement.h"

struct BoundingBox {
    ChartPosition northWest;
    ChartPosition southEast;
    bool valid = false;  ///< It takes two vertices.
    double areaSquareMetres = 0;
};

/// An element that is a line or an area through a list of vertices.
class OutlineElement : public BasicElement {
public:
    /// The first vertex; 0, 0 without any.
    ChartPosition getPosition() const final { return vertices.empty() ? ChartPosition{} : vertices.front(); }
    int getAreaDefiningPointCount() const final { return static_cast<int>(vertices.size()); }
    ChartPosition getAreaDefiningPoint(int index) const final { return vertices[index]; }

    /// Reading does this itself; whoever fills in vertices calls it afterwards. Answers whether the box is
    /// valid.
    bool recalculateBoundingBox();

    std::vector<ChartPosition> vertices;
    BoundingBox boundingBox;

protected:
    using BasicElement::BasicElement;
};
