/*
 * Exercises TCP over loopback in one thread: connecting, timed accepting, partial reads, the end
 * of a connection and giving up on a peer that doesn't react. Each test connects to the fixture's
 * listener. That works before accept is called, because the kernel finishes the handshake for a
 * listening socket by itself.
 */
#include "net/sockets/IPv4TCPSocket.h"

#include <algorithm>

#include "net/LocalServer.h"

class TCPSocket : public testing::Test {
protected:
    TCPSocket() {
        EXPECT_TRUE(listener.bind(0, false) && listener.listen(0));
        server = IPv4Address("127.0.0.1", getPort(listener));
    }

    IPv4TCPSocket listener;
    IPv4Address server{"", 0};
    char buffer[8];
};

TEST_F(TCPSocket, CarriesBytesBothWaysUntilOneSideCloses) {
    EXPECT_FALSE(listener.accept(0, nullptr));
    IPv4TCPSocket client;
    ASSERT_TRUE(client.connect(server, 1000));
    IPv4Address from("0.0.0.0", 0);
    auto accepted = listener.accept(1000, &from);
    ASSERT_TRUE(accepted);
    EXPECT_EQ(from.getAddressAsString(), "127.0.0.1");

    ICommunicationEndpoint& endpoint = *accepted;
    EXPECT_EQ(endpoint.recv(buffer, sizeof buffer), 0);
    EXPECT_TRUE(client.send("12345678910", 11));
    // The 11 bytes don't fit into the buffer of 8, so the rest stays in the stream for the next
    // call.
    EXPECT_EQ(accepted->recv(buffer, sizeof buffer, true), 8);
    EXPECT_EQ(accepted->recv(buffer, sizeof buffer, true), 3);
    EXPECT_TRUE(endpoint.send("ok", 2));
    EXPECT_EQ(client.recv(buffer, sizeof buffer, true), 2);

    accepted.reset();
    // Here 0 means closed, as recv was told to wait; above, without waiting, it meant that nothing
    // had come yet.
    EXPECT_EQ(client.recv(buffer, sizeof buffer, true), 0);
    client.send("x", 1);  // is answered with a reset
    EXPECT_TRUE(waitUntil([&] { return !client.send("x", 1); }));
    EXPECT_EQ(client.recv(buffer, sizeof buffer), 0);
}

TEST_F(TCPSocket, GivesUpSendingAfterASecond) {
    IPv4TCPSocket client;
    ASSERT_TRUE(client.connect(server, 1000));
    // 100 << 20 is 104857600 bytes, far more than the socket buffers hold while nobody reads.
    const std::string much(100 << 20, 'x');
    const StopWatch watch;
    EXPECT_FALSE(client.send(much.data(), unsigned(much.size())));
    EXPECT_GT(watch.getSecs(), 0.9);
    EXPECT_LT(watch.getSecs(), 3);
}

TEST_F(TCPSocket, TriesAddressesInTheirOrder) {
    IPv4TCPSocket closed;
    ASSERT_TRUE(closed.bind(0, false));
    // One is bound but doesn't listen, the other can't be parsed; both must be passed over for the
    // server behind them.
    const IPv4Address refuses("127.0.0.1", getPort(closed)), none("no address", 1);
    EXPECT_FALSE(connectSocketForAddressList({}, 100));
    EXPECT_FALSE(connectSocketForAddressList({none, refuses}, 100));
    EXPECT_TRUE(connectSocketForAddressList({none, refuses, server}, 1000));
}

TEST_F(TCPSocket, GivesUpConnectingInTime) {
    // A listener that accepts nobody leaves all but the first clients unanswered.
    std::vector<std::unique_ptr<IPv4TCPSocket>> clients;
    const StopWatch watch;
    do clients.push_back(connectSocketForAddressList({server}, 100));
    while (clients.back() && clients.size() < 10);
    EXPECT_FALSE(clients.back());
    EXPECT_GT(clients.size(), 1u);
    EXPECT_GT(watch.getSecs(), 0.05);
    EXPECT_LT(watch.getSecs(), 3);
}
