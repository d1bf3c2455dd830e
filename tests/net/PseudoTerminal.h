#pragma once

#include <fcntl.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <stdlib.h>
#include <termios.h>
#include <unistd.h>

#include <string>
#include <string_view>

/// A device at the other end of a serial line. It is unplugged when the object ends.
class PseudoTerminal {
public:
    PseudoTerminal() {
        EXPECT_TRUE(master_ >= 0 && grantpt(master_) == 0 && unlockpt(master_) == 0);
        path = ptsname(master_);
        close(open(path.c_str(), O_RDWR | O_NOCTTY));  // one that was never open looks like an open one
    }
    PseudoTerminal(const PseudoTerminal&) = delete;
    PseudoTerminal& operator=(const PseudoTerminal&) = delete;
    ~PseudoTerminal() { close(master_); }

    /// What it sends can be read from the line as soon as this returns.
    void send(std::string_view bytes) {
        EXPECT_EQ(write(master_, bytes.data(), bytes.size()), static_cast<ssize_t>(bytes.size()));
    }

    /// What has been sent to it since the last call.
    std::string receive() {
        std::string received;
        char bytes[4096];
        for (ssize_t size; (size = read(master_, bytes, sizeof bytes)) > 0;) received.append(bytes, size);
        return received;
    }

    /// Whether a program has the line open.
    bool isOpen() const {
        pollfd state{master_, 0, 0};
        return poll(&state, 1, 0) >= 0 && !(state.revents & POLLHUP);
    }

    /// How the line is set up.
    termios getSettings() const {
        termios settings = {};
        EXPECT_EQ(tcgetattr(master_, &settings), 0);
        return settings;
    }

    std::string path;  // of the line

private:
    const int master_ = posix_openpt(O_RDWR | O_NOCTTY | O_CLOEXEC | O_NONBLOCK);
};
