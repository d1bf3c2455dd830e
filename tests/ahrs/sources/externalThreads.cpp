/*
 * Drives an external source over a fake socket and checks when it counts as connected. The tests
 * move the source's clock in leaps through isConnectedAfter, and put received bytes into waiting.
 */
#include <gtest/gtest.h>

#include "ahrs/sources/ExternalRawDataSource.h"
#include "foundation/clock.h"

namespace {

class ExternalSource : public testing::Test {
protected:
    struct Link : IComSocket {
        explicit Link(std::string& waiting) : waiting(waiting) {}
        bool connectSocket(const std::string& address) override { return address == "00:11"; }
        int send(const char*, int) override { return 0; }
        int getAvailableBytes() override { return static_cast<int>(waiting.size()); }
        void closeSocket() override {}
        int recv(char* buffer, int size) override {
            const std::size_t count = waiting.copy(buffer, size);
            waiting.erase(0, count);
            return static_cast<int>(count);
        }
        std::string& waiting;
    };

    bool isConnectedAfter(std::uint32_t ms) {
        const RawSourceLock lock(source, now += ms);
        return source.getConnectivity();
    }
    // The clock given to the source leaps, but connecting may take real time, hence the delay
    // between attempts.
    void connect() {
        while (!isConnectedAfter(1001)) delay(1);
    }

    // Declared before source, whose Link refers to it.
    std::string waiting;
    ExternalRawDataSource source{{"GPS-1", "00:11"}, std::make_unique<Link>(waiting), 40, 2000, 4000};
    std::uint32_t now = 0xFFFFF000;  // about to wrap
    GPS_Data fix;
};

TEST_F(ExternalSource, GivesUpOnADeviceThatSaysNothing) {
    EXPECT_EQ(source.getName(), "Bluetooth device: GPS-1 | 00:11");
    connect();
    // A device that has sent nothing may stay silent for 12000 ms; one more ends the connection
    // and its compatibility.
    EXPECT_TRUE(isConnectedAfter(12000));
    EXPECT_TRUE(source.getCompatibility());
    EXPECT_FALSE(isConnectedAfter(1));
    EXPECT_FALSE(source.getCompatibility());
    EXPECT_FALSE(source.getGPS(fix));
}

TEST_F(ExternalSource, KeepsItsLastFixAndComesBack) {
    connect();
    const std::string sentence = "$GPRMC,123519,A,4807.038,N,01131.000,E,022.4,084.4,230394,003.1,W*6A\r\n";
    waiting = sentence;
    EXPECT_TRUE(isConnectedAfter(20000));
    // The sentence has 70 bytes: 40 come with this update and 30 with the next. From then on 2000
    // ms of silence are allowed, and 2001 are too many.
    EXPECT_EQ(source.getRawNMEA(), sentence.substr(0, 40));
    EXPECT_TRUE(isConnectedAfter(1));
    EXPECT_TRUE(isConnectedAfter(2000));
    EXPECT_FALSE(isConnectedAfter(1));

    EXPECT_TRUE(source.getCompatibility());
    ASSERT_TRUE(source.getGPS(fix));
    EXPECT_NEAR(fix.latitude, 48.1173, 1e-4);
    connect();
}

}  // namespace
