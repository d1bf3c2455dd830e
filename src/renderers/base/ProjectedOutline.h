#pragma once

#include <vector>

#include "foundation/irrlicht.h"

class OutlineElement;
class Projection;

/// An airspace or a feature of the ground in pixels. One serves element after element, and keeps its storage.
class ProjectedOutline {
public:
    using Points = irr::core::array<irr::core::vector2df>;

    ProjectedOutline();

    /// Projects only the bounding box, which is enough to drop most elements. Both arguments have to last
    /// while the operations below are used.
    void begin(const OutlineElement& element, const Projection& projection);
    const irr::core::rectf& getBox() const { return box_; }
    /// Edges count.
    bool isBoxInView() const;

    /// The caller may change them.
    Points& projectPoints();

    /// Of the outline as a closed one. Projects the points when the tap is in the box.
    bool contains(irr::core::vector2di tap);
    /// Of the projected points as a closed outline, or within so many pixels of the view.
    bool isAnyEdgeInView(int margin) const;

private:
    const OutlineElement* element_ = nullptr;
    const Projection* projection_ = nullptr;
    irr::core::rectf box_;
    Points points_;
    std::vector<irr::core::vector2d<double>> polygon_;
};
