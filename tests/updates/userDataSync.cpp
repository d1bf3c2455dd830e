/*
 * Takes a pilot's data through the program's dialogs into files or up to a server and back, and
 * checks that it returns unchanged. The logbook, flight plans and aircraft are exported as one
 * text, replaced by other data, brought back and exported again for comparison. For accounts, a
 * small HTTP server in the same process answers the JSON-RPC calls and records the requests, so
 * that they can be searched for secrets afterwards. Where a call opens a dialog itself, the taps
 * for it have to be queued before that call.
 */
#include "aircraft/AircraftManager.h"
#include "aircraft/LogbookManager.h"
#include "foundation/files/sha2.h"
#include "foundation/text/json/JSONParser.h"
#include "foundation/text/json/json.h"
#include "net/LocalServer.h"
#include "net/web/CURLRequestSender.h"
#include "net/web/RequestBasedJSONRPC2Client.h"
#include "procedures/ProcedureManager.h"
#include "support/Pilot.h"
#include "updates/UpdateManager.h"
#include "updates/UserData.h"

namespace {

/// Keeps accounts and their data, and takes each nonce once.
class AccountServer {
public:
    std::string getURL() const { return server_.url() + "rpc"; }
    std::vector<std::string> getRequests() { return server_.requests(); }

    // Leaves the first 40 characters of a stored item, so that the next download brings damaged
    // data. The item must have been uploaded before, since at() throws for an unknown name.
    void cutOff(const std::string& item) {
        const std::lock_guard lock(mutex_);
        items_.at(item).resize(40);
    }

private:
    // Turns an HTTP request into a call of run() and its result into a JSON-RPC response. The body
    // starts after the blank line, hence the 4 characters skipped. Every parameter has to be a
    // string; the casts to references throw for anything else.
    std::string answer(const std::string& request) {
        JSONParser parser;
        EXPECT_EQ(parser.parse(request.substr(request.find("\r\n\r\n") + 4)), IJSONParser::ValueComplete);
        const auto& call = dynamic_cast<const ObjectValue&>(*parser.getResult());
        const auto& values = dynamic_cast<const ArrayValue&>(*call.find("params"));
        std::vector<std::string> params;
        for (std::size_t i = 0; i < values.size(); ++i)
            params.push_back(dynamic_cast<const StringValue&>(*values[i]).value);
        const auto result = run(dynamic_cast<const StringValue&>(*call.find("method")).value, params);
        // The result is put between the quotes as it is, so a stored value must need no JSON
        // escaping. An empty optional becomes the error, while an empty string is still a success.
        return LocalServer::page(
            "{\"id\":" + convertRPCValueToJSONString(*call.find("id"), true) +
            (result ? ",\"result\":\"" + *result + "\"}" : R"(,"error":{"code":1,"message":"Not you."}})"));
    }

    // An authenticated call passes the account, the nonce and sha512(nonce + key), then the item's
    // name and, for storing, its value. createAccount passes just the account and its key. No
    // value means that the call is refused.
    std::optional<std::string> run(const std::string& method, const std::vector<std::string>& params) {
        const std::lock_guard lock(mutex_);
        // A new nonce takes the place of the former one, so just the latest can be used. The first
        // is "nonce1", on which the search for secrets at the end relies.
        if (method == "getNonce") return nonce_ = "nonce" + std::to_string(++nonceCount_);
        if (method == "createAccount") {
            // emplace() leaves the key of an existing account alone and reports the name as taken.
            if (!keys_.emplace(params.at(0), params.at(1)).second) return {};
            return "";
        }
        // The nonce is spent before the check, so a refused call uses it up too and the client
        // must fetch another for its next try.
        const std::string nonce = std::exchange(nonce_, "used");
        if (params.at(1) != nonce || params.at(2) != sha512(nonce + keys_[params.at(0)])) return {};
        if (method == "storeUserData") items_[params.at(3)] = params.at(4);
        // An item that was never stored comes back as an empty string, not as an error. For other
        // methods, such as logIn, passing the check above is all there is to do.
        return method == "loadUserData" ? items_[params.at(3)] : "";
    }

    std::mutex mutex_;
    std::map<std::string, std::string> keys_, items_;
    std::string nonce_;
    int nonceCount_ = 0;
    // Declared last, so that the mutex, the maps and the nonce exist before a request can come in
    // and outlive the server when it is destroyed.
    LocalServer server_{[this](const std::string& request) { return answer(request); }};
};

}  // namespace

