#include "view3d/input/ViewButtons.h"

#include <algorithm>

#include "graphics/skin/Skin.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"

using namespace irr;

ViewButtons::ViewButtons(const Context& context) : context_(context) {
    constexpr std::pair<const wchar_t*, const char*> looks[count] = {
        {L"QNH /\nAlt.", "stdVis"}, {L"+", "blueVis"},       {L"Center", "stdVis"},
        {L"-", "blueVis"},          {L"Options", "greyVis"}, {L"Help", "stdVis"}};
    for (int i = 0; i < count; ++i) {
        const auto [caption, style] = looks[i];
        buttons_[i] = hold(context.device->getGUIEnvironment()->addButton(
            {0, 0, 10, 10}, nullptr, context.skin->getButtonStyle(style), caption));
    }
    hide();
}

ViewButtons::~ViewButtons() {
    for (const auto& button : buttons_) removeWithFocus(*context_.device->getGUIEnvironment(), *button);
}

void ViewButtons::show(const core::recti& panel) {
    const double width = std::min({0.3 * panel.getWidth(), 0.15 * context_.getScreenWidth(),
                                   1.25 * context_.getRecommendedButtonWidth()});
    const double height = std::min(double(panel.getHeight()) / int(count), width);
    const auto [right, bottom] = std::pair(panel.LowerRightCorner.X, panel.LowerRightCorner.Y);
    for (int i = 0; i < count; ++i) {
        const int below = count - 1 - i;
        buttons_[i]->setRelativePosition(
            {s32(right - width), s32(bottom - (below + 1) * height), right, s32(bottom - below * height)});
        buttons_[i]->setVisible(true);
    }
}

void ViewButtons::hide() {
    for (const auto& button : buttons_) button->setVisible(false);
}

std::optional<ViewButtons::Button> ViewButtons::find(const gui::IGUIElement* element) const {
    for (int i = 0; i < count; ++i)
        if (buttons_[i].get() == element) return Button(i);
    return std::nullopt;
}
