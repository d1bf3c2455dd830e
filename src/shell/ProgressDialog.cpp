/*
 * Keeps a progress screen alive during a long computation, which calls renderAll() again and
 * again. A call that comes long enough after the last frame runs the device, empties the event
 * queue, updates the estimate of the remaining time and draws a frame; an earlier call only
 * returns the state so far. A click on Cancel reaches the callback in controls_, which sets
 * cancelled_ for renderAll() to return. The button must first be made visible with setGUIVisible()
 * or takeOverScreen(); the destructor hides it and gives the menu back.
 */
#include "shell/ProgressDialog.h"

#include "foundation/clock.h"
#include "foundation/text/ConstantLanguagePhrases.h"
#include "foundation/text/LanguageManager.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"
#include "graphics/fonts/textLayout.h"
#include "graphics/skin/Skin.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/CallbackInsertGUIElement.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/IMenu.h"
#include "shell/IScreen.h"

using namespace irr;
using core::recti;

static const ConstantLanguagePhrases defaultPhrases{
    {L"CANCEL", L"Cancel"},
    {L"ProgressDialog::REMAINING", L"Remaining time: %s"},
};

ProgressDialog::ProgressDialog(Context& context)
    : context_(context),
      controls_(hold<gui::IGUIElement>(new CallbackInsertGUIElement(
          context.device->getGUIEnvironment(), context.device->getGUIEnvironment()->getRootGUIElement(),
          {.onEvent = [this](const SEvent& event) {
              // Cancel is the only button created below this element, so a clicked button can only
              // mean that.
              if (getClickedButton(event)) cancelled_ = true;
              return false;
          }}))) {
    gui::IGUIEnvironment& environment = *context.device->getGUIEnvironment();
    cancel_ = environment.addButton({}, environment.addModalScreen(controls_.get()), -1,
                                    translate(L"CANCEL", defaultPhrases).c_str());
    controls_->setVisible(false);
}

ProgressDialog::~ProgressDialog() {
    // Has to come before remove(), since it asks controls_ whether the focused element is one of
    // its children.
    setGUIVisible(false);  // gives up the focus
    controls_->remove();
    if (context_.screen) context_.screen->setMenuHidden(this, false);
}

void ProgressDialog::setGUIVisible(bool visible) {
    gui::IGUIEnvironment& environment = *context_.device->getGUIEnvironment();
    controls_->setVisible(visible);
    if (visible) {
        // Only the user's wish is forgotten here: stopped_ stays set, because the device doesn't
        // start again.
        cancelled_ = false;
    } else if (controls_->isMyChild(environment.getFocus())) {
        environment.setFocus(nullptr);
    }
}

// Needs a screen in the context, unlike the destructor, which may run when there is none.
void ProgressDialog::takeOverScreen() {
    setGUIVisible(true);
    context_.screen->hideAllPanelGUI();
    if (IMenu* const menu = context_.screen->getMenu()) menu->hideMenuWindows();
    context_.screen->setMenuHidden(this, true);
}

bool ProgressDialog::renderAll(const wchar_t* text, double progress, bool withCancel) {
    constexpr double pauseSecs = 0.05;
    const double now = getSecs();
    // Callers may report progress thousands of times a second, so calls within 0.05 seconds of the
    // last frame cost no drawing. After a stop no call gets past this line.
    if (stopped_ || now - drawTime_ < pauseSecs) return cancelled_ || stopped_;

    stopped_ = !context_.device->run();
    // Handling the waiting events here lets a click on Cancel count in this very call.
    if (EventReceiver* receiver = context_.eventReceiver.get()) {
        while (receiver->isEventAvailable()) receiver->popEvent();
        receiver->prepareFrame();
    }
    if (stopped_) return true;

    // Progress that falls, say from 1 to 0.1, means that another computation has begun, so the
    // estimate starts afresh. The first call gets here too, since lastProgress_ starts at 2.
    if (progress < lastProgress_) remaining_ = RemainingTimeCalculator(0, now, 0.5);
    lastProgress_ = progress;
    remaining_.update(progress, now);
    cancel_->setVisible(withCancel);
    draw(text, progress);
    drawTime_ = getSecs();  // so that slow drawing leaves time for the work
    return cancelled_;
}

static std::wstring formatTime(double secs) {
    // Cuts off fractions and pads the seconds: 65.9 becomes 65 and then "1:05", 600 becomes
    // "10:00".
    const auto whole = static_cast<int>(secs);
    const std::wstring rest = std::to_wstring(whole % 60);
    return std::to_wstring(whole / 60) + (rest.size() < 2 ? L":0" : L":") + rest;
}

void ProgressDialog::draw(const wchar_t* text, double progress) const {
    video::IVideoDriver& driver = *context_.device->getVideoDriver();
    gui::IGUIEnvironment& environment = *context_.device->getGUIEnvironment();
    const core::dimension2di screen(driver.getScreenSize());
    const s32 middle = screen.Width / 2, margin = screen.Width / 20;
    const auto part = [&screen](double share) { return static_cast<s32>(screen.Height * share); };

    // Half of the button's size, to be laid out on both sides of its centre: recommended sizes of
    // 100 by 40 give 100 by 30 here and a button of 200 by 60.
    const core::vector2di halfButton(context_.getRecommendedButtonWidth(),
                                     context_.getRecommendedButtonHeight() * 3 / 4);
    const core::position2di buttonCenter(middle, part(0.9));
    controls_->setRelativePosition(recti({0, 0}, screen));
    cancel_->setRelativePosition(recti(buttonCenter - halfButton, buttonCenter + halfButton));

    engine::beginFrame(driver, context_.skin->getBackgroundColor());
    environment.drawAll();
    // Over any window that is still open, such as the list of packages.
    driver.draw2DRectangle(context_.skin->getBackgroundColor(), recti({0, 0}, screen));
    // The rectangle has just covered what drawAll() drew, Cancel included, so the button is drawn
    // once more on top.
    controls_->draw();
    gui::IGUIFont& font = *environment.getSkin()->getFont();
    const video::SColor color = environment.getSkin()->getColor(gui::EGDC_BUTTON_TEXT);
    const auto write = [&](const std::wstring& words, double top, double bottom) {
        const recti area(margin, part(top), screen.Width - margin, part(bottom));
        font.draw(makeWordWrappedText(words, static_cast<u32>(area.getWidth()), font, false, false).c_str(),
                  area, color, true, true);
    };
    write(text, 0.05, 0.65);
    drawLoadingBar(*context_.device, color, {screen.Width / 4, part(0.66), 3 * screen.Width / 4, part(0.7)},
                   static_cast<float>(progress));
    if (remaining_.hasRemainingTime())
        write(translate(L"ProgressDialog::REMAINING", defaultPhrases,
                        {formatTime(remaining_.getRemainingTime())}),
              0.72, 0.8);
    driver.endScene();
}
