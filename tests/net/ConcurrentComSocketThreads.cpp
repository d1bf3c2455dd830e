/*
 * Checks how ConcurrentComSocket carries out connection attempts on a link and when it lets data
 * through. A fake link holds each attempt until the test hands out an answer, so the test decides
 * when an attempt ends. Its flag is atomic and notifies waiters, because the link may be opened or
 * closed on another thread than the test's. Each link is declared before its socket and so
 * outlives it.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <semaphore>

#include "net/ConcurrentComSocket.h"
#include "net/bluetooth/RFCommSocket.h"

namespace {

/// Each attempt to connect takes until the test answers it.
struct SlowLink : IComSocket {
    bool connectSocket(const std::string& to) override {
        // Uses up one answer per attempt; without one the attempt blocks for good.
        answer.acquire();
        isOpen = to == "right";
        isOpen.notify_all();
        return isOpen;
    }
    int send(const char*, int length) override { return length; }
    // Claims a full buffer without writing to it, so a result of 0 can only come from the wrapper.
    int recv(char*, int size) override { return size; }
    int getAvailableBytes() override { return 7; }
    void closeSocket() override {
        isOpen = false;
        isOpen.notify_all();
    }

    std::counting_semaphore<> answer{0};
    std::atomic<bool> isOpen = false;
};

}  // namespace

TEST(ConcurrentComSocket, CarriesDataOnlyAfterItsUserHasHeardOfTheConnection) {
    SlowLink link;
    ConcurrentComSocket socket(&link);
    char buffer[4]{};
    EXPECT_EQ(socket.tryConnectSocket("right"), ConcurrentComSocket::Connecting);
    EXPECT_EQ(socket.tryConnectSocket("ignored"), ConcurrentComSocket::Connecting);

    link.answer.release();
    while (socket.getCurrentState() == ConcurrentComSocket::Connecting) std::this_thread::yield();
    // The link is open by now, yet no data flows until tryConnectSocket has reported
    // JustConnected.
    EXPECT_EQ(socket.recv(buffer, 4), 0);
    EXPECT_EQ(socket.tryConnectSocket("right"), ConcurrentComSocket::JustConnected);
    EXPECT_EQ(socket.recv(buffer, 4), 4);
    EXPECT_EQ(socket.send(buffer, 3), 3);
    EXPECT_EQ(socket.getAvailableBytes(), 7);

    socket.closeSocket();
    // Returns as soon as the flag is false, at once if the link is closed already.
    link.isOpen.wait(true);
    EXPECT_EQ(socket.getCurrentState(), ConcurrentComSocket::InUse);
}

TEST(ConcurrentComSocket, WaitsForAnAttemptAndClosesTheLinkAtItsEnd) {
    SlowLink link;
    // Both answers are given in advance, one for each blocking call below.
    link.answer.release(2);
    {
        ConcurrentComSocket socket(&link);
        EXPECT_FALSE(socket.connectSocket("wrong"));
        EXPECT_EQ(socket.getCurrentState(), ConcurrentComSocket::Idle);
        EXPECT_TRUE(socket.connectSocket("right"));
        EXPECT_EQ(socket.getCurrentState(), ConcurrentComSocket::JustConnected);
    }
    EXPECT_FALSE(link.isOpen);
}

TEST(ConcurrentComSocket, NeverConnectsOverBluetooth) {
    RFCommSocket link;
    ConcurrentComSocket socket(&link);
    EXPECT_FALSE(socket.connectSocket("00:11:22:33:44:55"));
    EXPECT_EQ(socket.tryConnectSocket("00:11:22:33:44:55"), ConcurrentComSocket::Connecting);
}
