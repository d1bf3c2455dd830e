#pragma once

#include <string>
#include <string_view>

/// Who runs a server writes its addresses here; the program never does. Keys: `rpc` (JSON-RPC), `mirrors`
/// (data packages; several are separated by blanks, and one that begins with "/" is a folder), `tiles` (map
/// tiles), `weather` (a public service unless set) and `www` (web pages).
constexpr char serverSettingsFile[] = "data/server.ini";

/// Shown where a window waits for a server that isn't set.
constexpr char noServerMessage[] = "No server is set (data/server.ini).";

/// `path` is the absolute path of the settings file. Without the file or the key this gives, but for
/// `weather`, an address that counts as not set.
std::string getServerSetting(const std::string& path, std::string_view key);

/// Requests to a server that isn't set fail at once. Its host ends in ".invalid", or there is none.
bool isServerSet(const std::string& url);
