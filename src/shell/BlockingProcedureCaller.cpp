#include "shell/BlockingProcedureCaller.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "foundation/Counted.h"
#include "foundation/clock.h"
#include "graphics/drawing/Drawer2D.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"
#include "shell/modalLoop.h"

using namespace irr;

/// Keeps taps from what can be seen behind the picture.
static Counted<gui::IGUIWindow> addPane(gui::IGUIEnvironment& gui) {
    auto pane = hold(gui.addWindow(getScreenArea(gui), true));
    makeBare(*pane);
    pane->setDrawBackground(false);
    return pane;
}

bool BlockingProcedureCaller::blockForResult(int callerId, const Handler& onResult, const Handler& onError) {
    gui::IGUIEnvironment& gui = *context_.device->getGUIEnvironment();
    const auto pane = addPane(gui);
    const bool isAnswered = runModalLoop(context_, {.isOpen = [&] { return !answers_.contains(callerId); },
                                                    .render = [this] { drawPicture(); },
                                                    .background = 0xFF000000,
                                                    .outlastsScreenChange = true});
    removeWithFocus(gui, *pane);
    if (!isAnswered) return false;
    Answer answer = std::move(answers_.extract(callerId).mapped());
    return (answer.isError ? onError : onResult)(std::move(answer.value));
}

void BlockingProcedureCaller::OnRPCResult(int callerId, std::unique_ptr<IRPCValue> result) {
    answers_.insert_or_assign(callerId, Answer{false, std::move(result)});
}

void BlockingProcedureCaller::OnRPCError(int callerId, std::unique_ptr<IRPCValue> error) {
    answers_.insert_or_assign(callerId, Answer{true, std::move(error)});
}

void BlockingProcedureCaller::drawPicture() const {
    constexpr double turnsPerSec = -0.3;
    constexpr float partOfScreen = 0.25f;
    if (!waiting_) return;
    Drawer2D& drawer = *context_.drawer;
    const core::dimension2df screen(context_.device->getVideoDriver()->getScreenSize());
    const float size = partOfScreen * std::min(screen.Width, screen.Height);
    const auto angle = static_cast<float>(std::fmod(360 * turnsPerSec * getSecs(), 360));
    drawer.setColor(0xFFFFFFFF);
    drawer.setTextureWrap(video::ETC_CLAMP, video::ETC_CLAMP);
    drawer.draw(waiting_, core::vector2df(screen.Width / 2, screen.Height / 2), {size, size}, angle,
                {0.5f, 0.5f});
    drawer.setTextureWrap(video::ETC_REPEAT, video::ETC_REPEAT);
}
