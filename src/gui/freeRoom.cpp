#include "gui/freeRoom.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "foundation/Member.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/AggregateGUIElement.h"
#include "gui/toolkit/BeautifulGUIButton.h"
#include "gui/toolkit/BeautifulGUIText.h"
#include "gui/toolkit/ScrollBar.h"
#include "gui/toolkit/Slider.h"

using namespace irr;
using gui::IGUIElement;
using Kind = OccupiedArea::Kind;

// What is occupied

/// Nothing for what only holds others or decorates.
static std::optional<Kind> getKindOfOwn(const IGUIElement& element) {
    if (dynamic_cast<const BeautifulGUIButton*>(&element)) return Kind::Button;
    if (dynamic_cast<const ScrollBar*>(&element) || dynamic_cast<const Slider*>(&element)) return Kind::Field;
    if (const auto* part = dynamic_cast<const IAggregatableGUIElement*>(&element)) {
        const bool isRowOrText = part->takesTaps() || dynamic_cast<const BeautifulGUIText*>(part);
        return isRowOrText ? std::optional(Kind::Text) : std::nullopt;
    }
    // Such as a page
    return element.getChildren().empty() ? std::optional(Kind::Text) : std::nullopt;
}

static std::optional<Kind> getKind(const IGUIElement& element) {
    switch (element.getType()) {
        case gui::EGUIET_BUTTON:
            return Kind::Button;
        case gui::EGUIET_CHECK_BOX:
        case gui::EGUIET_COMBO_BOX:
        case gui::EGUIET_EDIT_BOX:
        case gui::EGUIET_SCROLL_BAR:
            return Kind::Field;
        case gui::EGUIET_LIST_BOX:
        case gui::EGUIET_TABLE:
            return Kind::Text;
        case gui::EGUIET_STATIC_TEXT:
            return *element.getText() ? std::optional(Kind::Text) : std::nullopt;
        case gui::EGUIET_ELEMENT:
            return getKindOfOwn(element);
        default:
            return {};
    }
}

static bool fillsScreen(const IGUIElement& element, const core::dimension2di& screen) {
    const core::recti area = element.getAbsolutePosition();
    // Some leave out the last row and column.
    return area.getWidth() >= screen.Width - 1 && area.getHeight() >= screen.Height - 1;
}

/// True when nothing behind the element counts.
static bool addAreas(const IGUIElement& element, const core::dimension2di& screen,
                     std::vector<OccupiedArea>& areas) {
    const auto& children = element.getChildren();
    for (auto place = children.getLast(); place != children.end(); --place) {
        const IGUIElement& child = **place;
        if (!child.isVisible()) continue;
        const std::optional<Kind> kind = getKind(child);
        const bool isWindow = child.getType() == gui::EGUIET_WINDOW;
        const bool isAll = isWindow && fillsScreen(child, screen);
        const core::recti seen = child.getAbsoluteClippingRect();
        // What has popped up stays whole, if there is room beside it.
        if ((kind || (isWindow && !isAll)) && seen.getWidth() > 0 && seen.getHeight() > 0)
            areas.push_back({seen, kind.value_or(Kind::Text)});
        // An open combo box has its list below it, a list its scroll bar.
        const bool hasParts =
            child.getType() == gui::EGUIET_COMBO_BOX || child.getType() == gui::EGUIET_LIST_BOX;
        if ((!kind || hasParts) && addAreas(child, screen, areas)) return true;
        if (isAll || child.getType() == gui::EGUIET_MODAL_SCREEN) return true;
    }
    return false;
}

bool findOccupiedAreas(const gui::IGUIEnvironment& gui, std::vector<OccupiedArea>& areas) {
    return addAreas(*const_cast<gui::IGUIEnvironment&>(gui).getRootGUIElement(), getScreenArea(gui).getSize(),
                    areas);
}

// What is free

/// Of two places over a text none is better, so that the box stays near. Of all else each pixel counts.
static CoveredRoom getCovered(const core::recti& box, const std::vector<OccupiedArea>& areas,
                              const CoveredRoom& limit) {
    CoveredRoom covered;
    for (const OccupiedArea& area : areas) {
        const core::recti& other = area.place;
        const s32 width = std::min(box.LowerRightCorner.X, other.LowerRightCorner.X) -
                          std::max(box.UpperLeftCorner.X, other.UpperLeftCorner.X);
        const s32 height = std::min(box.LowerRightCorner.Y, other.LowerRightCorner.Y) -
                           std::max(box.UpperLeftCorner.Y, other.UpperLeftCorner.Y);
        if (width <= 0 || height <= 0) continue;
        const std::int64_t pixels = std::int64_t{width} * height;
        if (area.kind == Kind::Value)
            covered.values += pixels;
        else if (area.kind == Kind::Text)
            covered.controls = std::max<std::int64_t>(covered.controls, 1);
        else
            covered.controls += (area.kind == Kind::Button ? 100 : 1) * 2 * pixels;
        if (covered > limit) break;
    }
    return covered;
}

/// Where a box can begin along one axis so that it ends or begins at an edge, the nearest to the usual first.
static std::vector<s32> getStarts(s32 usual, s32 length, s32 roomStart, s32 roomEnd,
                                  const std::vector<OccupiedArea>& areas, Member<core::vector2di, s32> axis) {
    const s32 last = std::max(roomEnd - length, roomStart);
    std::vector<s32> starts{usual, roomStart, last};
    for (const OccupiedArea& area : areas) {
        starts.push_back(area.place.UpperLeftCorner.*axis - length);
        starts.push_back(area.place.LowerRightCorner.*axis);
    }
    std::erase_if(starts, [=](s32 start) { return start != usual && (start < roomStart || start > last); });
    std::ranges::sort(starts, {}, [=](s32 start) { return std::pair(std::abs(start - usual), start); });
    starts.erase(std::ranges::unique(starts).begin(), starts.end());
    return starts;
}

FreePlace findFreePlace(const core::recti& usual, const core::recti& room,
                        const std::vector<OccupiedArea>& areas) {
    const core::position2di corner = usual.UpperLeftCorner;
    constexpr CoveredRoom nothing, all{std::numeric_limits<std::int64_t>::max()};
    FreePlace best{corner, getCovered(usual, areas, all)};
    if (best.covered == nothing) return best;

    const auto lefts = getStarts(corner.X, usual.getWidth(), room.UpperLeftCorner.X, room.LowerRightCorner.X,
                                 areas, &core::vector2di::X);
    const auto tops = getStarts(corner.Y, usual.getHeight(), room.UpperLeftCorner.Y, room.LowerRightCorner.Y,
                                areas, &core::vector2di::Y);
    s32 bestWay = 0;
    for (const s32 top : tops)
        for (const s32 left : lefts) {
            const core::position2di way = core::position2di(left, top) - corner;
            const s32 length = way.getLengthSQ();
            if (best.covered == nothing && length >= bestWay) break;  // all others of the row are farther
            const CoveredRoom covered = getCovered(usual + way, areas, best.covered);
            if (covered > best.covered || (covered == best.covered && length >= bestWay)) continue;
            best = {corner + way, covered};
            bestWay = length;
        }
    return best;
}
