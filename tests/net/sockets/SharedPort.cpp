/*
 * Checks that SharedPort objects with one name share a single opened source, yet each reads the
 * stream at its own pace. The fake source numbers its datagrams, so the text that is read shows at
 * once whether something was lost, repeated or received twice.
 */
#include "net/sockets/SharedPort.h"

#include <gtest/gtest.h>

#include <optional>

static std::string read(SharedPort& port, unsigned size = 10) {
    std::string text(size, '\0');
    text.resize(static_cast<std::size_t>(std::max(0, port.recv(text.data(), size))));
    return text;
}

TEST(SharedPort, GivesEachOfItsSourcesEverythingInOrder) {
    int sent = 0, opened = 0;
    bool isThere = true;
    const auto open = [&]() -> SharedPort::Receive {
        ++opened;
        return [&](char* buffer, int, UDPOrigin& origin) {
            if (!isThere) return 0;
            origin.port = ++sent;
            return static_cast<int>(std::to_string(sent).copy(buffer, 10));
        };
    };
    std::optional<SharedPort> first(std::in_place, "a", open);
    SharedPort second("a", open);
    EXPECT_EQ(opened, 1);
    for (const char* text : {"1", "2"}) EXPECT_EQ(read(*first), text);
    for (const char* text : {"1", "2", "3"}) EXPECT_EQ(read(second), text);
    EXPECT_EQ(second.getLastOrigin().port, 3);
    EXPECT_EQ(read(*first), "3");
    EXPECT_EQ(first->getLastOrigin().port, 3);

    first.reset();
    EXPECT_EQ(read(second), "4");
    SharedPort late("a", open), other("b", open);
    EXPECT_EQ(opened, 2);
    // late reads 5 to 5004 while second reads nothing. Since second then goes on at 4005, the last
    // 1000 datagrams are kept for it.
    for (int i = 0; i < 5000; ++i) read(late);
    isThere = false;
    EXPECT_EQ(read(second), "4005") << "what has waited for long is gone";
    EXPECT_EQ(read(other), "");
}

TEST(SharedPort, IsTriedAgainByTheNextSourceWhenItFails) {
    // Stays alive during the next check, so its failure must not be shared under the name.
    const SharedPort failed("a", [] { return nullptr; });
    EXPECT_FALSE(failed.isOpen());
    EXPECT_TRUE(SharedPort("a", [] { return [](char*, int, UDPOrigin&) { return 0; }; }).isOpen());
}
