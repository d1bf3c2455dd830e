/*
 * Collects the labels of a frame and draws them from far to near, so that near ones cover far
 * ones. add puts the label into the next entry and its distance with the entry's index into
 * order_; draw sorts order_ and renders from it. Clearing empties order_ alone, so the entries
 * keep their converted text for the next frame. A frame therefore runs as clear, add, draw.
 */
#include "view3d/scene/LabelQueue.h"

#include <algorithm>
#include <cmath>

#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/text/utf8.h"
#include "map2d/view/pixels.h"
#include "view3d/ICanvas.h"
#include "view3d/scene/ViewCamera.h"

using namespace irr;

static video::SColor fade(video::SColor color, double opacity) {
    color.setAlpha(static_cast<u32>(roundToPixel(color.getAlpha() * opacity)));
    return color;
}

void LabelQueue::add(std::string_view utf8, const SortedLabel& label) {
    const std::size_t index = order_.size();
    if (index == entries_.size()) entries_.emplace_back();
    Entry& entry = entries_[index];
    entry.label = label;
    // A label that comes at the same position as in the last frame finds its text converted
    // already.
    if (entry.utf8 != utf8) {
        entry.utf8 = utf8;
        entry.text = convertUtf8ToWString(utf8);
    }
    // Negated feet make an ascending sort start with the farthest: 200 feet before 100. For equal
    // feet the index decides, so the label added last comes last.
    order_.emplace_back(-roundToPixel(label.distance / metresPerFoot), index);
}

void LabelQueue::draw(ICanvas& canvas, const ViewCamera& camera, ChartPosition aircraft) {
    std::ranges::sort(order_);
    for (std::size_t i = 0; i < order_.size(); ++i) {
        // Of a run with equal feet just the last is drawn, which is the one added last.
        const bool isReplaced = i + 1 < order_.size() && order_[i + 1].first == order_[i].first;
        if (!isReplaced) renderLabelNow(entries_[order_[i].second], canvas, camera, aircraft);
    }
}

void LabelQueue::renderLabelNow(const Entry& entry, ICanvas& canvas, const ViewCamera& camera,
                                ChartPosition aircraft) const {
    constexpr double nearest = 1.75;  // metres
    const SortedLabel& label = entry.label;
    const core::vector3df place = ChartPosition2Vector3df(aircraft, label.position, f32(label.labelAltitude));
    const std::optional<core::vector2df> anchor = camera.project(place);
    // Labels are full up to nine tenths of the range: with 10000 m, one at 9500 has 500 / 1000 =
    // 0.5.
    const double opacity = std::min((viewRange_ - label.distance) / (0.1 * viewRange_), 1.0);
    // Written as a negation, the test also refuses an opacity that is not a number.
    if (std::hypot(place.X, place.Z) <= nearest || !anchor || !(opacity > 0)) return;

    // Far labels stand higher, so that near ones don't hide them.
    const int lift = roundToPixel(std::clamp(label.distance / viewRange_, 0.0, 1.0) * screen_.Height / 8);
    const core::vector2di foot = roundToPixel(*anchor) + core::vector2di(0, label.verticalOffset - lift);
    const video::SColor textColor = fade(label.textColor, opacity);
    // Without a colour of its own the box takes the inverse of the text's, black behind white,
    // with the alpha bits left alone.
    const video::SColor boxColor = fade(label.boxColor.value_or(textColor.color ^ 0x00ffffff), opacity);

    const auto stemEnd = camera.project({place.X, f32(label.stemAltitude), place.Z});
    // The foot of the stem can be out of the camera's sight when the label is not; then just the
    // stem is left out.
    if (label.withStem && stemEnd) {
        const int half = roundToPixel(std::sqrt(screen_.getArea()) * 0.00442715);
        canvas.drawLine(CanvasPicture::RoundLine, toFloat({foot.X, foot.Y + 2 + half}), *stemEnd, 2 * half,
                        boxColor);
    }
    const core::recti box = getBoxAbove(foot, canvas.measure(entry.text.c_str()));
    if (label.withBox) canvas.drawBox(CanvasBox::Label, box, boxColor);
    canvas.drawText(entry.text.c_str(), box, {textColor});
}
