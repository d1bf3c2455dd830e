/*
 * Logs the user in, creates accounts and makes calls that prove who he is. Name and password
 * become a key, and callAs() fetches a nonce and sends a hash of nonce and key before the real
 * parameters. Credentials that worked go through remember() and serve later calls until the server
 * refuses them. A cancelled question travels as an empty optional and ends the operation quietly.
 */
#include "updates/Account.h"

#include <utility>

#include "foundation/files/sha2.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "gui/dialogs/inputWindow.h"
#include "net/web/serverSettings.h"
#include "shell/Context.h"
#include "shell/IScreen.h"
#include "shell/prompts.h"

constexpr char accountFile[] = "data/data.ini";
constexpr char nameKey[] = "SubId";
constexpr int callerId = 11;

// The line break keeps the two parts apart: "ab" with "c" and "a" with "bc" would otherwise give
// the same key. The server stores what createAccount() sends, so another formula here would shut
// out existing accounts.
static std::string makeKey(const std::string& name, const std::string& password) {
    return sha512(name + "\n" + password);
}

/// A server may also refuse with the result false.
static ServerAnswer checkResult(ServerAnswer answer) {
    // The cast gives null for a missing result and for one of another type, so that errors and
    // ordinary results pass unchanged.
    const auto* const flag = dynamic_cast<const BooleanValue*>(answer.result.get());
    if (flag && !flag->value) return {nullptr, "The server has refused.", true};
    return answer;
}

std::string Account::getName() const { return IniFile(context_.getPath(accountFile)).get("", nameKey); }

bool Account::hasServer() const {
    return isServerSet(getServerSetting(context_.getPath(serverSettingsFile), "rpc"));
}

bool Account::requireServer() const {
    if (hasServer()) return true;
    tellAndWait(context_, convertUtf8ToWString(noServerMessage));
    return false;
}

bool Account::logIn() {
    if (!requireServer()) return false;
    const auto credentials = askForCredentials(askForName());
    // Without credentials the right side isn't run: no call, no message, and the answer is false.
    // A cancelled name also skips the question for the password.
    return credentials && conclude(callAs(*credentials, "logIn", {}), *credentials, L"You are logged in.");
}

bool Account::createAccount() {
    if (!requireServer()) return false;
    const auto name = askForName();
    if (!name) return false;
    const auto password = askForPassword(L"Please choose a password:");
    if (!password) return false;
    const auto repeated = askForPassword(L"Please repeat the password:");
    if (!repeated) return false;
    if (repeated != password) {
        tellAndWait(context_, L"Error: The passwords are not the same.");
        return false;
    }
    const Credentials credentials{*name, makeKey(*name, *password)};
    // The key itself is sent here instead of a proof. This call doesn't go through callAs(), so it
    // needs its own checkResult().
    return conclude(checkResult(callServer(context_, "createAccount", {*name, credentials.key}, callerId)),
                    credentials, L"Your account has been created.");
}

bool Account::conclude(const ServerAnswer& answer, const Credentials& credentials,
                       const std::wstring& success) {
    if (answer.result) remember(credentials);
    tellAndWait(context_, answer.result ? success : convertUtf8ToWString(answer.error));
    return answer.result != nullptr;
}

void Account::remember(const Credentials& credentials) {
    credentials_ = credentials;
    const std::string path = context_.getPath(accountFile);
    IniFile settings(path);
    // The credentials in memory are replaced in any case, but the file is written only when the
    // name has changed.
    if (settings.get("", nameKey) == credentials.name) return;
    settings.set("", nameKey, credentials.name);
    if (!settings.save(path))
        context_.screen->setMessage(this, L"The name of your account couldn't be saved.", IScreen::YELLOW,
                                    15000);
}

// The handshake

ServerAnswer Account::callAuthenticated(const std::string& method, std::vector<std::string> params) {
    if (!hasServer()) return {nullptr, noServerMessage};
    if (!credentials_) {
        const std::string name = getName();
        credentials_ = askForCredentials(name.empty() ? askForName() : name);
    }
    // The user has cancelled. The answer is empty, and the next call will ask him again.
    if (!credentials_) return {};
    ServerAnswer answer = callAs(*credentials_, method, std::move(params));
    if (answer.result) remember(*credentials_);
    // Only a refusal drops the credentials. After another failure, such as a lost connection, the
    // next call tries the same ones without a question.
    if (answer.isRefusal) credentials_.reset();
    return answer;
}

ServerAnswer Account::callAs(const Credentials& credentials, const std::string& method,
                             std::vector<std::string> params) const {
    // A failed request for the nonce is handed on as it is, so a refusal at this step drops the
    // credentials in callAuthenticated(), too.
    ServerAnswer challenge = callServer(context_, "getNonce", {credentials.name}, callerId);
    if (!challenge.result) return challenge;
    const std::string* const nonce = challenge.getText();
    if (!nonce || nonce->empty()) return {nullptr, "The server's answer can't be understood."};
    // The three go in front in this order: the parameters {"x"} become name, nonce, proof, "x".
    // The proof hashes the nonce first, then the key.
    params.insert(params.begin(), {credentials.name, *nonce, sha512(*nonce + credentials.key)});
    return checkResult(callServer(context_, method, params, callerId));
}

// Questions. An empty answer cancels.

std::optional<std::string> Account::askForName() const {
    // The dialog starts with the stored name. Spaces are stripped before the test, so a name of
    // nothing but spaces counts as cancelled.
    const std::string name =
        stripSpaces(startEditBoxDialog(context_, {.title = L"Please enter the name of your account:",
                                                  .text = convertUtf8ToWString(getName())})
                        .value_or(""));
    return name.empty() ? std::nullopt : std::optional(name);
}

std::optional<std::string> Account::askForPassword(const std::wstring& question) const {
    auto password = startEditBoxDialog(context_, {.title = question, .password = true});
    // An empty optional isn't equal to "" and is returned as it is, so both ways of cancelling
    // give nullopt. Spaces in a password are kept.
    return password == "" ? std::nullopt : password;
}

std::optional<Account::Credentials> Account::askForCredentials(const std::optional<std::string>& name) const {
    if (!name) return {};
    const auto password =
        askForPassword(L"Please enter the password of " + convertUtf8ToWString(*name) + L":");
    if (!password) return {};
    return Credentials{*name, makeKey(*name, *password)};
}
