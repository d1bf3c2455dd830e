/*
 * Draws the altitude tape with its value, the safe altitude marker and the boxes below it, and the
 * vertical speed bar to its right. Flight data come in metres and metres per second and are turned
 * into display units here, while the clearance colour and the place on the vertical speed scale
 * are reckoned in feet. drawAltitudeBar() and drawAltitudeValue() both call placeAltitudeTape(),
 * so they agree on the geometry for the same sheet. The marker's box decides whether the title is
 * drawn and where the boxes below begin.
 */
#include <limits>

#include "foundation/geo/units.h"
#include "foundation/text/UnitConverter.h"
#include "map2d/view/pixels.h"
#include "panels/numberText.h"
#include "view3d/overlay/Tape.h"
#include "view3d/overlay/indicators.h"

using namespace irr;

namespace {

double toAltitudeUnit(const ViewSheet& sheet, double metres) {
    return sheet.units.convertToDefaultUnit(units::ALTITUDE, metres, units::M);
}

// Halves go away from zero: 1235 becomes 1240 and -15 becomes -20.
double roundToTens(double value) { return std::round(value * 0.1) * 10; }

/// Red at the safe altitude, yellow 200 ft above it, green from 400 ft on.
video::SColor getClearanceColor(double feet) {
    // 1.275 is 255 / 200, so a channel goes from none to full within 200 ft: 100 ft give full red
    // with half green, 300 ft half red with full green.
    const auto level = [](double feet) { return u32(std::clamp(roundToPixel(feet * 1.275), 0, 255)); };
    return {255, level(400 - feet), level(feet), 0};
}

Tape placeAltitudeTape(const ViewSheet& sheet) {
    // The range divides in Tape::getOffset() and so is at least 1; the upper limit keeps a frame
    // to about 200 ticks, one for every 50 units.
    constexpr int widestRange = 10000;
    return {sheet, sheet.width - 2 * sheet.barWidth, sheet.width - sheet.barWidth,
            std::round(toAltitudeUnit(sheet, sheet.flight.indicatedAltitude.value_or(0))),
            std::clamp(sheet.setup.altRange, 1, widestRange)};
}

/// Returns its box.
core::recti drawSafeAltitude(const ViewSheet& sheet, const Tape& tape) {
    const int height = tape.inside.getHeight(), halfText = sheet.textHeight / 2;
    // Taken from `altitude`, not from the indicated one on which the scale is centred, so the
    // marker's distance from the middle shows the clearance even where its figure differs from the
    // scale.
    const double clearanceFt = (sheet.flight.altitude - *sheet.flight.safeAltitude) / metresPerFoot;
    const double clearance = sheet.units.convertToDefaultUnit(units::ALTITUDE, clearanceFt, units::FT);
    // A clearance of 150 on 400 rows for 600 units gives 200 + 100 = 300, below the middle. Out of
    // range the box stops half a text row past the end and loses its pointer.
    const int offset = std::clamp(roundToPixel(height / 2.0 + clearance * height / tape.range), -halfText,
                                  height + halfText);

    const wchar_t* const label = sheet.toText(toAltitudeUnit(sheet, *sheet.flight.safeAltitude));
    const int left = tape.bar.UpperLeftCorner.X, right = toPixel(left + 0.75 * tape.inside.getWidth());
    const int y = tape.bar.UpperLeftCorner.Y + offset;
    const core::recti box(std::min(left, right - sheet.canvas.measure(label).Width), y - halfText, right,
                          y + halfText);
    if (offset >= 0 && offset <= height)
        sheet.drawPointedBox(box, 0.25 * tape.inside.getWidth(), getClearanceColor(clearanceFt));
    else
        sheet.canvas.drawBox(CanvasBox::Round, box, getClearanceColor(clearanceFt));
    sheet.canvas.drawText(label, box, {black});
    return box;
}

void drawHeightAboveGround(const ViewSheet& sheet, const core::recti& box) {
    std::wstring& text = sheet.startText(L"AGL: ");
    appendNumber(text,
                 roundToTens(toAltitudeUnit(sheet, sheet.flight.altitude - *sheet.flight.terrainElevation)));
    (text += L' ') += sheet.units.getDefaultUnitLabel(units::ALTITUDE);
    sheet.canvas.drawBox(CanvasBox::Bar, box, sheet.setup.pfdColor);
    sheet.canvas.drawText(text.c_str(), box,
                          {white, std::min(1.f, sheet.canvas.fit(text.c_str(), box.getSize()))});
}

/// The column where the indicators end on the right.
double getRightEnd(const ViewSheet& sheet) { return sheet.width - 0.1 * sheet.barWidth; }

// The vertical speed

constexpr int scaleSpanFtPerMin = 4000;

double toVerticalSpeedUnit(const ViewSheet& sheet, double feetPerMinute) {
    return sheet.units.convertToDefaultUnit(units::VERTICAL_SPEED, feetPerMinute, units::FT_PER_MIN);
}

/// The figures are thousands of feet per minute, or what these are in another unit. Returns the rows between
/// the first and the last tick.
int drawVerticalSpeedScale(const ViewSheet& sheet, const core::recti& bar) {
    constexpr u32 color = 0xfff6fcf3;
    const bool isInFeet = sheet.units.getDefaultUnit(units::VERTICAL_SPEED) == units::FT_PER_MIN;
    // In a bar 300 high `end` is 16 and `span` 268, so the five ticks for -2000 to 2000 ft/min
    // stand 67 rows apart.
    const int end = bar.getHeight() * 4 / 75, span = bar.getHeight() - 2 * end;
    for (int i = 0; i <= 4; ++i) {
        const bool isLabelled = i % 2 == 1;
        const int x = bar.UpperLeftCorner.X + (isLabelled ? 3 * bar.getWidth() / 4 : 4 * bar.getWidth() / 5);
        const int y = bar.LowerRightCorner.Y - end - i * span / 4;
        sheet.drawTick({x, y}, {bar.LowerRightCorner.X, y}, color);
        if (!isLabelled) continue;
        std::wstring& label = sheet.startText(i == 1 ? L"-" : L"");
        // One interval is 4000 / 4 = 1000 ft/min: written as 1 in feet, otherwise converted, such
        // as 5.08 in metres per second before rounding.
        appendNumber(label, isInFeet ? 1 : toVerticalSpeedUnit(sheet, scaleSpanFtPerMin / 4));
        // The space is measured with the figure and keeps it off the tick.
        label += L' ';
        sheet.canvas.drawText(label.c_str(), {x - sheet.canvas.measure(label.c_str()).Width, y, x, y},
                              {color});
    }
    return span;
}

const wchar_t* getVerticalSpeedText(const ViewSheet& sheet, double feetPerMinute) {
    if (sheet.units.getDefaultUnit(units::VERTICAL_SPEED) == units::FT_PER_MIN)
        return sheet.toText(roundToTens(feetPerMinute));
    const double speed = toVerticalSpeedUnit(sheet, feetPerMinute);
    std::wstring& text = sheet.startText();
    // 2.54 gets one decimal, 3.004 none.
    appendNumber(text, speed, std::abs(speed - std::round(speed)) < 0.01 ? 0 : 1);
    return text.c_str();
}

}  // namespace

