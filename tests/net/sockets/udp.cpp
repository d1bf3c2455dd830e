/*
 * Checks the plain UDP functions, first over loopback and then in networks made for the test. A
 * sender needs SetUDPSocketTarget before hlp_send, and the receiver is bound first because its
 * port is part of that target. PluggedNetwork acts as a network adapter whose outgoing frames can
 * be read back, which shows where a broadcast went.
 */
#include "net/sockets/udp.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <linux/if_tun.h>
#include <net/if.h>
#include <sys/ioctl.h>

#include "net/LocalServer.h"
#include "net/sockets/IPv4Address.h"
#include "support/ownMounts.h"

/// Binds the socket to a port that was free for IPv4 and IPv6 alike.
static int bindToFreePort(Socket* socket) {
    for (int port = 20000; port < 30000; ++port)
        if (BindSocket(socket, port) == 0) return port;
    ADD_FAILURE() << "No free port";
    return 0;
}

static std::string receive(Socket* socket, int size = 100) {
    std::string buffer(size, '\0');
    // hlp_recv returns a negative number on failure, which becomes an empty text here.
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
        // The empty datagram was skipped, and the long one is cut to 3 bytes; its rest is gone, as
        // the next call gets the 5 bytes of "three".
        EXPECT_EQ(receive(receiver, 3), "two");
        EXPECT_EQ(RecvData(receiver, buffer, sizeof buffer, false), 5);
        EXPECT_LE(RecvData(receiver, buffer, sizeof buffer, false), 0);
        EXPECT_EQ(GetLastSender(receiver), c.host);
    }
}

TEST(udp, AnIPv4AndAnIPv6SensorCanShareAPort) {
    const OwnedSocket four = CreateIpv4UDPSocket(true), six = CreateIpv6UDPSocket(true);
    const int port = bindToFreePort(four.get());
    // In 16 bits this is the same port: 85536, for instance, is 20000 + 65536.
    EXPECT_EQ(BindSocket(six.get(), port + 0x10000), 0);
    EXPECT_EQ(BindSocket(CreateIpv4UDPSocket(true).get(), port), -1);
}

TEST(udp, ReachesEverybodyOnTheLocalNetwork) {
    const OwnedSocket receiver = CreateIpv6UDPSocket(true), sender = CreateIpv6UDPSocket(true);
    SetUDPSocketTarget(sender.get(), "FF02::1", bindToFreePort(receiver.get()));
    ASSERT_EQ(hlp_send(sender.get(), "all", 3), 3) << "needs a network beside loopback";
    EXPECT_EQ(receive(receiver.get()), "all");
}

/// A network of this computer that leads nowhere else, until the adapter is unplugged.
class PluggedNetwork {
public:
    explicit PluggedNetwork(const char* ownAddress) {
        const IPv4UDPSocket system;
        // A zeroed name makes the kernel choose one and write it back, so the later calls mean the
        // same adapter. Flags and address share a union, hence each is set right before its call.
        ifreq adapter{};
        adapter.ifr_flags = IFF_TAP | IFF_NO_PI;
        EXPECT_EQ(ioctl(handle_, TUNSETIFF, &adapter), 0);
        reinterpret_cast<sockaddr_in&>(adapter.ifr_addr) = IPv4Address(ownAddress, 0).get();
        EXPECT_EQ(ioctl(system.getHandle(), SIOCSIFADDR, &adapter), 0);
        adapter.ifr_flags = IFF_UP;
        EXPECT_EQ(ioctl(system.getHandle(), SIOCSIFFLAGS, &adapter), 0);
    }
    ~PluggedNetwork() { unplug(); }
    // Closing the handle removes the adapter. The -1 left behind keeps the destructor from closing
    // a number that may be in use elsewhere by then.
    void unplug() { close(std::exchange(handle_, -1)); }

    /// How many frames with this text have been sent there since the last call.
    int count(std::string_view text) {
        int frames = 0;
        char frame[2000];
        // The device doesn't block, so read fails once it is empty and ends the loop. What was
        // read is used up and isn't counted again.
        for (ssize_t size; (size = read(handle_, frame, sizeof frame)) > 0;)
            frames += std::string_view(frame, std::size_t(size)).ends_with(text);
        return frames;
    }

    static int openDevice() { return open("/dev/net/tun", O_RDWR | O_NONBLOCK | O_CLOEXEC); }

private:
    int handle_ = openDevice();
};

TEST(udp, ReachesEverybodyInNetworksThatLeadNowhereElse) {
    const int device = PluggedNetwork::openDevice();
    if (device < 0) GTEST_SKIP() << "This machine lets no user make a network";
    close(device);
    inOwnMounts([] {
        // A new network namespace starts with a loopback that is down, so the first broadcast has
        // nowhere to go.
        ASSERT_EQ(unshare(CLONE_NEWNET), 0);
        const OwnedSocket sender = CreateIpv4UDPSocket(true);
        SetUDPSocketTarget(sender.get(), "255.255.255.255", 1991);
        const auto send = [&](std::string_view text) {
            return hlp_send(sender.get(), text.data(), int(text.size()));
        };
        EXPECT_EQ(send("alone"), -1);

        PluggedNetwork receiver("192.168.4.1"), phone("192.168.42.1");
        const auto hasReachedBoth = [&] {
            // Sends again on each try, since the sender may not know the new adapters at once.
            send("all");
            return receiver.count("all") > 0 && phone.count("all") > 0;
        };
        ASSERT_TRUE(waitUntil(hasReachedBoth)) << "they have come later";
        // The result is the text's length, 4, and not 8 for the two copies.
        EXPECT_EQ(send("once"), 4);
        EXPECT_EQ(receiver.count("once"), 1);
        EXPECT_EQ(phone.count("once"), 1);

        receiver.unplug();
        // One network left is enough for success.
        EXPECT_EQ(send("rest"), 4);
        EXPECT_EQ(phone.count("rest"), 1);

        SetUDPSocketTarget(sender.get(), "192.168.42.255", 1991);
        EXPECT_EQ(send("one"), 3);
        EXPECT_EQ(phone.count("one"), 1);
    });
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
        // A good target is set and proved first, so the -1 below shows that a bad one replaces it
        // instead of leaving it in use.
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
    // These return nothing; it is enough that they come back.
    SetSocketBuffer(nullptr, 1, 1);
    SetUDPSocketTarget(nullptr, "127.0.0.1", 1);
    AddIpv6MulticastMembership(nullptr, "FF02::2");
    CloseSocket(nullptr);
}
