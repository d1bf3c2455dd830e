/*
 * Builds small dialogs on top of the modal loop and turns their callbacks into return values. Most
 * prompts create a dialog element whose callback writes to a local variable, then wait until that
 * element has left the user interface. The list of choices instead watches its own buttons, since
 * it has to survive a change of the screen by being built anew. News take neither way.
 */
#include "shell/prompts.h"

#include <algorithm>

#include "foundation/Counted.h"
#include "foundation/text/utf8.h"
#include "graphics/skin/Skin.h"
#include "gui/CMBox.h"
#include "gui/dialogs/ChooseFromList.h"
#include "gui/dialogs/EditBoxDialog.h"
#include "gui/dialogs/createItemSelectElement.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"
#include "shell/IScreen.h"
#include "shell/modalLoop.h"

namespace {

/// Finds out which of its buttons is pressed.
class ChooseFromListEventReceiver : public irr::IEventReceiver {
public:
    bool OnEvent(const irr::SEvent& event) override {
        // The position of the button is taken as that of the caption, so both lists must have the
        // same order.
        const auto button = std::ranges::find(buttons, getClickedButton(event));
        if (button != buttons.end()) chosen = static_cast<int>(button - buttons.begin());
        // Reports the event as unhandled even after a hit; the modal loop reads the outcome from
        // `chosen` alone.
        return false;
    }

    std::vector<irr::gui::IGUIButton*> buttons;
    std::optional<int> chosen;
};

}  // namespace

/// For a dialog that leaves the user interface with its answer.
static void waitFor(Context& context, irr::gui::IGUIElement& dialog) {
    // An answered dialog drops out of its parent, which gives up its reference. The one held here
    // keeps getParent() and the removal below valid.
    const auto held = hold(&dialog);
    runModalLoop(context, {.isOpen = [&] { return dialog.getParent() != nullptr; },
                           .background = context.skin->getColor("bg")});
    // Needed when the loop ended without an answer: the dialog is then still part of the user
    // interface.
    removeWithFocus(*context.device->getGUIEnvironment(), dialog);
}

std::optional<std::string> startEditBoxDialog(Context& context, const EditBoxOptions& options,
                                              float lineFactor) {
    // Confirming an empty field gives an empty string, which differs from the nothing of a
    // cancelled dialog.
    std::optional<std::string> answer;
    auto* const dialog = new EditBoxDialog(
        [&answer](EditBoxDialog*, const wchar_t* text, bool ok) {
            if (ok) answer = convertWStringToUtf8String(text);
        },
        *context.device, options);
    if (lineFactor > 1) dialog->enableMultLineEditing(lineFactor);
    waitFor(context, *dialog);
    return answer;
}

std::optional<std::string> askForFile(Context& context, const ItemSelectOptions& options) {
    std::optional<std::string> chosen;
    // Any other action leaves `chosen` empty, which the caller sees as cancelled.
    const auto answer = [&chosen](IItemSelectCallback::Action action, const auto*, const std::string& path,
                                  auto*, auto*) {
        if (action == IItemSelectCallback::SAVE_CONFIRMED || action == IItemSelectCallback::OPEN_CONFIRMED)
            chosen = path;
    };
    waitFor(context, *createItemSelectElement(*context.device, *context.drawer,
                                              context.skin->getItemSelectIconSource(), answer, options));
    return chosen;
}

std::optional<int> startChooseFromListDialog(Context& context, const std::wstring& title,
                                             std::vector<std::wstring> captions, bool withCancel,
                                             int listLook) {
    // Taken before "Cancel" is added: with three captions it is 3, "Cancel" gets position 3, and
    // the test 3 < 3 at the end turns that into nothing.
    const int count = static_cast<int>(captions.size());
    // One style per caption, so whatever is added to one list must be added to the other.
    std::vector<int> styles(captions.size(), -1);
    if (withCancel) {
        captions.push_back(L"Cancel");
        styles.push_back(looks::Cancellation);
    }
    irr::gui::IGUIEnvironment& gui = *context.device->getGUIEnvironment();
    const irr::video::IVideoDriver& driver = *context.device->getVideoDriver();
    ChooseFromListEventReceiver receiver;
    Counted<irr::gui::IGUIWindow> popUp;
    irr::core::dimension2du screen;
    // Used for the first pop-up and for each later one: takes away the old window, if any, and
    // notes the size for which the new one is made.
    const auto open = [&] {
        if (popUp) removeWithFocus(gui, *popUp);
        screen = driver.getScreenSize();
        popUp = hold(createChooseFromListDialog(*context.device, receiver.buttons, styles, captions, title,
                                                listLook, looks::Element, true, false));
    };
    open();
    // While a dialog under this one holds back the rebuild, OnScreenChanged doesn't come, so
    // update() compares sizes itself. An open list stays until a button is chosen or the program
    // ends.
    runModalLoop(context, {.isOpen = [&] { return !receiver.chosen; },
                           .processEvent = [&](const irr::SEvent& event) { receiver.OnEvent(event); },
                           .update =
                               [&] {
                                   if (driver.getScreenSize() != screen) open();
                               },
                           .background = context.skin->getColor("bg"),
                           .OnScreenChanged = open,
                           .outlastsScreenChange = true});
    removeWithFocus(gui, *popUp);
    return receiver.chosen && *receiver.chosen < count ? receiver.chosen : std::nullopt;
}

void tellAndWait(Context& context, const std::wstring& message) {
    waitFor(context, *new CMBox(*context.device, message, 0.75f, 0.75f, L"OK"));
}

void tellNews(Context& context, const void* owner, const std::wstring& text, bool isFailure,
              bool isWindowOpen) {
    // 15 seconds. With the window open, a success passes both branches and nothing happens here.
    constexpr int shownMs = 15000;
    if (!isWindowOpen)
        context.screen->setMessage(owner, text, isFailure ? IScreen::YELLOW : IScreen::GREY, shownMs);
    else if (isFailure)
        showMessageBox(*context.device, text);
}
