#include "updates/userDataSync.h"

#include "aircraft/AircraftManager.h"
#include "aircraft/LogbookManager.h"
#include "foundation/files/files.h"
#include "foundation/files/keptFiles.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/LanguageManager.h"
#include "foundation/text/utf8.h"
#include "gui/dialogs/ItemSelectElement.h"
#include "procedures/ProcedureManager.h"
#include "shell/Context.h"
#include "shell/prompts.h"
#include "shell/system/SystemManager.h"
#include "updates/Account.h"
#include "updates/UserData.h"
#include "updates/payload.h"

namespace {

constexpr std::size_t longestFile = 256 << 20;

void tell(Context& context, const std::string& message) {
    if (!message.empty()) tellAndWait(context, convertUtf8ToWString(message));
}

// The managers

UserData exportUserData(const Context& context) {
    return {.logbook = context.logbookManager->exportCSV(),
            .flightPlans = context.procedureManager->exportData(),
            .aircrafts = context.aircraftManager->exportData()};
}

/// Returns a line for each item that tells what became of it.
std::string importItems(Context& context, const UserData& data, bool merge) {
    const auto describe = [merge](bool saved) {
        return std::string(merge ? "merged" : "replaced") + (saved ? "" : ", but couldn't be saved");
    };
    const std::string missing = "none found, yours stay";
    std::string logbook = missing, flightPlans = missing, aircrafts = missing;
    if (!data.logbook.empty() && context.logbookManager->importCSV(data.logbook, merge)) {
        context.logbookManager->save();
        logbook = describe(context.logbookManager->isSaved());
    }
    if (!data.flightPlans.empty())
        flightPlans = describe(context.procedureManager->importData(data.flightPlans, merge));
    if (!data.aircrafts.empty())  // last: it reloads the layout
        aircrafts = describe(context.aircraftManager->importData(data.aircrafts, merge));
    return "Logbook: " + logbook + "\nFlight plans: " + flightPlans + "\nAircraft: " + aircrafts;
}

/// Into a file that can be loaded again. It gathers all flights; what else an earlier one holds stays beside.
bool keepReplaced(const Context& context, const std::string& path) {
    UserData data = exportUserData(context);
    if (const auto earlier = UserData::fromFile(readFile(path, longestFile).value_or("")))
        data.logbook = LogbookManager::mergeCSV(data.logbook, earlier->logbook);
    keepFile(path);
    return replaceFile(path, data.toFile());
}

void replaceUserData(Context& context, const UserData& data) {
    const std::string path = context.getPath("Logs/replaced.ini");
    if (!data.logbook.empty()) context.logbookManager->stopLogging(true);  // so that it is kept as a whole
    if (!keepReplaced(context, path))
        return tell(context, "Error: Your data would be lost, as they can't be written to:\n\n" + path +
                                 "\n\nNothing was changed.");
    tell(context, importItems(context, data, false) + "\n\nWhat you had is kept in:\n" + path);
}

void importUserData(Context& context, UserData data) {
    data.dropUnusableItems();
    if (data == UserData()) return tell(context, "There is no user data to load.");
    enum { Merge, Replace };
    const auto how =
        startChooseFromListDialog(context, L"Merge with your data, or replace them?", {L"Merge", L"Replace"});
    if (how == Merge) tell(context, importItems(context, data, true));
    if (how == Replace) replaceUserData(context, data);
}

// A file

std::optional<std::string> chooseFile(Context& context, bool save) {
    static const ConstantLanguagePhrases defaultPhrases{
        {L"UserData::SAVE_TITLE", L"Save logbook, flight plans and aircraft as"},
        {L"UserData::LOAD_TITLE", L"Load logbook, flight plans and aircraft"}};
    const wchar_t* const title = save ? L"UserData::SAVE_TITLE" : L"UserData::LOAD_TITLE";
    return askForFile(context, {.title = translate(title, defaultPhrases),
                                .save = save,
                                .startPath = context.getPath("Logs/userdata.ini"),
                                .ending = ".ini",
                                .phrases = lmgr->getPhrases()});
}

void saveToFile(Context& context) {
    const std::optional<std::string> path = chooseFile(context, true);
    if (!path) return;
    if (context.systemManager->isOwnSetting(*path))
        return tell(context, "Error: This folder is for the program's own files.");
    const bool saved = replaceFile(*path, exportUserData(context).toFile());
    tell(context, (saved ? "Successfully saved to:\n\n" : "Error while writing to:\n\n") + *path);
}

void loadFromFile(Context& context) {
    const std::optional<std::string> path = chooseFile(context, false);
    if (!path) return;
    const std::optional<std::string> text = readFile(*path, longestFile);
    if (!text) return tell(context, "Error opening:\n\n" + *path);
    std::optional<UserData> data = UserData::fromFile(*text);
    if (!data)
        return tell(context, "Error: This file is cut off or holds no user data.\nNothing was changed.");
    importUserData(context, std::move(*data));
}

// The server

void upload(Context& context, Account& account) {
    const UserData data = exportUserData(context);
    for (const UserData::Item& item : UserData::items) {
        const std::optional<std::string> payload = packPayload(data.*item.text);
        if (!payload) return tell(context, "Error: Your data are too large for the server.");
        const ServerAnswer answer = account.callAuthenticated("storeUserData", {item.name, *payload});
        if (!answer.result) return tell(context, answer.error);
    }
    tell(context, "Your data have been uploaded.");
}

/// Nothing changes before all items are there.
void download(Context& context, Account& account) {
    UserData data;
    for (const UserData::Item& item : UserData::items) {
        const ServerAnswer answer = account.callAuthenticated("loadUserData", {item.name});
        if (!answer.result) return tell(context, answer.error);
        const std::string* const payload = answer.getText();
        if (answer.result->getType() == IRPCValue::Null || (payload && payload->empty()))
            continue;  // never stored
        std::optional<std::string> text = payload ? unpackPayload(*payload) : std::nullopt;
        if (!text) return tell(context, "Error: The data from the server are damaged.\nNothing was changed.");
        data.*item.text = std::move(*text);
    }
    importUserData(context, std::move(data));
}

}  // namespace

void runUserDataSync(Context& context, Account& account) {
    enum { Save, Load, Upload, Download };
    const auto choice = startChooseFromListDialog(
        context, L"User data", {L"Save to file", L"Load from file", L"Upload", L"Download"});
    if (!choice) return;
    switch (*choice) {
        case Save:
            return saveToFile(context);
        case Load:
            return loadFromFile(context);
        case Upload:
            return upload(context, account);
        case Download:
            return download(context, account);
    }
}
