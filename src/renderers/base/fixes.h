#pragma once

// What waypoints, radio aids and airways have in common.

#include "charts/elements/AirwayElement.h"
#include "charts/elements/WaypointElement.h"
#include "charts/elements/base/NavaidElement.h"
#include "map2d/labels/RGDContent.h"

static_assert(WaypointElement::lowAltitudeBit == NavaidElement::lowAltitudeBit &&
              WaypointElement::highAltitudeBit == NavaidElement::highAltitudeBit &&
              WaypointElement::airwaysBit == NavaidElement::airwaysBit &&
              AirwayElement::lowAltitudeBit == NavaidElement::lowAltitudeBit &&
              AirwayElement::highAltitudeBit == NavaidElement::highAltitudeBit);

/// `flags` are those of readKindInfo(), the options those of either map.
bool isOnShownLevel(unsigned flags, const auto& options) {
    return ((flags & NavaidElement::lowAltitudeBit) && options.lowIFR) ||
           ((flags & NavaidElement::highAltitudeBit) && options.highIFR);
}

bool isOnShownAirway(unsigned flags, const auto& options) {
    return (flags & NavaidElement::airwaysBit) && isOnShownLevel(flags, options);
}

/// How large a fix is and how its label looks, in one of the chart styles.
struct FixStyle {
    float symbolScale;
    irr::u32 textColor;
    float textScale;
    irr::u32 backgroundColor;
    bool withBackground;

    LabelLook getLabelLook() const {
        LabelLook look{.color = textColor, .scale = textScale, .withBackground = withBackground};
        if (withBackground) look.backgroundColor = backgroundColor;
        return look;
    }
};
