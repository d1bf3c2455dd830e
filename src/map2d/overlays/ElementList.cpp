#include "map2d/overlays/ElementList.h"

#include "charts/IChartElementRenderer.h"
#include "foundation/geo/geodesy.h"
#include "foundation/text/utf8.h"
#include "graphics/fonts/FontScope.h"
#include "graphics/fonts/textLayout.h"
#include "map2d/chart/selection.h"
#include "map2d/view/pixels.h"
#include "shell/Context.h"
#include "shell/IScreen.h"

using namespace irr;

constexpr u32 textBgColor = 0xc4ffffff;
constexpr u32 selectedColor = 0xdcff8a14;
constexpr double sameCrossMetres = 2;
constexpr float smallestScale = 0.65f;
constexpr int mostLines = 3;

void ElementList::update() {
    const ChartPosition cross = scene_.view.getProjection().getBounds().getCentre();
    scene_.context.screen->setInterestingPoint(&cross);
    if (searchedAt_ && calcDistance2(*searchedAt_, cross) <= sameCrossMetres) return;
    searchedAt_ = cross;
    ids_ = findElementsAt(scene_, cross);
    if (ids_.empty()) offset_ = 0;
}

void ElementList::render(const core::recti& head) {
    const units::UnitConverter& converter = *scene_.context.unitConverter;
    const int gap = roundToPixel(scene_.sizes.measure * 0.005);
    int top = head.LowerRightCorner.Y + gap;
    entries_.clear();
    for (const int id : ids_) {
        if (top >= scene_.view.getHeight()) break;
        core::recti& entry =
            entries_.emplace_back(head.UpperLeftCorner.X + gap, top, head.LowerRightCorner.X - gap, top);
        const MapScene::Drawable drawable = scene_.load(id);
        if (!drawable) continue;
        const bool selected = id == getSelected();
        const video::SColor background = selected ? selectedColor : textBgColor;
        drawLine(drawable.renderer->getSelectionListLabel(*drawable.element, converter), entry, background);
        for (const std::string& line :
             drawable.renderer->getSelectionListDetails(*drawable.element, converter, selected))
            drawLine(line, entry, background);
        top = entry.LowerRightCorner.Y + gap;
    }
}

/// Adds it to the bottom of the entry: smaller if need be, and wrapped when that isn't enough.
void ElementList::drawLine(const std::string& utf8, core::recti& entry, video::SColor background) {
    FlexibleFont* const font = scene_.context.getFlexibleFont();
    if (!font || entry.getWidth() <= 0) return;
    std::wstring text = convertUtf8ToWString(utf8);
    const int mostHeight = mostLines * text_.measure(L"O[|I").Height;
    const float scale =
        std::clamp(text_.fit(text.c_str(), {entry.getWidth(), mostHeight}), smallestScale, 1.0f);
    if (scale == smallestScale) {
        FontScope scope(*font);
        scope.setScale(scale);
        text = makeWordWrappedText(text, entry.getWidth(), *font, false, true);
    }
    const int top = entry.LowerRightCorner.Y;
    entry.LowerRightCorner.Y += std::min(text_.measure(text.c_str(), scale).Height, mostHeight);
    const core::recti box({entry.UpperLeftCorner.X, top}, entry.LowerRightCorner);
    scene_.fill(box, background);
    text_.drawInViewport(text.c_str(), box, {.scale = scale, .place = PanelText::Place::UpperLeft});
}

bool ElementList::isAt(core::vector2di point) const {
    return !entries_.empty() &&
           core::recti(entries_.front().UpperLeftCorner, entries_.back().LowerRightCorner)
               .isPointInside(point);
}

void ElementList::selectAt(core::vector2di pressed, core::vector2di lifted) {
    const auto entry = std::ranges::find_if(
        entries_, [&](const core::recti& r) { return r.isPointInside(pressed) && r.isPointInside(lifted); });
    if (entry != entries_.end()) offset_ = static_cast<std::size_t>(entry - entries_.begin());
}
