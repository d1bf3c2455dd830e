#include "app/RateMeManager.h"

#include <utility>

#include "foundation/clock.h"
#include "foundation/text/ConstantLanguagePhrases.h"
#include "foundation/text/LanguageManager.h"
#include "foundation/text/utf8.h"
#include "gui/CMBox.h"
#include "gui/dialogs/inputWindow.h"
#include "net/web/serverSettings.h"
#include "procedures/ownAircraft.h"
#include "shell/Context.h"
#include "shell/prompts.h"
#include "shell/serverCall.h"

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
    return translate(std::wstring(L"RateMeManager::") + name, defaultPhrases);
}

RateMeManager::RateMeManager(Context& context)
    : context_(context), schedule_(context.getPath("data/rateMe.ini"), 20, 20, 5, getEpochSecs()) {}

static std::string getPage(const Context& context) {
    return getServerSetting(context.getPath(serverSettingsFile), "www");
}

bool RateMeManager::shallAsk() {
    const std::optional<double> speed = findOwnGroundSpeed(*context_.sensorManager);
    if (!speed || std::exchange(asked_, true)) return false;
    if (!isTaxiing(speed, findHeightAboveGround(*context_.sensorManager, context_.terrainManager)) ||
        !schedule_.isDue(getEpochSecs()) || !isServerSet(getPage(context_)))
        return false;
    schedule_.postpone(getEpochSecs());
    return true;
}

void RateMeManager::rate() {
    context_.gotoURL(getPage(context_));
    end();
}

void RateMeManager::end() { schedule_.end(); }

void RateMeManager::askFeedback() {
    constexpr float lineFactor = 2.5f;
    constexpr int callerId = 10;
    const EditBoxOptions question{.title = getPhrase(L"ASK_FEEDBACK"),
                                  .ok = getPhrase(L"SEND"),
                                  .cancel = getPhrase(L"CANCEL"),
                                  .text = unsent_};
    const std::string text = startEditBoxDialog(context_, question, lineFactor).value_or("");
    if (text.empty()) return;
    const bool sent = callServer(context_, "sendFeedback", {text}, callerId).result != nullptr;
    unsent_ = sent ? L"" : convertUtf8ToWString(text);
    showMessageBox(*context_.device, getPhrase(sent ? L"SENT" : L"NOT_SENT"));
}
