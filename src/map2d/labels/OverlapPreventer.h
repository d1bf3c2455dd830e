#pragma once

#include <list>

#include "foundation/irrlicht.h"

struct OverlapRecord {
    OverlapRecord(const irr::core::rect<double>& rectangle, void* payload, int id, double weight)
        : weight(weight), rectangle(rectangle), payload(payload), id(id) {}

    double weight;  // heavier ones move less
    irr::core::rect<double> rectangle;
    void* payload;  // this and the id are the caller's own
    int id;
};

/// A handful of rectangles that are pushed apart at once, where the label solver would be too much.
class OverlapPreventer : public std::list<OverlapRecord> {
public:
    /// Until none has a corner inside another. Rectangles that only cross each other stay.
    void overlapSolver(int maxPasses);
};

irr::core::rect<double> toRectf64(const irr::core::recti& rectangle);
/// Rounds half away from zero.
irr::core::recti toRects32(const irr::core::rect<double>& rectangle);
