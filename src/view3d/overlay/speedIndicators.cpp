/*
 * Draws the speed bar with its coloured ranges, the boxes below it and the angle of attack gauge.
 * Flight data and V speeds come in knots and pass through toSpeedUnit before they are placed or
 * written. getSpeed picks the speed for the bar, and placeSpeedTape builds the same tape from it
 * for drawSpeedBar and drawSpeedValue, so a value drawn again later lands on the same spot. In
 * drawSpeedBar later parts cover earlier ones, so background, ranges, scale and value must keep
 * their order.
 */
#include "foundation/math/rects.h"
#include "foundation/text/UnitConverter.h"
#include "view3d/overlay/Tape.h"
#include "view3d/overlay/indicators.h"

using namespace irr;

namespace {

double toSpeedUnit(const ViewSheet& sheet, double knots) {
    return sheet.units.convertToDefaultUnit(units::SPEED, knots, units::KNOTS);
}

/// A pitot tube measures nothing but noise below 15 knots.
std::optional<double> toShownAirSpeed(const ViewSheet& sheet, std::optional<double> knots) {
    // An unknown speed stays empty, unlike a low one, which becomes 0.
    if (!knots) return {};
    // The limit applies to knots, before conversion: 14.9 gives 0, while 15 gives about 27.8 where
    // the unit is km/h.
    return *knots < 15 ? 0 : toSpeedUnit(sheet, *knots);
}

const std::wstring& withUnit(const ViewSheet& sheet, const wchar_t* name) {
    return sheet.startText(name) += sheet.units.getDefaultUnitLabel(units::SPEED);
}

void drawVSpeeds(const ViewSheet& sheet, const Tape& tape) {
    const core::recti& inside = tape.inside;
    // Speeds beyond the scale land on the edge of the bar. drawBand and drawLine both build on
    // this.
    const auto getRow = [&](int knots) {
        const int offset = tape.getOffset(std::trunc(toSpeedUnit(sheet, knots)));
        return inside.UpperLeftCorner.Y + std::clamp(offset, 0, inside.getHeight());
    };
    const auto drawBand = [&](int fastest, int slowest, double leftFraction, video::SColor color) {
        const core::vector2di corner(tape.getColumn(leftFraction), getRow(fastest));
        const core::dimension2di size(inside.LowerRightCorner.X - corner.X, getRow(slowest) - corner.Y);
        // Both ends beyond the same edge give a height of 0, and speeds in the wrong order a
        // negative one; neither is drawn.
        if (size.Height > 0) sheet.canvas.drawPicture(CanvasPicture::Band, corner, size, color);
    };
    const auto drawLine = [&](int knots, video::SColor color) {
        const int y = getRow(knots);
        // A row on the edge may be a speed beyond the scale, which would otherwise show as a line
        // at a wrong speed.
        if (y == inside.UpperLeftCorner.Y || y == inside.LowerRightCorner.Y) return;
        sheet.drawStroke({inside.UpperLeftCorner.X, y}, {inside.LowerRightCorner.X, y},
                         toPixel(sheet.height * 0.075), color);
    };
    const FlightData::VSpeeds& speeds = sheet.flight.vSpeeds;
    drawBand(speeds.Vno, speeds.Vs, 0.85, 0xff00ff00);
    drawBand(speeds.Vne, speeds.Vno, 0.85, 0xffffff00);
    // White comes last and starts further right, so green still shows beside it where the two
    // overlap.
    drawBand(speeds.Vfe, speeds.Vso, 0.925, white);
    drawLine(speeds.Vne, 0xffff0000);
    // A negative value means that there is no such speed to mark.
    if (speeds.Vsse >= 0) drawLine(speeds.Vsse, 0xff004589);
}

void drawSpeedBox(const ViewSheet& sheet, const core::recti& box, const wchar_t* name,
                  std::optional<double> speed) {
    // Label and value share the height as smallText to 1: with 0.5, a box of 60 pixels gives 20 to
    // the label and 40 to the value.
    const int labelHeight = toPixel(box.getHeight() * sheet.smallText / (1 + sheet.smallText));
    sheet.canvas.drawBox(CanvasBox::Bar, box, sheet.setup.pfdColor);
    sheet.drawTitle(withUnit(sheet, name), box, labelHeight);
    sheet.canvas.drawText(sheet.toText(speed),
                          {box.UpperLeftCorner + core::vector2di(0, labelHeight), box.LowerRightCorner}, {});
}

/// Below the bar, and closer together where the panel ends.
void drawSpeedBoxes(const ViewSheet& sheet, const core::recti& bar) {
    const FlightData& flight = sheet.flight;
    // Without air speed the bar itself shows the ground speed, and a box would repeat it.
    const bool withGround = flight.airSpeed && flight.groundSpeed;
    // An empty optional compares as less than 0, so an unknown true airspeed gets a box only by
    // the option.
    const bool withTrue = sheet.setup.options.renderTrueAirspeed || flight.trueAirspeed > 0;
    const int top = bar.LowerRightCorner.Y;
    // Two boxes that want 60 pixels each, with 100 left below the bar, get 50 each.
    const int height = std::min(sheet.canvas.measure(L"O", sheet.smallText).Height + sheet.textHeight,
                                (sheet.height - top) / (withGround && withTrue ? 2 : 1));
    core::recti box(bar.UpperLeftCorner.X, top, bar.LowerRightCorner.X, top + height);
    if (withGround) {
        drawSpeedBox(sheet, box, L"GS ", toSpeedUnit(sheet, *flight.groundSpeed));
        box += core::vector2di(0, height);
    }
    if (withTrue) drawSpeedBox(sheet, box, L"TAS ", toShownAirSpeed(sheet, flight.trueAirspeed));
}

/// The best that is known.
std::optional<double> getSpeed(const ViewSheet& sheet) {
    const FlightData& flight = sheet.flight;
    // The first branch also serves when neither speed is known, and then returns empty. Ground
    // speed has no lower limit, as it doesn't come from the pitot tube.
    if (flight.airSpeed || !flight.groundSpeed) return toShownAirSpeed(sheet, flight.airSpeed);
    return toSpeedUnit(sheet, *flight.groundSpeed);
}

Tape placeSpeedTape(const ViewSheet& sheet) {
    constexpr int widestRange = 1000;
    // The tape needs some number, so an unknown speed places it at 0. Callers ask getSpeed again
    // to tell that from a real 0.
    return {sheet, sheet.barWidth, 2 * sheet.barWidth, getSpeed(sheet).value_or(0),
            std::clamp(sheet.setup.speedRange, 1, widestRange)};
}

}  // namespace