class UserDataSync : public Pilot {
protected:
    UserDataSync() {
        IniFile settings(home.path("data/config.ini"));
        settings.set("", "PanelCount", "0");
        EXPECT_TRUE(settings.save(home.path("data/config.ini")));
        panels.OnScreenChanged(settings);
        // The umlaut, the semicolon and the quotes in the name must survive both the ini and the
        // CSV exports and their way to the server.
        keep("Old \u00fc; \"x\"", "2021-05-04");
    }

    /// Makes all data those of one aircraft, one plan and one flight.
    void keep(const std::string& name, const std::string& date) {
        context.aircraftManager->getAircraft(0)->Name = name;
        IniFile plans;
        plans.set(name, "cnt", "0");
        EXPECT_TRUE(context.procedureManager->importData(plans.toString(), false));
        // The remark has a leading space, a backslash followed by an n, a real line break and a #.
        // An export that mixes up the two kinds of line break, or trims, shows up as a changed
        // state.
        EXPECT_TRUE(context.logbookManager->importCSV(
            "Date,,,,,,,,,,Remarks\n" + date + ",,,,10:00:00,,,,,,\" a\\n\r\n#\"\n", false));
    }

    std::string getState() {
        return context.logbookManager->exportCSV() + context.procedureManager->exportData() +
               context.aircraftManager->exportData();
    }

    void connect(const AccountServer& server) {
        writeBytes(home.path("data/server.ini"), "rpc = " + server.getURL());
        // The client holds a reference to the request sender, so it has to go before the sender is
        // replaced.
        context.rpc.reset();
        context.requestSender = std::make_unique<CURLRequestSender>(server.getURL(), false);
        context.rpc = std::make_unique<RequestBasedJSONRPC2Client>(*context.requestSender, 1, true);
    }

    Account& account = context.updateManager->getAccount();
};

TEST_F(UserDataSync, AFileBringsTheOldStateBack) {
    const std::string old = getState();
    openData(L"User data", {at(L"Save to file"), at(L"Save"), answering(L"Successfully saved to:")});
    const auto load = [this](std::vector<Place> taps) {
        // The three taps that choose the file go in front, so callers pass just what follows once
        // the file is open.
        taps.insert(taps.begin(), {at(L"Load from file"), at(L"userdata.ini"), at(L"Open")});
        openData(L"User data", taps);
    };

    keep("New", "2022-01-01");
    const std::string changed = getState(), path = context.getPath("Logs/userdata.ini"),
                      file = readBytes(path);
    load({answering(L"Merge with your data", L"Cancel")});
    // Without its last 10 bytes the file has to be refused as a whole. The comparison below covers
    // this and the cancelled load before it.
    writeBytes(path, file.substr(0, file.size() - 10));
    load({answering(L"This file is cut off")});
    EXPECT_EQ(getState(), changed);

    writeBytes(path, file);
    // The file's flight, aircraft and plan join the changed ones, which makes two of each.
    // Replacing afterwards must leave just the file's.
    load({at(L"Merge"), answering(L"Logbook: merged")});
    EXPECT_EQ(context.logbookManager->getEntries().size(), 2U);
    EXPECT_EQ(context.aircraftManager->getAircraftCount(), 2);
    EXPECT_EQ(context.procedureManager->getSavedFlightPlans()->getSections().size(), 2U);
    load({at(L"Replace"), answering(L"Aircraft: replaced")});
    EXPECT_EQ(getState(), old);
    // What is on disk has to match too, or the old data would return with the next start.
    EXPECT_EQ(readBytes(home.path("data/logbook.csv")), context.logbookManager->exportCSV());
    EXPECT_EQ(readBytes(home.path("data/aircrafts.ini")), context.aircraftManager->exportData());
}

TEST_F(UserDataSync, WhatWasReplacedCanBeLoaded) {
    openData(L"User data", {at(L"Save to file"), at(L"Save"), answering(L"Successfully saved to:")});
    const auto load = [this](const wchar_t* file, const wchar_t* how, const wchar_t* answer) {
        openData(L"User data", {at(L"Load from file"), at(file), at(L"Open"), at(how), answering(answer)});
    };
    const std::string replaced = context.getPath("Logs/replaced.ini");
    keep("New", "2022-01-01");
    const std::string changed = getState();
    // A directory that isn't empty occupies the path of the backup, so the backup can't be
    // written. Replacing must then not begin.
    std::filesystem::create_directories(replaced + "/in the way");
    load(L"userdata.ini", L"Replace", L"Nothing was changed.");
    EXPECT_EQ(getState(), changed);
    std::filesystem::remove_all(replaced);

    load(L"userdata.ini", L"Replace", L"What you had is kept in:");
    keep("Newer", "2023-01-01");
    load(L"userdata.ini", L"Replace", L"What you had is kept in:");
    EXPECT_EQ(context.logbookManager->getEntries().size(), 1U);
    // The second replacement moved the first backup here, so it can't know the flight of 2023.
    EXPECT_EQ(UserData::fromFile(readBytes(context.getPath("Logs/replaced.old.ini")))->logbook.find("2023"),
              std::string::npos);
    load(L"replaced.ini", L"Merge", L"Logbook: merged");
    // There was one entry before the merge, so replaced.ini brings two: the second replacement has
    // kept the flight of 2022 beside that of 2023.
    EXPECT_EQ(context.logbookManager->getEntries().size(), 3U);
}

