#include "net/sockets/udp.h"

#include <gmock/gmock.h>

#include "net/LocalServer.h"

/// Binds the socket to a port that was free for IPv4 and IPv6 alike.
static int bindToFreePort(Socket* socket) {
    for (int port = 20000; port < 30000; ++port)
        if (BindSocket(socket, port) == 0) return port;
    ADD_FAILURE() << "No free port";
    return 0;
}

static std::string receive(Socket* socket, int size = 100) {
    std::string buffer(size, '\0');
    buffer.resize(std::size_t(std::max(0, hlp_recv(socket, buffer.data(), size, true))));
    return buffer;
}

TEST(udp, DatagramsArriveWholeAndTellTheirSender) {
    const struct {
        OwnedSocket receiver, sender;
        const char* host;
    } cases[] = {
        {CreateIpv4UDPSocket(true), CreateIpv4UDPSocket(false), "127.0.0.1"},
        {CreateIpv6UDPSocket(true), CreateIpv6UDPSocket(false), "::1"},
    };
    for (const auto& c : cases) {
        Socket* receiver = c.receiver.get();
        char buffer[10];
        SetUDPSocketTarget(c.sender.get(), c.host, bindToFreePort(receiver));
        EXPECT_LE(hlp_recv(receiver, buffer, sizeof buffer, false), 0);
        EXPECT_EQ(GetLastSender(receiver), "");
        for (const std::string text : {"one", "", "two and more", "three"})
            EXPECT_EQ(hlp_send(c.sender.get(), text.data(), int(text.size())), int(text.size()));
        EXPECT_EQ(receive(receiver), "one");
        EXPECT_EQ(receive(receiver, 3), "two");
        EXPECT_EQ(RecvData(receiver, buffer, sizeof buffer, false), 5);
        EXPECT_LE(RecvData(receiver, buffer, sizeof buffer, false), 0);
        EXPECT_EQ(GetLastSender(receiver), c.host);
    }
}

TEST(udp, AnIPv4AndAnIPv6SensorCanShareAPort) {
    const OwnedSocket four = CreateIpv4UDPSocket(true), six = CreateIpv6UDPSocket(true);
    const int port = bindToFreePort(four.get());
    EXPECT_EQ(BindSocket(six.get(), port + 0x10000), 0);
    EXPECT_EQ(BindSocket(CreateIpv4UDPSocket(true).get(), port), -1);
}

TEST(udp, ReachesEverybodyOnTheLocalNetwork) {
    const OwnedSocket receiver = CreateIpv6UDPSocket(true), sender = CreateIpv6UDPSocket(true);
    SetUDPSocketTarget(sender.get(), "FF02::1", bindToFreePort(receiver.get()));
    ASSERT_EQ(hlp_send(sender.get(), "all", 3), 3) << "needs a network beside loopback";
    EXPECT_EQ(receive(receiver.get()), "all");
}

TEST(udp, SendsNowhereWithoutAGoodTarget) {
    const OwnedSocket socket = CreateIpv4UDPSocket(true);
    EXPECT_EQ(hlp_send(socket.get(), "x", 1), -1);
    for (const auto& [host, port] : {std::pair("", 1991),
                                     {"localhost", 1991},
                                     {"::1", 1991},
                                     {"127.0.0.1.", 1991},
                                     {"127.0.0.1", 70000},
                                     {"127.0.0.1", -1}}) {
        SetUDPSocketTarget(socket.get(), "127.0.0.1", 1991);
        EXPECT_EQ(hlp_send(socket.get(), "x", 1), 1);
        SetUDPSocketTarget(socket.get(), host, port);
        EXPECT_EQ(hlp_send(socket.get(), "x", 1), -1) << host << " " << port;
    }
}

TEST(udp, TakesNull) {
    char buffer[1];
    EXPECT_EQ(BindSocket(nullptr, 1991), -1);
    EXPECT_EQ(hlp_send(nullptr, "x", 1), -1);
    EXPECT_EQ(hlp_recv(nullptr, buffer, 1, true), -1);
    EXPECT_EQ(GetLastSender(nullptr), "");
    SetSocketBuffer(nullptr, 1, 1);
    SetUDPSocketTarget(nullptr, "127.0.0.1", 1);
    AddIpv6MulticastMembership(nullptr, "FF02::2");
    CloseSocket(nullptr);
}
