/*
 * Places an upright bar and draws the parts of a sliding scale on it. The constructor fixes the
 * rectangle, the range and the current value, and getOffset() turns a value into a row, on which
 * drawScale() relies for its ticks and labels. Scale and value box are drawn by separate calls, so
 * the box has to come second to cover the scale.
 */
#include "view3d/overlay/Tape.h"

using namespace irr;

Tape::Tape(const ViewSheet& sheet, double left, double right, double current, int range)
    : bar(sheet.placeBar(left, right, sheet.barMargin)),
      inside(getInside(bar)),
      range(range),
      sheet_(sheet),
      current_(current) {}

int Tape::getOffset(double value) const {
    // `current_` falls on half the height: with 400 rows and a range of 600, a value 150 above it
    // gets 200 - 100 = 100. `range` divides, so it must not be 0.
    return toPixel(inside.getHeight() / 2.0 + (current_ - value) * inside.getHeight() / range);
}

int Tape::getColumn(double fraction) const {
    return toPixel(inside.UpperLeftCorner.X + fraction * inside.getWidth());
}

void Tape::drawScale(int step, int divisor, int lowest) const {
    const int halfText = sheet_.textHeight / 2;
    const double overhang =
        std::min(1.0, double(halfText) / inside.getHeight());  // labels slide in at the top
    // A label is centred on its tick, so ticks up to half a text row above the inside are visited
    // too. They get no stroke, and `rows` clips their text.
    const double highest = current_ + range * (0.5 + overhang);
    const int belowTitle = bar.UpperLeftCorner.Y + toPixel(sheet_.smallText * sheet_.textHeight);
    forEachTick(
        std::max<double>(current_ - range / 2.0, lowest), highest, step, [&](int value, bool isMajor) {
            const int offset = getOffset(value), y = inside.UpperLeftCorner.Y + offset;
            if (offset >= 0 && offset < inside.getHeight() && y >= belowTitle)
                sheet_.drawTick({getColumn(isMajor ? 0.75 : 0.85), y}, {inside.LowerRightCorner.X, y});
            if (!isMajor) return;
            const core::recti rows(0, belowTitle, sheet_.width, inside.LowerRightCorner.Y);
            sheet_.canvas.drawText(sheet_.toText(value / divisor),
                                   {inside.UpperLeftCorner.X, y - halfText, getColumn(0.75), y + halfText},
                                   {.clip = &rows});
        });
}

void Tape::drawValueBox(ValuePart part, const wchar_t* text, int right, const wchar_t* tail) const {
    constexpr float tailScale = 0.9f;
    ICanvas& canvas = sheet_.canvas;
    const core::dimension2di size = canvas.measure(text, largeText);
    const int pointer = toPixel(0.25 * inside.getWidth());
    const int tailWidth = *tail ? canvas.measure(tail, tailScale).Width : 0;
    // The tail may stand out by a third of the pointer: text 40, tail 24 and pointer 30 need 40 +
    // 24 - 10 = 54 columns.
    const int width = size.Width + tailWidth - std::min(tailWidth, pointer / 3);

    const int middle = inside.getCenter().Y, halfText = sheet_.textHeight / 2;
    core::recti box(bar.UpperLeftCorner.X, middle - halfText, right, middle + halfText);
    const int wider = std::max(0, toPixel(1.01 * width) - box.getWidth());
    const int higher = std::max(0, toPixel(1.01 * size.Height) - box.getHeight());
    box.UpperLeftCorner -= core::vector2di(wider, higher / 2);
    box.LowerRightCorner.Y += higher / 2;
    if (part != ValuePart::Figures) sheet_.drawPointedBox(box, pointer, black);
    if (part == ValuePart::Box) return;

    const int seam = box.getCenter().X - width / 2 + size.Width;
    canvas.drawText(text, {seam - size.Width, middle, seam, middle}, {white, largeText});
    if (*tail) canvas.drawText(tail, {seam, middle, seam + tailWidth, middle}, {white, tailScale});
}