TEST_F(UserDataSync, WithoutAServerEveryEntrySaysSoAtOnce) {
    const Place told = answering(L"No server is set (data/server.ini).");
    for (const wchar_t* row : {L"Upload", L"Download"}) openData(L"User data", {at(row), told});
    // No connect() came before, so both calls fail at once, and each shows its own message to be
    // answered.
    tapPlacesInDialog(window, {told, told});
    EXPECT_FALSE(account.logIn());
    EXPECT_FALSE(account.createAccount());
    EXPECT_TRUE(window.device.run());
}

TEST_F(UserDataSync, AnAccountKeepsTheDataAndNobodyKeepsItsPassword) {
    AccountServer server;
    connect(server);
    // Capturing starts before the first password is entered, so that a password printed at any
    // step is found.
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    const Place name = entering(L"name of your account", L"amy"), first = entering(L"choose", L"s3cret"),
                password = entering(L"password of amy", L"s3cret"),
                wrong = entering(L"password of amy", L"x");

    // The repeated password differs, so no account may be created; otherwise the name would be
    // taken in the next attempt.
    tapPlacesInDialog(window, {name, first, entering(L"repeat", L"other"), answering(L"not the same")});
    EXPECT_FALSE(account.createAccount());
    tapPlacesInDialog(window, {name, first, entering(L"repeat", L"s3cret"), answering(L"has been created")});
    EXPECT_TRUE(account.createAccount());
    const IniFile settings(home.path("data/data.ini"));
    EXPECT_EQ(settings.get("", "SubId"), "amy");
    EXPECT_TRUE(settings.isAvailable("", "Terrain"));

    const std::string old = getState();
    openData(L"User data", {at(L"Download"), answering(L"There is no user data")});
    openData(L"User data", {at(L"Upload"), answering(L"have been uploaded")});
    keep("New", "2022-01-01");
    openData(L"User data", {at(L"Download"), at(L"Replace"), answering(L"Logbook: replaced")});
    EXPECT_EQ(getState(), old);
    keep("New", "2022-01-01");
    const std::string changed = getState();
    // One damaged item out of several is enough to refuse the download, and the intact ones must
    // not be loaded either.
    server.cutOff("export.aircrafts");
    openData(L"User data", {at(L"Download"), answering(L"damaged")});
    EXPECT_EQ(getState(), changed);

    Account afterRestart(context);
    // The first two passwords serve the two callAuthenticated() calls, which know the name from
    // data.ini and ask again after a refusal. Then logIn() asks for name and password: once with
    // the wrong one, once with the right one.
    tapPlacesInDialog(window, {wrong, password, name, wrong, answering(L"Not you."), name, password,
                               answering(L"You are logged in.")});
    EXPECT_EQ(afterRestart.callAuthenticated("logIn", {}).error, "Not you.");
    EXPECT_TRUE(afterRestart.callAuthenticated("logIn", {}).result);
    EXPECT_FALSE(afterRestart.logIn());
    EXPECT_TRUE(afterRestart.logIn());

    std::string written = testing::internal::GetCapturedStdout() + testing::internal::GetCapturedStderr();
    // Failure messages from above were captured as well, so they are shown here or they would be
    // lost.
    EXPECT_FALSE(HasFailure()) << written;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(home.path()))
        if (entry.is_regular_file() && !entry.is_symlink()) written += readBytes(entry.path());
    // The key is the hash of the name, a line break and the password. Neither it, nor the
    // password, nor the answer to the first nonce may be printed or stored.
    const std::string key = sha512("amy\ns3cret");
    for (const std::string& secret : {std::string("s3cret"), key, sha512("nonce1" + key)})
        EXPECT_EQ(written.find(secret), written.npos) << secret;
    int timesSent = 0;
    for (const std::string& request : server.getRequests()) {
        EXPECT_EQ(request.find("s3cret"), request.npos);
        // The server needs the key itself once, to create the account. Later calls prove it by a
        // hash with the nonce.
        timesSent += request.find(key) != request.npos;
    }
    EXPECT_EQ(timesSent, 1) << "the key, when the account was created";
}
