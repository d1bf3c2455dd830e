/*
 * Reads server addresses from an ini file, falls back to a built-in table for keys the file lacks,
 * and tells an unset address by its host.
 */
#include "net/web/serverSettings.h"

#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "net/web/url.h"

static const IniFile::Section defaults = {
    {"rpc", "https://server.invalid/rpc"}, {"mirrors", "https://data.invalid"},
    {"tiles", "https://tiles.invalid"},    {"weather", "https://aviationweather.gov/api/data/dataserver"},
    {"www", "https://www.invalid"},
};

std::string getServerSetting(const std::string& path, std::string_view key) {
    const auto byDefault = defaults.find(key);
    return IniFile(path).get("", key, byDefault == defaults.end() ? std::string() : byDefault->second);
}

bool isServerSet(const std::string& url) {
    const std::string host = getHost(url);
    return !host.empty() && !isStringSuffixEqual(host, ".invalid");
}
