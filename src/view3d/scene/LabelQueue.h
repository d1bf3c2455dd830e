#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/geo/ChartPosition.h"
#include "foundation/irrlicht.h"

class ViewCamera;
class ICanvas;

/// See Map3D::renderLabel().
struct SortedLabel {
    ChartPosition position;
    double labelAltitude = 0;
    double stemAltitude = 0;
    int verticalOffset = 0;
    bool withStem = false;
    irr::video::SColor textColor = 0xffffffff;
    bool withBox = false;
    std::optional<irr::video::SColor> boxColor = std::nullopt;
    double distance = 0;
};

/// The labels of one frame. The same ones in the next allocate nothing.
class LabelQueue {
public:
    /// Labels fade out towards the range, which is in metres.
    LabelQueue(double viewRange, irr::core::dimension2di screen) : viewRange_(viewRange), screen_(screen) {}

    void clear() { order_.clear(); }
    /// Replaces one at the same distance in whole feet.
    void add(std::string_view utf8, const SortedLabel& label);

    /// From far to near.
    void draw(ICanvas& canvas, const ViewCamera& camera, ChartPosition aircraft);

private:
    struct Entry {
        std::string utf8;
        std::wstring text;
        SortedLabel label;
    };
    void renderLabelNow(const Entry& entry, ICanvas& canvas, const ViewCamera& camera,
                        ChartPosition aircraft) const;

    const double viewRange_;
    const irr::core::dimension2di screen_;
    std::vector<Entry> entries_;                      // as they came; those of earlier frames may follow
    std::vector<std::pair<int, std::size_t>> order_;  // negated feet and index of this frame's
};
