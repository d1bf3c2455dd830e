#include "app/RateMeManager.h"

#include <utility>

#include "foundation/clock.h"
#include "foundation/text/ConstantLanguagePhrases.h"
#include "foundation/text/LanguageManager.h"
#include "foundation/text/utf8.h"
#include "graphics/skin/Skin.h"
#include "gui/CMBox.h"
#include "gui/dialogs/EditBoxDialog.h"
#include "gui/guiUtilities.h"
#include "net/IRPC.h"
#include "net/serverSettings.h"
#include "shell/BlockingProcedureCaller.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/ResizeLock.h"
#include "shell/modalLoop.h"

static const ConstantLanguagePhrases defaultPhrases{
    {L"RateMeManager::TITLE", L"How do you like Aurilon?"},
    {L"RateMeManager::RATE", L"Rate"},
    {L"RateMeManager::FEEDBACK", L"Feedback"},
    {L"RateMeManager::LATER", L"Later"},
    {L"RateMeManager::NEVER", L"Never"},
    {L"RateMeManager::ASK_FEEDBACK", L"What do you like, and what could be better?"},
    {L"RateMeManager::SEND", L"Send"},
    {L"RateMeManager::CANCEL", L"Cancel"},
    {L"RateMeManager::SENT", L"Thank you for your feedback."},
    {L"RateMeManager::NOT_SENT", L"The feedback could not be sent."},
};

std::wstring RateMeManager::getPhrase(const wchar_t* name) {
    return lmgr->getPhrases()->getPhrase(std::wstring(L"RateMeManager::") + name, &defaultPhrases);
}

RateMeManager::RateMeManager(Context& context)
    : context_(context), schedule_(context.getPath("data/rateMe.ini"), 20, 20, 5, getEpochSecs()) {}

static std::string getPage(const Context& context) {
    return getServerSetting(context.getPath(serverSettingsFile), "www");
}

bool RateMeManager::shallAsk() {
    if (std::exchange(asked_, true)) return false;
    if (!schedule_.isDue(getEpochSecs()) || !isServerSet(getPage(context_))) return false;
    schedule_.postpone(getEpochSecs());
    return true;
}

void RateMeManager::rate() {
    context_.gotoURL(getPage(context_));
    end();
}

void RateMeManager::end() { schedule_.end(); }

/// Empty when the user has thought better of it.
std::wstring RateMeManager::writeFeedback() {
    bool isOpen = true;
    std::wstring text;
    auto* dialog = new EditBoxDialog(
        [&](EditBoxDialog*, const wchar_t* written, bool ok) {
            if (ok) text = written;
            isOpen = false;
        },
        *context_.device,
        {.title = getPhrase(L"ASK_FEEDBACK"),
         .ok = getPhrase(L"SEND"),
         .cancel = getPhrase(L"CANCEL"),
         .text = unsent_});
    dialog->enableMultLineEditing(2.5f);
    dialog->keepAbove(context_.getScreenHeight() / 2);  // where the keyboard begins
    runModalLoop(context_, {.isOpen = [&] { return isOpen; }, .background = context_.skin->getColor("bg")});
    if (isOpen) removeWithFocus(*context_.device->getGUIEnvironment(), *dialog);
    return text;
}

/// False when the server can't be reached.
static bool send(Context& context, const std::wstring& text) {
    constexpr int callerId = 10;
    ArrayValue params;
    params.append(createRPCValue(convertWStringToUtf8String(text)));
    context.rpc->callRemoteProcedure("sendFeedback", params, context.blockingCaller.get(), callerId);

    const ResizeLock lock(context);
    const auto answer = [](bool sent) { return [sent](const std::unique_ptr<IRPCValue>&) { return sent; }; };
    return context.blockingCaller->blockForResult(callerId, answer(true), answer(false), [&context] {
        context.yieldAndUpdate();
        while (context.eventReceiver->isEventAvailable()) context.eventReceiver->popEvent();
    });
}

void RateMeManager::askFeedback() {
    const std::wstring text = writeFeedback();
    if (text.empty()) return;
    const bool sent = send(context_, text);
    unsent_ = sent ? L"" : text;
    new CMBox(*context_.device, getPhrase(sent ? L"SENT" : L"NOT_SENT"), 0.75f, 0.75f, L"OK");
}
