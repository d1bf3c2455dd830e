/*
 * Draws the attitude symbols in line with the scene, by asking the camera where directions in
 * space fall on the panel. Horizon and ladder share one path: findRung turns a pitch angle into a
 * line on the panel, and drawRung draws it at a chosen length. In the ladder, the right end that
 * drawRung returns is where the figure goes. The beams, the centre mark and the failure cross are
 * placed by the panel's size alone, so they need neither attitude nor camera.
 */
#include "view3d/overlay/cockpitSymbols.h"

#include "foundation/math/angles.h"
#include "map2d/view/pixels.h"
#include "panels/numberText.h"
#include "view3d/overlay/ViewSheet.h"
#include "view3d/overlay/indicators.h"
#include "view3d/scene/ViewCamera.h"

using namespace irr;

namespace {

constexpr u32 symbolColor = 0xffdcdcdc;

/// Where a level line across the heading is seen, at an angle above the horizon. None behind the camera.
std::optional<core::line2df> findRung(const ViewSheet& sheet, const ViewCamera& camera, int pitchDeg) {
    core::vector3d<double> ahead = sheet.flight.orientation->getForwardVector();
    // Without its height the forward vector keeps just the heading, so the rungs don't move with
    // the aircraft's own pitch.
    ahead.Y = 0;
    const Matrix3x3 toScene = Matrix3x3({0, 1, 0}, ahead.normalize()) *
                              createPitchMatrix(pitchDeg / degreesPerRadian).getTranspose();
    // Both ends lie a quarter of the field of view from the rung's middle: 15 degrees to each side
    // at 60 degrees. They give the line its place and slope; its final length comes from drawRung.
    const float side = std::tan(camera.getFieldOfView() / 4);
    const auto left = camera.projectDirection(toScene * core::vector3df(-side, 0, 1));
    const auto right = camera.projectDirection(toScene * core::vector3df(side, 0, 1));
    // drawRung divides by this length, and ends less than a pixel apart give no usable slope.
    if (!left || !right || left->getDistanceFrom(*right) < 1) return {};
    return core::line2df(*left, *right);
}

/// Gives the rung that length about its middle, and returns its right end.
core::vector2df drawRung(const ViewSheet& sheet, const core::line2df& rung, double length) {
    // A found line of 200 pixels and a wanted length of 50 give a factor of 0.125, so half is 25
    // pixels along the line.
    const core::vector2df half = rung.getVector() * static_cast<float>(length / 2 / rung.getLength());
    sheet.canvas.drawLine(CanvasPicture::SoftLine, rung.getMiddle() - half, rung.getMiddle() + half,
                          std::max(2, toPixel(sheet.height * 0.004)), symbolColor);
    return rung.getMiddle() + half;
}

void drawHorizon(const ViewSheet& sheet, const ViewCamera& camera) {
    // With a full diagonal of the panel to each side of its middle, the line crosses the whole
    // panel at any bank.
    if (const auto horizon = findRung(sheet, camera, 0))
        drawRung(sheet, *horizon, 2 * std::hypot(sheet.width, sheet.height));
}

void drawPitchLabel(const ViewSheet& sheet, int pitchDeg, core::vector2di rungEnd,
                    const core::recti& covered) {
    std::wstring& label = sheet.startText();
    // Figures are the same above and below the horizon: -30 reads as 30.
    appendNumber(label, std::abs(pitchDeg));
    label += L'\u00B0';
    const core::dimension2di size = sheet.canvas.measure(label.c_str());
    const int half = size.Height / 3;  // figures are lower than their line
    const core::recti box(rungEnd.X, rungEnd.Y - half, rungEnd.X + size.Width, rungEnd.Y + half);
    const bool isCut = box.UpperLeftCorner.Y < 0 || box.LowerRightCorner.Y > sheet.height;
    if (isCut || box.isRectCollided(covered) || isUnderBankScale(sheet, box)) return;
    sheet.canvas.drawText(label.c_str(), box, {.shadowed = true});
}

void drawPitchLadder(const ViewSheet& sheet, const ViewCamera& camera, const core::recti& covered) {
    // The zero rung is left out below because drawHorizon has drawn it.
    for (int pitch = -85; pitch <= 85; pitch += 5) {
        const auto rung = pitch == 0 ? std::nullopt : findRung(sheet, camera, pitch);
        // The test takes the ends as findRung gave them, before drawRung changes the length. One
        // end in the panel is enough.
        if (!rung || !(camera.isInPanel(rung->start) || camera.isInPanel(rung->end))) continue;
        // Every second rung has a figure and twice the length: with a symbol size of 200, 100
        // pixels at 10 degrees and 50 at 5.
        const bool isLabelled = pitch % 10 == 0;
        const core::vector2di end =
            roundToPixel(drawRung(sheet, *rung, sheet.symbolSize / (isLabelled ? 2 : 4)));
        if (isLabelled) drawPitchLabel(sheet, pitch, end, covered);
    }
}

void drawBeams(const ViewSheet& sheet, double screenRoot) {
    const core::vector2di middle(sheet.width / 2, sheet.height / 2);
    const int side = std::min(sheet.width, sheet.height);
    // A deflection of 1 is half the panel's shorter side. On 800 by 600 pixels, 0.5 moves a beam
    // by 150, and a localizer value of 2 would give 600 but stops at the edge, at 400.
    const auto getOffset = [&](double deflection, int limit) {
        return std::clamp(toPixel(deflection * (side / 2)), -limit, limit);
    };
    const auto draw = [&](core::vector2di offset, core::vector2di half) {
        sheet.canvas.drawLine(CanvasPicture::SoftLine, toFloat(middle + offset - half),
                              toFloat(middle + offset + half),
                              std::max(4, toPixel(screenRoot * 0.009486840106546879)), 0xe600e6e6);
    };
    // A positive localizer value moves the upright line to the right, a positive glideslope value
    // the level line down.
    if (sheet.flight.localizer) draw({getOffset(*sheet.flight.localizer, middle.X), 0}, {0, side / 4});
    if (sheet.flight.glideslope) draw({0, getOffset(*sheet.flight.glideslope, middle.Y)}, {side / 4, 0});
}

}  // namespace

void drawCockpitSymbols(const ViewSheet& sheet, const ViewCamera& camera, double screenRoot,
                        const core::recti& covered) {
    // findRung reads the orientation without a test of its own, so both calls rely on this one.
    if (sheet.flight.hasAttitude) {
        drawHorizon(sheet, camera);
        drawPitchLadder(sheet, camera, covered);
    }
    drawBeams(sheet, screenRoot);
    const int size = toPixel(sheet.symbolSize);
    sheet.canvas.drawPicture(CanvasPicture::CentreMark, {sheet.width / 2, sheet.height / 2}, {size, size},
                             symbolColor, 0, {0.5f, 0.5f});
}

void drawFailureCross(const ViewSheet& sheet) {
    const core::vector2di middle(sheet.width / 2, sheet.height / 2);
    const int reach = toPixel(sheet.symbolSize / 3);
    // Each arm is drawn from its negative to its positive end, so two arms make the cross.
    for (const core::vector2di& arm : {core::vector2di(reach, reach), core::vector2di(reach, -reach)})
        sheet.canvas.drawLine(CanvasPicture::SoftLine, toFloat(middle - arm), toFloat(middle + arm),
                              std::max(4, reach / 4), 0xffff2020);
}