/// From four digits on the last two are small.
void drawAltitudeValue(const ViewSheet& sheet, ValuePart part) {
    const Tape tape = placeAltitudeTape(sheet);
    if (!tape.hasRoom()) return;
    const int right = toPixel(tape.bar.UpperLeftCorner.X + 0.75 * tape.inside.getWidth());
    std::optional<double> shown = sheet.flight.indicatedAltitude;
    if (shown) shown = roundToTens(toAltitudeUnit(sheet, *shown));
    // An empty optional compares as less than any number, so a missing altitude takes this branch
    // and `*shown` is read only when there is one. Rounding came first: 996 is already 1000 here.
    if (shown < 1000) {
        tape.drawValueBox(part, sheet.toText(shown), right);
        return;
    }
    // A string of its own, as toText() overwrites the sheet's line. 12340 is split into 123 and
    // 40.
    std::wstring tail;
    appendTwoDigits(tail, toPixel(std::fmod(*shown, 100)));
    tape.drawValueBox(part, sheet.toText(std::floor(*shown / 100)), right, tail.c_str());
}

void drawAltitudeBar(const ViewSheet& sheet) {
    const FlightData& flight = sheet.flight;
    const Tape tape = placeAltitudeTape(sheet);
    if (!tape.hasRoom()) return;
    const bool withTerrain = sheet.setup.options.terrain && flight.hasAltitude;

    sheet.canvas.drawBox(CanvasBox::Bar, tape.bar, sheet.setup.pfdColor);
    // No lower limit, so the scale goes on below zero.
    if (flight.indicatedAltitude) tape.drawScale(100, 100, std::numeric_limits<int>::min());
    const core::recti marker =
        withTerrain && flight.safeAltitude ? drawSafeAltitude(sheet, tape) : core::recti();
    sheet.drawTitle(
        (sheet.startText(L"MSL (100") += sheet.units.getDefaultUnitLabel(units::ALTITUDE)) += L')', tape.bar,
        sheet.textHeight / 2.5, marker);
    drawAltitudeValue(sheet, ValuePart::Whole);

    const int top = std::max(tape.bar.LowerRightCorner.Y, marker.LowerRightCorner.Y);
    const int left = tape.bar.UpperLeftCorner.X, row = sheet.textHeight;
    const core::recti box(left, top, tape.bar.LowerRightCorner.X, top + row);
    const wchar_t* const setting = flight.altimeterSetting.c_str();
    sheet.canvas.drawBox(CanvasBox::Bar, box, sheet.setup.pfdColor);
    sheet.canvas.drawText(setting, box, {white, sheet.canvas.fit(setting, box.getSize())});
    if (withTerrain && flight.terrainElevation)
        drawHeightAboveGround(sheet, {left, top + row, toPixel(getRightEnd(sheet)), top + 2 * row});
}

