/*
 * Draws the horizontal heading bar with its marks, pointers and text boxes. TrackBar::draw()
 * builds a Drawing, which works out the geometry once from the ViewSheet and shares it among its
 * drawing methods. What is drawn later lies on top, so the bar comes first and the heading box
 * last; the row returned by drawTurnRate() is where the guidance line starts. Between frames
 * TrackBar keeps the area covered last and the running mean of the turn rate. The texts go through
 * the sheet's one line, so each is drawn before the next is begun.
 */
#include "view3d/overlay/TrackBar.h"

#include "foundation/math/angles.h"
#include "foundation/text/UnitConverter.h"
#include "map2d/view/pixels.h"
#include "panels/instruments/TurnAndSlip.h"
#include "panels/numberText.h"
#include "view3d/overlay/ViewSheet.h"

using namespace irr;

namespace {

constexpr float pointingUp = 90, pointingDown = -90, pointingLeft = 180;

/// Level with the lower end of the speed bar, or as much higher as the boxes below need.
core::recti placeBar(const ViewSheet& sheet, int height) {
    const int bottom = toPixel(sheet.height / 2 + sheet.barHeight / 2);
    const core::recti bar(toPixel(2.25 * sheet.barWidth), bottom - height,
                          toPixel(sheet.width - 2.25 * sheet.barWidth), bottom);
    const core::recti inside = getInside(bar);
    // drawTurnRate() starts its box two thirds of the inside's height below the inside, and the
    // two text rows are that box and the line of drawInfoLine(). If this ends at 630 in a panel of
    // 600 rows, the bar moves up by 30.
    const int needed = inside.LowerRightCorner.Y + 2 * inside.getHeight() / 3 + 2 * sheet.textHeight;
    return bar - core::vector2di(0, std::max(0, needed - sheet.height));
}

/// Flatter where it would hide the centre mark.
core::recti placeBar(const ViewSheet& sheet) {
    const core::recti usual = placeBar(sheet, toPixel(1.5 * (sheet.textHeight * largeText)));
    return usual.UpperLeftCorner.Y > sheet.height / 2 + sheet.textHeight / 2
               ? usual
               : placeBar(sheet, toPixel(1.5 * sheet.textHeight));
}

/// The bar in one frame.
class Drawing {
public:
    explicit Drawing(const ViewSheet& sheet) : sheet_(sheet) {}

    void drawSlipMarks() const;
    /// Returns the row where its box ends.
    int drawTurnRate(double degreesPerSecond) const;
    void drawBearing(double bearing) const;
    /// Returns the row where its box ends.
    int drawInfoLine(int top) const;
    void drawScale() const;
    void drawHeading() const;

private:
    /// Columns right of the inside's left edge.
    int getOffset(double degreesRight) const {
        // Straight ahead is the middle: with 400 columns for 60 degrees, 15 degrees right give 200
        // + 100 = 300. Results below 0 or from `width_` on lie outside the scale.
        return toPixel(width_ / 2.0 + degreesRight * width_ / range_);
    }
    /// As wide as the text, around a column.
    core::recti getBox(const wchar_t* text, int x, int top, int bottom) const;
    void drawLabel(const wchar_t* text, const core::recti& box, video::SColor color,
                   video::SColor textColor = white) const;
    void drawPointer(core::vector2di position, core::dimension2di size, float angle,
                     video::SColor color) const {
        // The callers count on the picture turning around `position`, its upper left corner when
        // unturned, and on `size` being length by breadth before the turn.
        sheet_.canvas.drawPicture(CanvasPicture::Pointer, position, size, color, angle);
    }

