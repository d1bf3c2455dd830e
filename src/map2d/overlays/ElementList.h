#pragma once

#include <optional>
#include <string>
#include <vector>

#include "charts/chartElementId.h"
#include "map2d/MapScene.h"
#include "panels/PanelText.h"

/// The elements under the cross of a free map, one of them selected.
class ElementList {
public:
    explicit ElementList(const MapScene& scene) : scene_(scene), text_(scene.context) {}

    /// Searches when the cross has moved.
    void update();
    /// Has the next update() search in any case.
    void invalidate() { searchedAt_.reset(); }

    std::size_t getCount() const { return ids_.size(); }
    /// `noChartElement` while the list is empty.
    int getSelected() const { return ids_.empty() ? noChartElement : ids_[offset_ % ids_.size()]; }
    void selectFirst() { offset_ = 0; }
    void selectNext() { ++offset_; }

    // Rectangles and points are pixels of the panel.

    /// Below the rectangle, and as wide.
    void render(const irr::core::recti& head);
    bool isAt(irr::core::vector2di point) const;
    /// Selects the entry on which a finger came down and was lifted, if that was one.
    void selectAt(irr::core::vector2di pressed, irr::core::vector2di lifted);

private:
    void drawLine(const std::string& utf8, irr::core::recti& entry, irr::video::SColor background);

    const MapScene& scene_;
    PanelText text_;
    std::optional<ChartPosition> searchedAt_;
    std::vector<int> ids_;
    std::vector<irr::core::recti> entries_;  // as they were drawn
    std::size_t offset_ = 0;
};
