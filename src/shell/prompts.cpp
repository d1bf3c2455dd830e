#include "shell/prompts.h"

#include "foundation/Counted.h"
#include "foundation/text/utf8.h"
#include "graphics/skin/Skin.h"
#include "gui/CMBox.h"
#include "gui/dialogs/ChooseFromList.h"
#include "gui/dialogs/EditBoxDialog.h"
#include "gui/dialogs/createItemSelectElement.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"
#include "shell/modalLoop.h"

/// For a dialog that leaves the user interface with its answer.
static void waitFor(Context& context, irr::gui::IGUIElement& dialog) {
    const auto held = hold(&dialog);
    runModalLoop(context, {.isOpen = [&] { return dialog.getParent() != nullptr; },
                           .background = context.skin->getColor("bg")});
    removeWithFocus(*context.device->getGUIEnvironment(), dialog);
}

std::optional<std::string> askForText(Context& context, const EditBoxOptions& options, float lineFactor) {
    std::optional<std::string> answer;
    auto* const dialog = new EditBoxDialog(
        [&answer](EditBoxDialog*, const wchar_t* text, bool ok) {
            if (ok) answer = convertWStringToUtf8String(text);
        },
        *context.device, options);
    if (lineFactor > 1) dialog->enableMultLineEditing(lineFactor);
    dialog->keepAboveKeyboard();
    waitFor(context, *dialog);
    return answer;
}

std::optional<std::string> askForFile(Context& context, const ItemSelectOptions& options) {
    std::optional<std::string> chosen;
    const auto answer = [&chosen](IItemSelectCallback::Action action, const auto*, const std::string& path,
                                  auto*, auto*) {
        if (action == IItemSelectCallback::SAVE_CONFIRMED || action == IItemSelectCallback::OPEN_CONFIRMED)
            chosen = path;
    };
    waitFor(context, *createItemSelectElement(*context.device, *context.drawer,
                                              context.skin->getItemSelectIconSource(), answer, options));
    return chosen;
}

std::optional<int> askForChoice(Context& context, const std::wstring& title,
                                std::vector<std::wstring> captions, CancelRow cancel, int listLook) {
    const int count = static_cast<int>(captions.size());
    const int firstChoice = cancel == CancelRow::First ? 1 : 0;
    std::vector<int> styles(captions.size(), -1);
    if (cancel != CancelRow::None) {
        const int row = cancel == CancelRow::First ? 0 : count;
        captions.insert(captions.begin() + row, L"Cancel");
        styles.insert(styles.begin() + row, context.skin->getButtonStyle("cancellation"));
    }
    const int row =
        startChooseFromListDialog(*context.device, styles, captions, title, listLook, looks::Element,
                                  context.skin->getColor("bg"), true, keepFlying(context));
    const int choice = row - firstChoice;
    if (choice < 0 || choice >= count || !context.device->run()) return std::nullopt;
    return choice;
}

void tellAndWait(Context& context, const std::wstring& message) {
    waitFor(context, *new CMBox(*context.device, message, 0.75f, 0.75f, L"OK"));
}
