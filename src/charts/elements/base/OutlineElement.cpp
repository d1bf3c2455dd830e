/*
 * Derives the box and its area from the vertices, overwriting the previous result.
 */
#include "charts/elements/base/OutlineElement.h"

#include "foundation/geo/geodesy.h"

bool OutlineElement::recalculateBoundingBox() {
    BoundingBox& box = boundingBox;
    box.valid = calculateBoundingBox(box.northWest, box.southEast, box.areaSquareMetres, vertices);
    return box.valid;
}
