/*
 * Runs a SimpleTCPClient, which connects and reconnects in the background, against a listener in
 * the test's own process. A test typically calls start, accepts the connection as the server
 * would, and then watches what arrives there and how often the callback was told of a connect or
 * disconnect. As the callbacks come at their own time, the tests wait for the counters with
 * waitUntil and judge delays with a stop watch.
 */
#include "net/sockets/SimpleTCPClient.h"

#include <poll.h>

#include <atomic>
#include <cstdio>

#include "net/LocalServer.h"
#include "net/sockets/ISimpleTCPCallback.h"
#include "support/TemporaryFolder.h"

struct Callback : ISimpleTCPCallback {
    void OnConnect() override {
        ++connects;
        if (!greeting.empty()) client->send(greeting, true, 1);
    }
    void OnDisconnect() override { ++disconnects; }

    // Atomic because the tests read the counters while the client may be changing them.
    std::atomic<int> connects = 0, disconnects = 0;
    std::string greeting;  // sent at once
    SimpleTCPClient* client = nullptr;
};

class SimpleTCPClientThreads : public testing::Test {
protected:
    SimpleTCPClientThreads() { EXPECT_TRUE(listener.bind(0, false) && listener.listen(0)); }

    void start(double silenceTimeoutSecs = 0, double reconnectDelaySecs = 0.01) {
        client = std::make_unique<SimpleTCPClient>();
        callback.client = client.get();
        // The callback gets its client and is registered before tryConnect, as OnConnect may come
        // at once and uses the pointer.
        client->addCallback(&callback);
        client->tryConnect("127.0.0.1", getPort(listener), 1, reconnectDelaySecs, silenceTimeoutSecs);
    }
    std::unique_ptr<IPv4TCPSocket> accept() { return listener.accept(10000, nullptr); }

    /// The next bytes that reach the server; waits for as many as expected.
    static std::string read(IPv4TCPSocket& socket, std::size_t count) {
        std::string bytes(count, '\0');
        std::size_t size = 0;
        while (size < count) {
            const int received = socket.recv(bytes.data() + size, unsigned(count - size), true);
            // A closed or failed connection ends the loop, and the caller gets the shorter text.
            if (received <= 0) break;
            size += std::size_t(received);
        }
        bytes.resize(size);
        return bytes;
    }

    IPv4TCPSocket listener;
    Callback callback;
    // Declared after the callback, so it is destroyed first and can't call one that is gone.
    std::unique_ptr<SimpleTCPClient> client;
};

TEST_F(SimpleTCPClientThreads, ConnectsAgainAfterTheServerHasClosed) {
    callback.greeting = "hello";
    start();
    const StopWatch watch;
    for (int i = 1; i <= 3; ++i) {
        auto server = accept();
        ASSERT_TRUE(server);
        EXPECT_EQ(read(*server, 5), "hello") << "Sent inside the callback";
        EXPECT_TRUE(client->isConnected());
        EXPECT_EQ(callback.connects, i);
        server.reset();
        EXPECT_TRUE(waitUntil([&] { return callback.disconnects == i; }));
    }
    // Three rounds that each waited out the 1 s given to send would take 3 s.
    EXPECT_LT(watch.getSecs(), 2.5) << "A callback doesn't wait for its own message.";
}

TEST_F(SimpleTCPClientThreads, ConnectsAgainAfterSilence) {
    start(0.2);
    const StopWatch watch;
    const auto silent = accept(), next = accept();
    EXPECT_TRUE(silent && next);
    EXPECT_GT(watch.getSecs(), 0.15);
    EXPECT_TRUE(waitUntil([&] { return callback.disconnects >= 1; }));
    // poll reports POLLERR unasked. A reset raises it, while an orderly close would just make the
    // socket readable.
    pollfd end{silent->getHandle(), POLLIN, 0};
    ASSERT_EQ(poll(&end, 1, 10000), 1);
    EXPECT_TRUE(end.revents & POLLERR) << "it was broken off, with all that hadn't arrived";
}

TEST_F(SimpleTCPClientThreads, StaysWhileTheServerTalks) {
    start(1);
    const auto server = accept();
    ASSERT_TRUE(server);
    std::string received;
    for (const StopWatch watch; watch.getSecs() < 1.5;) {
        server->send("x", 1);
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        received += client->recv();
    }
    EXPECT_GT(received.size(), 10u);
    EXPECT_EQ(callback.disconnects, 0);
}

