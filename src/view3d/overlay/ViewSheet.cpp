/*
 * Works out the sizes and places that the indicators of one frame share, and draws their common
 * shapes on the canvas. Sizes follow from the panel, the font's height and the settings, whose bar
 * ratio is limited first. placeBar() builds a bar from its columns and lets correctPFDRect()
 * shrink it to fit. Texts are kept in the caller's `line`, so a new one replaces the last.
 */
#include "view3d/overlay/ViewSheet.h"

#include "map2d/view/pixels.h"
#include "panels/numberText.h"

using namespace irr;

/// The settings may hold anything.
static double getBarRatio(const ViewSetup& setup) {
    constexpr double slimmest = 0.05, broadest = 5;
    // Width over height, and a divisor later on. Asked this way round, the comparison also gives
    // the slimmest bar for NaN.
    return setup.pfdVertRatio > slimmest ? std::min(setup.pfdVertRatio, broadest) : slimmest;
}

/// Small screens can't show letters of any size.
static float getSmallText(int textHeight) {
    constexpr float usual = 0.7f, fewestPixels = 14;
    // Letters 20 high get 0.7, 16 high 14 / 16 = 0.875, and from 14 down the full size.
    return std::clamp(fewestPixels / static_cast<float>(std::max(textHeight, 1)), usual, 1.f);
}

/// Two boxes of a title and a value must fit, if only without the blank rows of their lines.
static int getBarMargin(int textHeight) {
    constexpr double filledShare = 0.8;
    return std::max(5 * textHeight / 2,
                    toPixel(2 * filledShare * (1 + getSmallText(textHeight)) * textHeight));
}

// Members are initialised in the order of declaration, and later ones read `width`, `textHeight`
// and `barWidth`, so these must stay ahead.
ViewSheet::ViewSheet(ICanvas& canvas, core::dimension2di panel, int screenHeight, const ViewSetup& setup,
                     const FlightData& flight, const units::UnitConverter& units, std::wstring& line)
    : canvas(canvas),
      setup(setup),
      flight(flight),
      units(units),
      width(panel.Width),
      height(panel.Height),
      textHeight(canvas.measure(L"O").Height),
      barMargin(getBarMargin(textHeight)),
      barWidth(setup.barWidthFraction * width),
      barHeight(barWidth / getBarRatio(setup)),
      symbolSize(std::min(0.32 * screenHeight, 0.9 * (width - 4 * barWidth))),
      smallText(getSmallText(textHeight)),
      line_(line) {}

const wchar_t* ViewSheet::toText(std::optional<double> value) const {
    if (!value) return L"n/A";
    appendNumber(startText(), *value);
    return line_.c_str();
}

void ViewSheet::drawStroke(core::vector2di from, core::vector2di to, int width, video::SColor color) const {
    canvas.drawLine(CanvasPicture::RoundLine, toFloat(from), toFloat(to), width, color);
}

void ViewSheet::drawTick(core::vector2di from, core::vector2di to, video::SColor color) const {
    drawStroke(from, to, toPixel(height * 0.025), color);
}

void ViewSheet::drawPointedBox(const core::recti& box, double pointerLength, video::SColor color) const {
    canvas.drawBox(CanvasBox::Pointed, box, color);
    canvas.drawPicture(CanvasPicture::Pointer, {box.LowerRightCorner.X, box.UpperLeftCorner.Y},
                       {toPixel(pointerLength), box.getHeight()}, color);
}

void ViewSheet::drawTitle(const std::wstring& title, const core::recti& bar, double height,
                          const core::recti& taken) const {
    core::recti row = bar;
    row.LowerRightCorner.Y =
        toPixel(bar.UpperLeftCorner.Y + std::max<double>(height, smallText * textHeight));
    if (row.isRectCollided(taken)) return;
    const float scale = std::min(smallText, canvas.fit(title.c_str(), {bar.getWidth(), textHeight}));
    canvas.drawText(title.c_str(), row, {black, scale});
}

core::recti ViewSheet::placeBar(double left, double right, int margin) const {
    const double halfHeight = (right - left) / getBarRatio(setup) / 2;
    core::recti bar(toPixel(left), toPixel(height / 2 - halfHeight), toPixel(right),
                    toPixel(height / 2 + halfHeight));
    correctPFDRect(bar, margin);
    return bar;
}

void ViewSheet::correctPFDRect(core::recti& bar, int margin) const {
    const auto shrinkBy = [&](int excess) {
        if (excess <= 0) return;
        const int spare = std::max(0, bar.getWidth() - 5 * textHeight / 2) / 2;  // figures need the rest
        // With a ratio of 0.5, 20 rows too many take 10 columns from either side, which keeps the
        // proportions until `spare` runs out. The rows are taken off in full, so a low panel can
        // leave no height.
        const core::vector2di inset(std::min(roundToPixel(excess * getBarRatio(setup)), spare), excess);
        bar.UpperLeftCorner += inset;
        bar.LowerRightCorner -= inset;
    };
    shrinkBy(margin - bar.UpperLeftCorner.Y);
    // Measured after the first cut, so a centred bar is not cut twice.
    shrinkBy(bar.LowerRightCorner.Y - (height - margin));
}

int ViewSheet::keepInPanel(double y, int reach) const {
    // The inner maximum keeps the clamp's bounds in order where the panel is lower than two
    // reaches.
    return toPixel(std::clamp<double>(y, reach, std::max(reach, height - reach)));
}

// Towards zero: 2.9 gives 2 and -2.9 gives -2.
int toPixel(double pixels) { return roundToPixel(std::trunc(pixels)); }

core::recti getInside(const core::recti& bar) {
    const core::vector2di rim(toPixel(std::min(bar.getWidth(), bar.getHeight()) * 0.08));
    return {bar.UpperLeftCorner + rim, bar.LowerRightCorner - rim};
}
