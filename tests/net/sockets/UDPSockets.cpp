/*
 * Checks the UDP socket classes over loopback: order, cut and empty datagrams, the remembered
 * sender, and sharing of ports. createSender makes a plain sending socket aimed at the receiver's
 * port, so the receiver must be bound first. The socket function defined here also serves the
 * classes under test, which lets one test switch IPv6 off.
 */
#include <sys/syscall.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "net/LocalServer.h"
#include "net/sockets/IPv4UDPSocket.h"
#include "net/sockets/IPv6UDPSocket.h"
#include "net/sockets/udp.h"

static bool hasIPv6 = true;

/// Takes the place of the system's function, to look like a machine without IPv6.
extern "C" int socket(int domain, int type, int protocol) noexcept {
    // Goes to the kernel directly, because calling socket here would call this function again.
    if (domain != AF_INET6 || hasIPv6) return int(syscall(SYS_socket, domain, type, protocol));
    errno = EAFNOSUPPORT;
    return -1;
}

static OwnedSocket createSender(const ASocket& receiver, const char* host = "127.0.0.1") {
    OwnedSocket sender = CreateIpv4UDPSocket(true);
    SetUDPSocketTarget(sender.get(), host, getPort(receiver));
    return sender;
}

TEST(UDPSockets, ReceiveTwentyThousandDatagramsInOrder) {
    IPv4UDPSocket receiver;
    ASSERT_TRUE(receiver.bind(0, false));
    EXPECT_TRUE(receiver.setReceiveBufferSize(1 << 20));
    const OwnedSocket sender = createSender(receiver);
    int sent = 0, received = 0;
    while (sent < 20000) {
        // Bursts of 100 are drained before the next, so the receive buffer needn't hold all 20000.
        for (int i = 0; i < 100; ++i, ++sent)
            hlp_send(sender.get(), reinterpret_cast<const char*>(&sent), sizeof sent);
        int number = -1;
        while (receiver.recv(reinterpret_cast<char*>(&number), sizeof number, false) == sizeof number)
            ASSERT_EQ(number, received++);
    }
    EXPECT_EQ(received, 20000);
}

TEST(UDPSockets, RememberWhoSentTheLastDatagram) {
    IPv4UDPSocket receiver;
    ASSERT_TRUE(receiver.bind(0, false));
    EXPECT_FALSE(receiver.getLastDatagramAddress());
    const OwnedSocket sender = createSender(receiver, "127.0.0.5");
    char buffer[3];
    ASSERT_EQ(hlp_send(sender.get(), "hello", 5), 5);
    EXPECT_EQ(receiver.recv(buffer, sizeof buffer, true), 3);
    // The datagram's last two bytes were dropped with the first call, so nothing is left.
    EXPECT_EQ(receiver.recv(buffer, sizeof buffer), 0);
    EXPECT_EQ(receiver.getLastDatagramAddress()->getAddressAsString(), "127.0.0.1");
    EXPECT_FALSE(receiver.send("x", 1)) << "It has no target.";
}

TEST(UDPSockets, SkipEmptyDatagramsButNotWithoutEnd) {
    IPv4UDPSocket receiver;
    ASSERT_TRUE(receiver.bind(0, false));
    const OwnedSocket sender = createSender(receiver);
    char buffer[5];
    // Two empty datagrams are skipped within one call. After 50 it gives up with 0, and the hello
    // behind them is fetched below.
    for (const auto& [empties, received] : {std::pair(2, 5), {50, 0}}) {
        for (int i = 0; i < empties; ++i) hlp_send(sender.get(), "", 0);
        hlp_send(sender.get(), "hello", 5);
        EXPECT_EQ(receiver.recv(buffer, sizeof buffer, false), received) << empties;
    }
    EXPECT_EQ(receiver.recv(buffer, sizeof buffer, true), 5);
}

TEST(UDPSockets, IPv6HearsIPv4Senders) {
    for (const bool machineHasIPv6 : {true, false}) {
        hasIPv6 = machineHasIPv6;
        IPv6UDPSocket receiver;
        // Just the constructor sees a machine without IPv6; the socket it makes must still hear
        // IPv4.
        hasIPv6 = true;
        ASSERT_TRUE(receiver.bind(0, true));
        const OwnedSocket sender = createSender(receiver);
        char buffer[5];
        ASSERT_EQ(hlp_send(sender.get(), "hello", 5), 5);
        EXPECT_EQ(receiver.recv(buffer, sizeof buffer, true), 5) << machineHasIPv6;
    }
}

TEST(UDPSockets, ShareAPortOnlyWhenAskedTo) {
    IPv4UDPSocket first, second, third;
    ASSERT_TRUE(first.bind(0, true));
    EXPECT_TRUE(second.bind(getPort(first), true));
    // 65536 cut to 16 bits would be 0, which asks for a free port, so the range must be checked
    // first.
    for (const int port : {-1, 65536}) EXPECT_FALSE(third.bind(port, false)) << port;
}