void drawVerticalSpeedBar(const ViewSheet& sheet) {
    const core::recti bar = sheet.placeBar(sheet.width - sheet.barWidth, getRightEnd(sheet),
                                           sheet.barMargin + sheet.textHeight / 2);
    if (bar.getWidth() <= 0 || bar.getHeight() <= 0) return;
    sheet.canvas.drawBox(CanvasBox::Bar, bar, sheet.setup.pfdColor);
    sheet.drawTitle(sheet.units.getDefaultUnitLabel(units::VERTICAL_SPEED), bar, sheet.textHeight / 2.5);
    const int span = drawVerticalSpeedScale(sheet, bar);

    const std::optional<double> speed = sheet.flight.verticalSpeed;
    // Metres per second to feet per minute: 5.08 / 0.3048 * 60 = 1000. Without a speed the box
    // rests at zero and reads `n/A`.
    const double feetPerMinute = std::round(speed.value_or(0) / metresPerFoot * 60);
    const wchar_t* const text = speed ? getVerticalSpeedText(sheet, feetPerMinute) : sheet.toText(speed);
    const int halfText = sheet.canvas.measure(text, largeText).Height / 2, left = bar.UpperLeftCorner.X;
    // 1000 ft/min move the box by a quarter of `span`, the distance between two ticks of
    // drawVerticalSpeedScale().
    const double place = bar.getCenter().Y - feetPerMinute * span / scaleSpanFtPerMin;
    const int lowest = bar.LowerRightCorner.Y + halfText;  // the height above ground stays in sight
    const int y = std::min(sheet.keepInPanel(place, halfText), lowest);
    const core::recti box(left, y - halfText, toPixel(left + 0.8 * bar.getWidth()), y + halfText);
    sheet.drawPointedBox(box, 0.2 * bar.getWidth(), black);
    sheet.canvas.drawText(text, box, {white, sheet.canvas.fit(text, box.getSize())});
}
