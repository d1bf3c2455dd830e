#include "map2d/overlays/MapButtons.h"

#include <algorithm>

#include "graphics/skin/Skin.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"

using namespace irr;

namespace {

struct Look {
    const wchar_t* caption;
    const char* style;
};
constexpr Look buttonLooks[MapButtons::buttonCount] = {
    {L"", "direct2Normal"},  {L"Info", "stdVis"},   {L"Create", "stdVis"},
    {L"+", "blueVis"},       {L"Center", "stdVis"}, {L"-", "blueVis"},
    {L"Options", "greyVis"}, {L"Help", "stdVis"},   {L"Next", "stdVis"},
};

}  // namespace

MapButtons::MapButtons(const MapScene& scene) : scene_(scene) {
    gui::IGUIEnvironment& gui = *scene.context.device->getGUIEnvironment();
    for (int i = 0; i < buttonCount; ++i) {
        buttons_[i] = hold(gui.addButton({0, 0, 10, 10}, nullptr,
                                         scene.context.skin->getButtonStyle(buttonLooks[i].style),
                                         buttonLooks[i].caption));
        buttons_[i]->setVisible(false);
    }
}

MapButtons::~MapButtons() {
    for (const auto& button : buttons_) removeWithFocus(*scene_.context.device->getGUIEnvironment(), *button);
}

void MapButtons::setButtonsVisibility(bool show, std::size_t elementCount) {
    for (int i = 0; i < buttonCount; ++i) {
        const std::size_t elementsNeeded = i == Next ? 2 : i == Info ? 1 : 0;
        buttons_[i]->setVisible(show && elementCount >= elementsNeeded);
        if (show)
            buttons_[i]->setRelativePosition(getPlace(Button(i)) + scene_.view.getPanel().UpperLeftCorner);
    }
}

void MapButtons::setOffersProcedures(bool offers) {
    if (offers == offersProcedures_) return;
    offersProcedures_ = offers;
    buttons_[Direct]->setID(scene_.context.skin->getButtonStyle(offers ? "proc2Normal" : "direct2Normal"));
}

std::optional<MapButtons::Button> MapButtons::find(const gui::IGUIElement* element) const {
    for (int i = 0; i < buttonCount; ++i)
        if (buttons_[i].get() == element) return Button(i);
    return std::nullopt;
}

core::recti MapButtons::getPlace(Button button) const {
    const Context& context = scene_.context;
    const int right = scene_.view.getWidth();
    const double width = std::min({scene_.sizes.screen.Width * (context.isPortrait() ? 0.15 : 0.1),
                                   0.3 * right, 1.25 * context.getRecommendedButtonWidth()});
    const double height = std::min(0.125 * scene_.view.getHeight(), width);
    const int left = static_cast<int>(right - width);
    if (button == Next) return {static_cast<int>(right - 2.25 * width), 0, left, static_cast<int>(height)};
    const int row = button;
    return {left, static_cast<int>(row * height), right, static_cast<int>((row + 1) * height)};
}