void drawSpeedValue(const ViewSheet& sheet, ValuePart part) {
    const Tape tape = placeSpeedTape(sheet);
    if (tape.hasRoom()) tape.drawValueBox(part, sheet.toText(getSpeed(sheet)), tape.getColumn(0.75));
}

void drawSpeedBar(const ViewSheet& sheet) {
    const Tape tape = placeSpeedTape(sheet);
    if (!tape.hasRoom()) return;

    sheet.canvas.drawBox(CanvasBox::Bar, tape.bar, sheet.setup.pfdColor);
    // Without a speed the tape stands at a made-up 0, so it gets no ranges or scale.
    if (getSpeed(sheet)) {
        drawVSpeeds(sheet, tape);
        tape.drawScale(10, 1, 0);
    }
    sheet.drawTitle(withUnit(sheet, sheet.flight.airSpeed ? L"IAS " : L"GS "), tape.bar,
                    sheet.textHeight / 2);
    drawSpeedValue(sheet, ValuePart::Whole);
    drawSpeedBoxes(sheet, tape.bar);
}

void drawAngleOfAttack(const ViewSheet& sheet) {
    if (!sheet.flight.angleOfAttack) return;
    ICanvas& canvas = sheet.canvas;
    const auto draw = [&](CanvasPicture picture, const core::recti& place) {
        canvas.drawPicture(picture, place.UpperLeftCorner, place.getSize(), white);
    };
    const int middle = sheet.height / 2;
    // The gauge takes the lower third of the bar's height: with a bar of 300, from 50 to 150
    // pixels below the panel's middle.
    const core::recti gauge = makeXic({0, toPixel(middle + sheet.barHeight / 6), toPixel(sheet.barWidth),
                                       toPixel(middle + sheet.barHeight / 2)},
                                      canvas.getRatio(CanvasPicture::AngleOfAttack));
    if (gauge.getHeight() <= 0) return;
    const double share = *sheet.flight.angleOfAttack;
    // A share of 1 would give one step too many, so it is held at the last. The pictures of the
    // steps must follow AngleOfAttack in the enumeration without a gap, since the step is added to
    // its number.
    const int step = std::clamp(toPixel(share * angleOfAttackSteps), 0, angleOfAttackSteps - 1);
    draw(static_cast<CanvasPicture>(static_cast<int>(CanvasPicture::AngleOfAttack) + step), gauge);

    const int halfStep = gauge.getHeight() / (2 * angleOfAttackSteps);
    // The share counts from the bottom up: 0.3 of a gauge 100 high that ends at 450 is 420.
    const int y = sheet.keepInPanel(gauge.LowerRightCorner.Y - gauge.getHeight() * share, halfStep);
    const int right = toPixel(gauge.LowerRightCorner.X + 1.5 * gauge.getWidth());
    // A gauge with less than two pixels to a step leaves no height for the pointer.
    if (halfStep > 0)
        draw(CanvasPicture::AngleOfAttackPointer,
             makeXic({gauge.getCenter().X, y - halfStep, right, y + halfStep},
                     canvas.getRatio(CanvasPicture::AngleOfAttackPointer)));
}
