#pragma once

#include <optional>
#include <string>

#include "foundation/geo/ChartPosition.h"
#include "map2d/labels/RectangleGradientDescent.h"

class ConcurrentRectangleGradientDescent;
class Map2D;
class RGDContent;

/// Draws label boxes that hold something else than a text. It outlives them.
class IRGDCallback {
public:
    virtual ~IRGDCallback() = default;

    /// At Map2D::calcFinalRGDContentRect(), with the whole window as viewport.
    virtual void render(const RGDContent& box, Map2D& map, const irr::core::recti* clip) = 0;
};

/// What a label belongs to, and where it would like to be.
struct LabelPlace {
    enum class Side {
        OfScreen,  // at an angle of 0 above the anchor, at 90 to its right
        OfMap,     // to its north and to its east, however the map is turned
        None,      // right on the anchor, and others make room for it
    };

    ChartPosition anchor;
    double angle = 0;  // degrees
    // The symbol around the anchor, in pixels. The label touches it.
    double anchorWidth = 0;
    double anchorHeight = 0;
    Side side = Side::OfScreen;
};

struct LabelLook {
    irr::video::SColor color = 0xffffffff;
    std::optional<irr::video::SColor> backgroundColor = std::nullopt;  // else the text's, darkened
    bool alwaysShow = false;                                           // also on a map that is far away
    float scale = 1;
    bool withBackground = false;  // else it is surrounded by black or white
    bool centreLines = false;
};

/// A box beside a symbol of the map, which the solver moves out of the way of others.
class RGDContent {
public:
    struct Text {
        irr::scene::SMeshBuffer letters;
        irr::core::dimension2du dimension;  // of the letters at scale 1
        float scale = 1;
        irr::video::SColor halo;             // where there is no background
        irr::scene::SMeshBuffer background;  // around (0, 0); empty for none
    };

    /// How the map lies for the solver, which works in pixels of the screen. One for all boxes that it moves
    /// apart, or their distances would be wrong.
    struct Frame {
        ChartPosition centre;
        double rotationDeg = 0;
        double metresPerPixel = 1;
    };

    /// Until it is solved the box lies about where it would like to.
    RGDContent(const LabelPlace& place, irr::core::dimension2du size, const Frame& frame);
    RGDContent(const RGDContent&) = delete;
    RGDContent& operator=(const RGDContent&) = delete;

    /// Gives the solver a rectangle for it, unless the solver runs.
    void calculateRGDRect(ConcurrentRectangleGradientDescent& solver, const Frame& frame);
    /// Goes to where the solver, which has ended, has put that rectangle.
    void backAnnotatePosition(const Frame& frame);

    /// Of the box's middle.
    ChartPosition getLabelPosition() const { return labelPosition_; }
    irr::core::dimension2du getSize() const { return size_; }

    // Either a text, or who draws the box and for which element.
    std::optional<Text> text;
    IRGDCallback* callback = nullptr;
    long long elementId = -1;

private:
    /// Radians.
    double getScreenAngle(const Frame& frame) const;

    const LabelPlace place_;
    const irr::core::dimension2du size_;
    ChartPosition labelPosition_;
    RectangleGradientDescent::Box solverLimit_;  // of a box that stays on its anchor
    const RectangleGradientDescent::Entry* solverRectangle_ = nullptr;
};
