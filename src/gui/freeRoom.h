#pragma once

#include <compare>
#include <cstdint>
#include <vector>

#include "foundation/irrlicht.h"

/// What something drawn over the user interface may cover.
struct OccupiedArea {
    /// What a panel shows, whatever else is read or scrolled, what takes a value, and what may be the way
    /// out.
    enum Kind { Value, Text, Field, Button };

    irr::core::recti place;
    Kind kind;

    bool operator==(const OccupiedArea&) const = default;
};

/// Adds all that can be read or tapped in the user interface, the foremost first. True when a window hides or
/// blocks all that lies behind the user interface.
bool findOccupiedAreas(const irr::gui::IGUIEnvironment& gui, std::vector<OccupiedArea>& areas);

/// How much is covered. Any control or text counts more than all that panels show.
struct CoveredRoom {
    std::int64_t controls = 0;  // 1 for texts alone
    std::int64_t values = 0;
    auto operator<=>(const CoveredRoom&) const = default;
};

/// Where a box covers the least.
struct FreePlace {
    irr::core::position2di corner;  // the upper left one
    CoveredRoom covered;
};

/// The place nearest to the usual one of those as free; all lie in the room, if the box fits into it.
FreePlace findFreePlace(const irr::core::recti& usual, const irr::core::recti& room,
                        const std::vector<OccupiedArea>& areas);
