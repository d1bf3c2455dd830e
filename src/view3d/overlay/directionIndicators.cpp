/*
 * Draws the bank scale with its pointer and slip ball, and the heading as text. placeBankScale is
 * the one source of the scale's box: drawBankIndicator draws into it, and isUnderBankScale tests
 * other boxes against it, so the two agree. The middle of the box's lower edge is the hub at which
 * scale and pointer stand and from which distances are measured.
 */
#include "foundation/math/rects.h"
#include "map2d/view/pixels.h"
#include "panels/instruments/TurnAndSlip.h"
#include "view3d/overlay/ViewSheet.h"
#include "view3d/overlay/indicators.h"

using namespace irr;

/// Empty when there is no room.
static core::recti placeBankScale(const ViewSheet& sheet) {
    // Two bar widths stay free at each side, and the scale is at most the mean of the symbol size
    // and the width between. With a width of 1000, bars of 100 and a symbol size of 300, 200 to
    // 800 shrinks to 450 pixels, 275 to 725.
    int left = toPixel(2 * sheet.barWidth), right = toPixel(sheet.width - 2 * sheet.barWidth);
    const int widest = roundToPixel(0.5 * sheet.symbolSize + 0.5 * (sheet.width - 4 * sheet.barWidth));
    const int excess = std::max(0, right - left - widest);
    left += excess / 2;
    right -= excess / 2;
    if (right <= left || sheet.height < 2) return {};
    return makeXic({left, 0, right, sheet.height / 2}, 2);
}

bool isUnderBankScale(const ViewSheet& sheet, const core::recti& box) {
    constexpr double innerRadius = 0.84, outerRadius = 0.95;  // of its ticks, by its height
    const core::recti scale = placeBankScale(sheet);
    const core::vector2di way =
        box.getCenter() - core::vector2di(scale.getCenter().X, scale.LowerRightCorner.Y);
    // The box counts as a circle of half its height. For a scale 300 high the ticks lie between
    // 252 and 285 pixels from the hub: a box with a reach of 10 is clear at 240 but not at 245.
    const double radius = std::hypot(way.X, way.Y), reach = box.getHeight() / 2.0;
    return sheet.setup.renderBank && way.Y < 0 && radius + reach > innerRadius * scale.getHeight() &&
           radius - reach < outerRadius * scale.getHeight();
}

void drawBankIndicator(const ViewSheet& sheet) {
    constexpr u32 color = 0xffe6e6e6;
    const core::recti scale = placeBankScale(sheet);
    if (scale.getArea() <= 0) return;
    const core::vector2di hub(scale.getCenter().X, scale.LowerRightCorner.Y);
    const core::vector2df foot(0.5f, 1);
    const core::dimension2di slim(scale.getWidth() / 16, scale.getHeight());
    if (sheet.flight.hasAttitude) {
        const Matrix3x3& orientation = *sheet.flight.orientation;
        const double roll =
            CalcIndicatedRoll(orientation * core::vector3df(0, 0, 1), orientation * core::vector3df(0, 1, 0));
        // The scale turns with the roll while the pointer stays upright.
        sheet.canvas.drawPicture(CanvasPicture::BankScale, hub, scale.getSize(), color,
                                 static_cast<float>(roll), foot);
        sheet.canvas.drawPicture(CanvasPicture::BankPointer, hub, slim, color, 0, foot);
    }
    // The ball doesn't depend on the attitude, so it is drawn even when scale and pointer are not.
    if (!sheet.flight.slip) return;
    // A deflection of 1 is half the scale's width: 0.25 on a width of 400 moves the ball 50 pixels
    // to the right.
    const int ball = roundToPixel(scale.getWidth() / 2.0 * getSlipDeflection(*sheet.flight.slip));
    sheet.canvas.drawPicture(CanvasPicture::SlipBall, {hub.X + ball, hub.Y}, slim, color, 0, foot);
}

void drawHeadingText(const ViewSheet& sheet) {
    const FlightData& flight = sheet.flight;
    // True heading goes first where both are known; label and value must choose by the same test.
    const wchar_t* const label = flight.trueHeading ? L"True Heading:" : L"Mag. Heading:";
    const int labelHeight = sheet.canvas.measure(label, sheet.smallText).Height;
    sheet.canvas.drawText(label, {0, 0, sheet.width, labelHeight}, {black, sheet.smallText});
    sheet.canvas.drawText(sheet.toText(flight.trueHeading ? flight.trueHeading : flight.magneticHeading),
                          {0, labelHeight, sheet.width, labelHeight + sheet.textHeight}, {black});
}
