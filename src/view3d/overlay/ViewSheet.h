#pragma once

#include <cmath>
#include <optional>

#include "view3d/FlightData.h"
#include "view3d/ICanvas.h"
#include "view3d/ViewOptions.h"

namespace units {
class UnitConverter;
}

/// In multiples of the font's own size.
inline constexpr float largeText = 1.4f;

/// Of a box with a current value.
enum class ValuePart { Whole, Box, Figures };

/// What all indicators over the scene draw from and on, for one frame.
class ViewSheet {
public:
    /// `line` is storage for texts that outlives the frame.
    ViewSheet(ICanvas& canvas, irr::core::dimension2di panel, int screenHeight, const ViewSetup& setup,
              const FlightData& flight, const units::UnitConverter& units, std::wstring& line);

    // Texts, each valid until the next

    std::wstring& startText(const wchar_t* start = L"") const { return line_ = start; }
    /// Rounded to a whole number, or "n/A".
    const wchar_t* toText(std::optional<double> value) const;

    // Shapes

    void drawStroke(irr::core::vector2di from, irr::core::vector2di to, int width,
                    irr::video::SColor color = white) const;
    void drawTick(irr::core::vector2di from, irr::core::vector2di to, irr::video::SColor color = white) const;
    /// A box with a pointer of that length at its right side.
    void drawPointedBox(const irr::core::recti& box, double pointerLength, irr::video::SColor color) const;
    /// In the top of a bar, in a row of that height or as high as it needs. Not where something stands that
    /// matters more.
    void drawTitle(const std::wstring& title, const irr::core::recti& bar, double height,
                   const irr::core::recti& taken = {}) const;

    // Places

    /// The bar between two columns in its proportions, around the panel's middle row. See correctPFDRect().
    irr::core::recti placeBar(double left, double right, int margin) const;
    /// Makes a bar smaller on all sides until it keeps `margin` from the panel's top and bottom.
    void correctPFDRect(irr::core::recti& bar, int margin) const;
    /// The row nearest to `y` where a pointer that reaches so far up and down is seen whole: one beyond its
    /// scale must not look lost.
    int keepInPanel(double y, int reach) const;

    ICanvas& canvas;
    const ViewSetup& setup;
    const FlightData& flight;
    const units::UnitConverter& units;

    // In pixels
    const int width;
    const int height;
    const int textHeight;
    const int barMargin;      // room for the boxes below the upright bars
    const double barWidth;    // before correctPFDRect()
    const double barHeight;   // the same
    const double symbolSize;  // of the centre mark

    /// The size of titles, in multiples of the font's own.
    const float smallText;

private:
    std::wstring& line_;
};

/// Cut off, as all places are that are worked out in fractions of pixels.
int toPixel(double pixels);

/// What is left inside the rim of a bar.
irr::core::recti getInside(const irr::core::recti& bar);

/// Calls `visit(value, isMajor)` for the multiples of half a step from `lowest` to `highest`.
template <class Visit>
void forEachTick(double lowest, double highest, int step, Visit visit) {
    const int half = step / 2;
    for (int value = toPixel(std::ceil(lowest / half)) * half; value <= highest; value += half)
        visit(value, value % step == 0);
}
