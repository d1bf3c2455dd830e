#pragma once

#include <set>
#include <utility>

class Map2D;

/// The lines and areas that have been drawn into a tile. The chart lists each in every area that it touches.
class DrawnIds {
public:
    void clear() { drawn_.clear(); }

    /// Notes the id. A selected element is drawn on top, however often it has been.
    bool shallDraw(const Map2D& map, int id, bool selected) {
        return selected || drawn_.emplace(&map, id).second;
    }

private:
    std::set<std::pair<const Map2D*, int>> drawn_;  // maps on one page take turns in the middle of a tile
};
