#pragma once

#include <array>
#include <vector>

#include "foundation/irrlicht.h"

class Drawer2D;
class FlexibleFont;

/// The scale of an airspeed indicator, with the limits of one aircraft. All speeds are whole numbers of one
/// unit, all angles degrees clockwise from the top.
struct SpeedDial {
    // In knots to begin with. Of the two lines, one at 0 or below isn't there.
    int min, max;              // of the scale
    int greenStart, greenEnd;  // normal operation
    int yellowEnd;             // caution from there on up to the red line
    int blueLine;
    int whiteStart, whiteEnd;  // flaps

    double exponent;    // 1 spreads the speeds evenly, more crowds the low ones
    int labelStep;      // 0 for the usual one
    int magnitude = 1;  // 10, 100 and so on where the unit makes the numbers large: it has fewer ticks

    /// The same in another unit, with a scale that begins and ends at full tens.
    SpeedDial inUnit(double unitsPerKnot) const;

    /// From 20° for the lowest speed to 340° for the highest one, and a bit beyond.
    double getAngle(double speed) const;
    /// False when the aircraft's data or the settings leave no scale that a needle could point at.
    bool isReadable() const { return min < max && exponent > 0; }

    /// Draws the scale as a disc that fills a viewport of `size` × `size` pixels. Without a font it has no
    /// figures.
    void draw(Drawer2D& drawer, FlexibleFont* font, int size) const;

    struct Label {
        int speed;
        irr::core::recti place;
    };
    /// The figures that have room in the font's present size. An even scale has them at even steps.
    std::vector<Label> getLabels(const irr::gui::IGUIFont& font, int size) const;

private:
    struct Band {
        int from, to;
        double width;  // in radii of the dial, from its edge inwards
        irr::video::SColor color;

        /// Speeds that the aircraft doesn't have are 0 or below.
        bool isThere() const { return 0 < from && from < to; }
    };
    int getTickStep() const { return 5 * magnitude; }
    std::array<Band, 3> getBands() const;
    double getBandStart(int speed) const;

    irr::core::vector2df getPlace(double speed, double radii, int size) const;
    void drawTicks(Drawer2D& drawer, int size) const;
    irr::core::recti getLabelPlace(int speed, const irr::gui::IGUIFont& font, int size) const;
    void drawLabels(FlexibleFont& font, int size) const;
};
