/*
 * Checks RS232 against a pseudo terminal, whose one end plays the device while the port opens the
 * other by its path. Bytes thus pass through the system's real terminal handling, and the settings
 * can be read back from the device's end. The fixture starts with a closed port, so each test
 * opens the line itself. The last test needs no port and looks for names in a substitute /dev.
 */
#include "net/RS232.h"

#include <gmock/gmock.h>
#include <sys/mount.h>

#include "net/PseudoTerminal.h"
#include "support/ownMounts.h"

namespace {

constexpr int baudRate = 9600;

class SerialPort : public testing::Test {
protected:
    bool openLine(const PseudoTerminal& terminal) { return port.open(baudRate, terminal.path, false, false); }

    std::string receive() {
        std::string received;
        char bytes[100];
        // Ends at 0, when nothing is waiting, as well as at -1 for an error; it relies on recv not
        // blocking.
        for (int size; (size = port.recv(bytes, sizeof bytes)) > 0;) received.append(bytes, size);
        return received;
    }

    bool send(const std::string& bytes) { return port.send(bytes.data(), unsigned(bytes.size())); }

    PseudoTerminal device;
    RS232 port;
    char byte = 0;
};

}  // namespace

TEST_F(SerialPort, ChangesNoByte) {
    std::string allBytes;
    // Includes values that a terminal acts on by default, such as 3, which interrupts, and 13,
    // which becomes 10 on input.
    for (int i = 0; i < 256; ++i) allBytes += static_cast<char>(i);
    ASSERT_TRUE(openLine(device));
    EXPECT_EQ(port.recv(&byte, 1), 0) << "doesn't wait";
    device.send(allBytes);
    EXPECT_EQ(receive(), allBytes);
    EXPECT_EQ(device.receive(), "") << "no echo";
    EXPECT_TRUE(send(allBytes));
    EXPECT_EQ(device.receive(), allBytes);
    EXPECT_TRUE(send(""));
}

TEST_F(SerialPort, HasTheSpeedAndTheFlowControlThatWereAskedFor) {
    // The speed counts only for known rates; 14400 looks plausible but has no termios constant.
    struct {
        int rate;
        bool isKnown;
        speed_t speed;
    } cases[] = {{50, true, B50}, {230400, true, B230400}, {4000000, true, B4000000},
                 {0, false, 0},   {14400, false, 0},       {-9600, false, 0}};
    for (const auto& c : cases) {
        for (const bool flag : {false, true}) {
            ASSERT_EQ(port.open(c.rate, device.path, flag, flag), c.isKnown) << c.rate;
            if (!c.isKnown) continue;
            const termios settings = device.getSettings();
            EXPECT_EQ(cfgetospeed(&settings), c.speed);
            EXPECT_EQ(cfgetispeed(&settings), c.speed);
            EXPECT_EQ((settings.c_cflag & CRTSCTS) != 0, flag);
            // With VMIN at 1 a read waits for a byte, with 0 it may return without one.
            EXPECT_EQ(settings.c_cc[VMIN], flag);
        }
    }
}

TEST_F(SerialPort, HoldsOneLineAtMost) {
    // A closed port gives -1, unlike an open one without data, which gives 0.
    EXPECT_EQ(port.recv(&byte, 1), -1);
    EXPECT_FALSE(send(""));

    PseudoTerminal other;
    ASSERT_TRUE(openLine(device));
    ASSERT_TRUE(openLine(other));
    EXPECT_FALSE(device.isOpen());
    EXPECT_TRUE(other.isOpen());
    // Even a failed attempt to open gives up the line held before.
    EXPECT_FALSE(port.open(baudRate, "/no/such/device", false, false));
    EXPECT_FALSE(other.isOpen());
    EXPECT_EQ(port.recv(&byte, 1), -1);
    EXPECT_FALSE(port.open(baudRate, "/dev/null", false, false)) << "is no line";
}

TEST_F(SerialPort, NeverWaitsForADeviceThatHangs) {
    ASSERT_TRUE(openLine(device));
    // Nobody reads at the other end, so the buffer fills up and send must then fail instead of
    // blocking. The limit of 1000 rounds keeps the loop from running forever.
    const std::string command(1000, '.');
    int taken = 0;
    while (send(command)) ASSERT_LT(++taken, 1000);
    EXPECT_GT(taken, 2);
    // Reading makes room again, and the next command must arrive without remains of the refused
    // one.
    device.receive();
    EXPECT_TRUE(send("go on"));
    EXPECT_EQ(device.receive(), "go on");
}

TEST_F(SerialPort, GetsOverAnUnpluggedDevice) {
    {
        PseudoTerminal unplugged;
        ASSERT_TRUE(openLine(unplugged));
    }
    // Either 0 or -1 will do here; what matters is that the port is closed afterwards.
    EXPECT_LE(port.recv(&byte, 1), 0);
    EXPECT_FALSE(port.isOpen()) << "its name would stay taken";
    EXPECT_FALSE(send("lost"));
    ASSERT_TRUE(openLine(device));
    device.send("back");
    EXPECT_EQ(receive(), "back");
}

TEST(SerialPorts, AreFoundByTheirNames) {
    inOwnMounts([] {
        // The empty file system hides the machine's real ports. Plain files are enough, as the
        // search goes by name, and "tty" alone isn't a sufficient prefix: tty0 and ttyprintk must
        // be left out.
        ASSERT_EQ(mount("none", "/dev", "tmpfs", 0, nullptr), 0);
        for (const char* name : {"ttyS0", "ttySAC1", "ttyUSB12", "ttyACM0", "tty0", "ttyprintk", "rfcomm0"})
            writeBytes(std::string("/dev/") + name, "");
        EXPECT_THAT(findSerialPorts(), testing::UnorderedElementsAre("/dev/ttyS0", "/dev/ttySAC1",
                                                                     "/dev/ttyUSB12", "/dev/ttyACM0"));
        ASSERT_EQ(umount("/dev"), 0);
    });
}
