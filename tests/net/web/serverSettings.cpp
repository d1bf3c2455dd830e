/*
 * Checks which address a settings file yields for a key and whether that address counts as set. A
 * lookup goes from the file to a default for the key, whose host ends in .invalid; the second test
 * hands such addresses straight to the check.
 */
#include "net/web/serverSettings.h"

#include <gtest/gtest.h>

#include "support/TemporaryFolder.h"

TEST(serverSettings, NoServerIsSetUntilSomebodyWritesTheFile) {
    const TemporaryFolder folder;
    const std::string path = folder.path("server.ini");
    for (const char* key : {"rpc", "mirrors", "tiles", "www", "unknown"})
        EXPECT_FALSE(isServerSet(getServerSetting(path, key))) << key;
    EXPECT_EQ(getServerSetting(path, "rpc"), "https://server.invalid/rpc");

    writeBytes(path, "rpc = https://example.org/rpc\n");
    EXPECT_EQ(getServerSetting(path, "rpc"), "https://example.org/rpc");
    EXPECT_TRUE(isServerSet(getServerSetting(path, "rpc")));
    // The file exists now but lacks this key, so the key falls back on its own.
    EXPECT_EQ(getServerSetting(path, "tiles"), "https://tiles.invalid");
}

TEST(serverSettings, TheHostDecidesWhetherAServerIsSet) {
    // A path ending in .invalid or a user name before the @ must not count as the host, and
    // neither case nor port may hide one that does.
    const struct {
        const char* url;
        bool isSet;
    } cases[] = {
        {"https://example.org", true},
        {"https://example.org/page.invalid", true},
        {"https://www.invalid@example.org/", true},
        {"http://127.0.0.1:8080/rpc", true},
        {"https://server.invalid/rpc", false},
        {"https://SERVER.Invalid:443/rpc", false},
        {"https://user@server.invalid", false},
        {"", false},
        {"https://", false},
        {"/media/packages", false},
    };
    for (const auto& c : cases) EXPECT_EQ(isServerSet(c.url), c.isSet) << c.url;
}