    const ViewSheet& sheet_;

public:
    // Initialisers run in the order of declaration, so `sheet_` must stay above this, and the
    // edges and sizes below `inside`.
    const core::recti bar = placeBar(sheet_);
    const core::recti inside = getInside(bar);

private:
    const int left_ = inside.UpperLeftCorner.X, top_ = inside.UpperLeftCorner.Y;
    const int right_ = inside.LowerRightCorner.X, bottom_ = inside.LowerRightCorner.Y;
    const int width_ = inside.getWidth(), height_ = inside.getHeight();
    const int middle_ = inside.getCenter().X;
    const int ticksTop_ = toPixel(top_ + 0.6 * height_);
    // Divides in getOffset(), so a setting of 0 or less becomes 1.
    const int range_ = std::clamp(sheet_.setup.trackRange, 1, 360);
};

core::recti Drawing::getBox(const wchar_t* text, int x, int top, int bottom) const {
    const int half = sheet_.canvas.measure(text).Width / 2;
    return {x - half, top, x + half, bottom};
}

void Drawing::drawLabel(const wchar_t* text, const core::recti& box, video::SColor color,
                        video::SColor textColor) const {
    sheet_.canvas.drawBox(CanvasBox::Round, box, color);
    sheet_.canvas.drawText(text, box, {textColor});
}

void Drawing::drawSlipMarks() const {
    const auto drawMark = [&](int offset, int width, video::SColor color) {
        sheet_.drawStroke({middle_ + offset, bottom_}, {middle_ + offset, bottom_ + height_ / 3}, width,
                          color);
    };
    // The slip mark goes first, so that the narrower black centre mark stays visible on it when
    // there is no slip.
    if (const auto slip = sheet_.flight.slip)
        drawMark(roundToPixel(width_ * getSlipDeflection(*slip)), 3 * height_ / 2, 0xff0080ff);
    drawMark(0, height_ / 2, black);
    drawMark(-(width_ / 4), height_, white);
    drawMark(width_ / 4, height_, white);
}

int Drawing::drawTurnRate(double rate) const {
    constexpr double slowestTurn = 0.35;
    const core::dimension2di arrow(height_ / 2, height_ / 2);
    // Both arrows fill the same rows: the left one is turned by 180 degrees and placed by its
    // lower corner, so its row is half of `height_` further down, which is the arrow's own height.
    const auto getArrowRow = [&](double share) { return toPixel(bottom_ - share * height_ + height_ / 3); };
    if (rate > slowestTurn) drawPointer({bar.LowerRightCorner.X, getArrowRow(0.75)}, arrow, 0, white);
    if (rate < -slowestTurn)
        drawPointer({bar.UpperLeftCorner.X, getArrowRow(0.25)}, arrow, pointingLeft, white);

    std::wstring& text = sheet_.startText();
    appendNumber(text, rate, 1);
    text += L" \u00B0/s";
    // A standard turn of 3 degrees a second stands at a white mark.
    const int x =
        middle_ + roundToPixel(std::copysign(0.5 * width_ * (1 - std::exp(-0.23105 * std::abs(rate))), rate));
    const int top = bottom_ + 2 * height_ / 3;
    drawPointer({x - height_ / 6, top}, {height_ / 3, height_ / 3}, pointingUp, black);
    drawLabel(text.c_str(), getBox(text.c_str(), x, top, top + sheet_.textHeight), black);
    return top + sheet_.textHeight;
}

void Drawing::drawBearing(double bearing) const {
    constexpr u32 color = 0xffb400b4;
    const wchar_t* const text = sheet_.toText(bearing);
    const int textWidth = sheet_.canvas.measure(text).Width, side = sheet_.textHeight;
    // Angle180 takes the shorter way round: heading 350 and bearing 10 give 20 to the right, not
    // 340 to the left.
    const int offset = getOffset(Angle180(bearing - sheet_.flight.heading));
    core::recti box;
    if (offset < 0) {
        // A target beyond the scale keeps its box at that end, one text height further in to leave
        // room for the pointer.
        box = {left_ + side, top_ - side, left_ + side + textWidth, top_};
        drawPointer({left_ + side, top_}, {side, side}, pointingLeft, color);
    } else if (offset >= width_) {
        box = {right_ - side - textWidth, top_ - side, right_ - side, top_};
        drawPointer({right_ - side, top_ - side}, {side, side}, 0, color);
    } else {
        box = getBox(text, left_ + offset, top_ - side, top_);
        drawPointer({box.LowerRightCorner.X, top_}, {toPixel(1.5 * side), textWidth}, pointingDown, color);
    }
    drawLabel(text, box, color);
}

int Drawing::drawInfoLine(int top) const {
    const FlightData::Guidance& guidance = sheet_.flight.guidance;
    std::wstring& text = sheet_.startText(guidance.target.c_str());
    if (!text.empty()) text += L' ';
    if (guidance.lengthNm) {
        const double distance =
            sheet_.units.convertToDefaultUnit(units::DISTANCE, *guidance.lengthNm, units::NM);
        appendNumber(text, distance, distance < 10 ? 1 : 0);
        text += sheet_.units.getDefaultUnitLabel(units::DISTANCE);
    }
    if (guidance.secondsToGo) {
        // 90 seconds give 119 / 60 = 1 minute, 91 give 120 / 60 = 2.
        const int minutes = (*guidance.secondsToGo + 29) / 60;  // half a minute is rounded down
        appendTwoDigits(text += L' ', minutes / 60);
        appendTwoDigits(text += L':', minutes % 60);
        text += L'h';
    }
    drawLabel(text.c_str(), getBox(text.c_str(), sheet_.width / 2, top, top + sheet_.textHeight), 0xffc0c0c0,
              black);
    return top + sheet_.textHeight;
}

void Drawing::drawScale() const {
    const double heading = sheet_.flight.heading;
    forEachTick(heading - range_ / 2.0, heading + range_ / 2.0, 10, [&](int degrees, bool isMajor) {
        const int x = left_ + getOffset(degrees - heading);
        if (x < right_) sheet_.drawTick({x, isMajor ? ticksTop_ : (bottom_ + ticksTop_) / 2}, {x, bottom_});
    });
}

void Drawing::drawHeading() const {
    const FlightData& flight = sheet_.flight;
    const wchar_t* const text =
        sheet_.toText(flight.hasHeading ? std::optional(flight.heading) : std::nullopt);
    const core::recti box = getBox(text, middle_, top_, ticksTop_);
    drawPointer(box.LowerRightCorner, {sheet_.textHeight / 2, box.getWidth()}, pointingDown, black);
    drawLabel(text, box, black);
}

}  // namespace

