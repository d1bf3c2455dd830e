/*
 * Keeps a small set of buttons over the side view and tells which of them was pressed. The buttons
 * belong to the user interface and start hidden; show() reveals them and notes the time, and
 * update() places them each frame and hides them once that time is long enough ago. Both must be
 * given times from the same clock. The enumeration's values serve as array index and, for the
 * right column, as row.
 */
#include "sideview/SideViewButtons.h"

#include <algorithm>
#include <cwchar>

#include "foundation/math/angles.h"
#include "graphics/skin/Skin.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"

using namespace irr;

SideViewButtons::SideViewButtons(Context& context) : gui_(*context.device->getGUIEnvironment()) {
    const auto add = [&](const wchar_t* caption, const char* style) {
        return gui_.addButton({0, 0, 10, 10}, nullptr, context.skin->getButtonStyle(style), caption);
    };
    // The order must match the enumeration, since buttons are found by its values. Their size is a
    // placeholder until the first update().
    buttons_ = {add(L"+", "blueVis"), add(L"Center", "yellowVis"), add(L"-", "blueVis"), add(L"->", "stdVis"),
                add(L"<-->", "stdVis")};
    hide();
}

SideViewButtons::~SideViewButtons() {
    for (gui::IGUIButton* button : buttons_) removeWithFocus(gui_, *button);
}

void SideViewButtons::show(std::uint32_t nowMs) {
    lastTouchTimeMs_ = nowMs;
    setGUIVisible(true);
}

void SideViewButtons::setGUIVisible(bool visible) {
    for (gui::IGUIButton* button : buttons_) {
        button->setVisible(visible);
        // A hidden button that kept the focus would go on blocking the panel's touches.
        if (!visible && gui_.hasFocus(button)) gui_.setFocus(nullptr);
    }
}

void SideViewButtons::update(const core::recti& area, bool isWide, bool isFullScreen, std::uint32_t nowMs) {
    const core::dimension2di caption(gui_.getSkin()->getFont()->getDimension(buttons_[Center]->getText()));
    // Room for the longest caption, but at most half the area. For a caption of 80 by 20 that is
    // 90 pixels, which wins in an area 300 wide; in one 1000 wide the tenth, 100, does.
    const int leastWidth = std::min(caption.Width + caption.Height / 2, area.getWidth() / 2);
    const core::dimension2di size(std::max(static_cast<s32>(0.1 * area.getWidth()), leastWidth),
                                  area.getHeight() / 4);
    const auto place = [&](Button button, int columnFromRight, int row) {
        const core::position2di corner(area.LowerRightCorner.X - columnFromRight * size.Width,
                                       area.UpperLeftCorner.Y + row * size.Height);
        buttons_[button]->setRelativePosition(core::recti(corner, size));
    };
    for (const Button button : {ZoomIn, Center, ZoomOut, Wide}) place(button, 1, button);
    place(FullScreen, 2, Wide);
    setCaption(Wide, isWide ? L"<-" : L"->");
    setCaption(FullScreen, isFullScreen ? L"-> <-" : L"<-->");

    constexpr int shownMs = 3000;
    if (TimeDiff(nowMs, lastTouchTimeMs_) > shownMs) hide();
}

void SideViewButtons::setCaption(Button button, const wchar_t* caption) {
    if (std::wcscmp(buttons_[button]->getText(), caption) != 0) buttons_[button]->setText(caption);
}

std::optional<SideViewButtons::Button> SideViewButtons::findClicked(const SEvent& event) const {
    // Must come first: the event is a union, and its caller means something only for an event of
    // the user interface.
    if (!getClickedButton(event)) return {};
    const auto button = std::find(buttons_.begin(), buttons_.end(), event.GUIEvent.Caller);
    if (button == buttons_.end()) return {};
    return static_cast<Button>(button - buttons_.begin());
}