TEST_F(SimpleTCPClientThreads, ALateCallbackHearsOfTheConnection) {
    SimpleTCPClient late;
    late.tryConnect("127.0.0.1", getPort(listener), 1, 1, 0);
    const auto server = accept();
    EXPECT_TRUE(waitUntil([&] { return late.isConnected(); }));
    late.addCallback(&callback);
    EXPECT_TRUE(waitUntil([&] { return callback.connects == 1; }));
}

TEST_F(SimpleTCPClientThreads, OnlyForcedMessagesWaitForAConnection) {
    client = std::make_unique<SimpleTCPClient>();
    EXPECT_FALSE(client->send("lost", false, 0));
    EXPECT_TRUE(client->send("kept", true, 0));
    const StopWatch watch;
    // Waits the full 0.2 s in vain, but still returns true, since the message stays queued for the
    // next connection.
    EXPECT_TRUE(client->send("too", true, 0.2));
    EXPECT_GT(watch.getSecs(), 0.19);

    client->tryConnect("127.0.0.1", getPort(listener), 1, 1, 0);
    const auto server = accept();
    ASSERT_TRUE(server);
    EXPECT_EQ(read(*server, 7), "kepttoo");
    EXPECT_TRUE(client->send("now", false, 10));
    EXPECT_LT(watch.getSecs(), 5);
    EXPECT_EQ(read(*server, 3), "now");
}

TEST_F(SimpleTCPClientThreads, SendsTheKeepAliveEachPeriod) {
    start();
    const auto server = accept();
    ASSERT_TRUE(server);
    client->setKeepAlive("PING", 0.1);
    const StopWatch watch;
    EXPECT_EQ(read(*server, 12), "PINGPINGPING");
    // Three messages have two pauses of 0.1 s between them, even if the first goes out at once.
    EXPECT_GT(watch.getSecs(), 0.19);
    EXPECT_LT(watch.getSecs(), 2);
}

TEST_F(SimpleTCPClientThreads, KeepsTheLastMegabyteThatNobodyReads) {
    start();
    auto server = accept();
    ASSERT_TRUE(server);
    std::string much(5 << 20, '.');
    // Marks the end, to show that the oldest bytes were dropped and not the newest.
    much.back() = '!';
    ASSERT_TRUE(server->send(much.data(), unsigned(much.size())));
    server.reset();
    EXPECT_TRUE(waitUntil([&] { return callback.disconnects == 1; }));
    const std::string received = client->recv();
    EXPECT_LE(received.size(), std::size_t{1} << 20);
    EXPECT_GT(received.size(), std::size_t{1} << 19);
    EXPECT_EQ(received.back(), '!');
    EXPECT_EQ(client->recv(), "");
}

TEST_F(SimpleTCPClientThreads, TakesANewTargetAtOnce) {
    // With 1000 s between attempts, a further connection within this test has to come from a new
    // tryConnect.
    start(0, 1000);
    EXPECT_TRUE(accept());
    EXPECT_TRUE(waitUntil([&] { return callback.disconnects == 1; }));  // waits for a long time now
    // A target that can't be reached must not hold up the one that follows.
    client->tryConnect("no address", 1, 1, 1000, 0);
    client->tryConnect("127.0.0.1", getPort(listener), 1, 1000, 0);
    const auto first = accept();
    ASSERT_TRUE(first);
    client->tryConnect("127.0.0.1", getPort(listener), 1, 1000, 0);
    EXPECT_TRUE(accept());
    EXPECT_EQ(read(*first, 1), "") << "The old connection is closed.";
}

TEST_F(SimpleTCPClientThreads, EndsWithinASecondWhateverItDoes) {
    // Fills the listener, so that the client's connection gets no answer.
    std::vector<std::unique_ptr<IPv4TCPSocket>> others;
    do others.push_back(connectSocketForAddressList({IPv4Address("127.0.0.1", getPort(listener))}, 100));
    while (others.back() && others.size() < 10);

    SimpleTCPClient idle;
    start();
    client->tryConnect("127.0.0.1", getPort(listener), 1000, 1000, 0);
    char connecting[32];
    std::snprintf(connecting, sizeof connecting, " 0100007F:%04X 02 ", getPort(listener));
    EXPECT_TRUE(waitUntil([&] { return readBytes("/proc/net/tcp").find(connecting) != std::string::npos; }));
    const StopWatch watch;
    client.reset();
    EXPECT_LT(watch.getSecs(), 1.5);
    EXPECT_EQ(callback.connects, 0);
}