core::recti TrackBar::draw(const ViewSheet& sheet, double nowSecs) {
    const FlightData& flight = sheet.flight;
    const Drawing drawing(sheet);
    core::recti covered = drawing.bar;
    sheet.canvas.drawBox(CanvasBox::Bar, drawing.bar, sheet.setup.pfdColor);
    drawing.drawSlipMarks();
    int bottom = drawing.inside.LowerRightCorner.Y;
    if (flight.turnRate) bottom = drawing.drawTurnRate(averageTurnRate(*flight.turnRate, nowSecs));
    if (flight.guidance.isActive) {
        if (flight.guidance.bearing && flight.hasHeading) drawing.drawBearing(*flight.guidance.bearing);
        covered.UpperLeftCorner.Y -= sheet.textHeight;
        covered.LowerRightCorner.Y = drawing.drawInfoLine(bottom);
    }
    if (flight.hasHeading) drawing.drawScale();
    drawing.drawHeading();
    covered_ = covered;
    // The returned area leaves out the turn rate box while no guidance is active; the stored one
    // reaches down to it.
    covered_.addInternalPoint(covered.LowerRightCorner.X, bottom);
    return covered;
}

double TrackBar::averageTurnRate(double turnRate, double nowSecs) {
    constexpr double periodSecs = 0.2;
    if (nowSecs - periodStart_ > periodSecs) {
        // `samples_` starts at 1, and later periods hold at least the sample that opened them, so
        // the divisor is not 0. Samples of 2, 3 and 4 show as 3 during the next period; until a
        // first one has ended, the figure is 0.
        average_ = sum_ / samples_;
        periodStart_ = nowSecs;
        sum_ = 0;
        samples_ = 0;
    }
    sum_ += turnRate;
    ++samples_;
    return average_;
}
