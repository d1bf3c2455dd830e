#pragma once

#include <optional>
#include <string>
#include <vector>

#include "shell/serverCall.h"

/// The user's account on the server. Its name is kept in data/data.ini. The password is kept nowhere; the key
/// made of both stays in memory and leaves it only when the account is created. Each call proves the key with
/// a nonce of its own.
///
/// All operations wait for the user and the server, so none may be called from an element's OnEvent().
class Account {
public:
    explicit Account(Context& context) : context_(context) {}

    // These ask for name and password and tell the user how it went. True when he is logged in with them.

    bool logIn();
    bool createAccount();

    /// Empty when there is none.
    std::string getName() const;

    /// Calls a procedure with name, nonce and proof before its own parameters. Asks for the password at
    /// first and after the server has refused, and for the name when there is none. Telling of errors is up
    /// to the caller.
    [[nodiscard]] ServerAnswer callAuthenticated(const std::string& method, std::vector<std::string> params);

private:
    struct Credentials {
        std::string name, key;
    };

    std::optional<std::string> askForName() const;
    std::optional<std::string> askForPassword(const std::wstring& question) const;
    std::optional<Credentials> askForCredentials(const std::optional<std::string>& name) const;

    ServerAnswer callAs(const Credentials& credentials, const std::string& method,
                        std::vector<std::string> params) const;
    bool conclude(const ServerAnswer& answer, const Credentials& credentials, const std::wstring& success);
    void remember(const Credentials& credentials);
    bool hasServer() const;
    /// Tells the user when there is none.
    bool requireServer() const;

    Context& context_;
    std::optional<Credentials> credentials_;  // that the server hasn't refused
};
