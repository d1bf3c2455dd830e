#include "net/serial.h"

#include <fcntl.h>
#include <poll.h>
#include <termios.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <iterator>
#include <system_error>

namespace {

struct Baud {
    int rate;
    speed_t flag;
};

constexpr Baud bauds[] = {
    {50, B50},           {75, B75},           {110, B110},         {134, B134},         {150, B150},
    {200, B200},         {300, B300},         {600, B600},         {1200, B1200},       {1800, B1800},
    {2400, B2400},       {4800, B4800},       {9600, B9600},       {19200, B19200},     {38400, B38400},
    {57600, B57600},     {115200, B115200},   {230400, B230400},   {460800, B460800},   {500000, B500000},
    {576000, B576000},   {921600, B921600},   {1000000, B1000000}, {1152000, B1152000}, {1500000, B1500000},
    {2000000, B2000000}, {2500000, B2500000}, {3000000, B3000000}, {3500000, B3500000}, {4000000, B4000000}};

bool configure(int handle, speed_t speed, bool hardwareFlowControl, bool minimumReadOne) {
    termios settings;
    if (tcgetattr(handle, &settings) != 0) return false;
    cfsetospeed(&settings, speed);
    cfsetispeed(&settings, speed);
    settings.c_lflag &= ~tcflag_t(ISIG | ICANON | ECHO | ECHOE | ECHOK | ECHONL | IEXTEN);
    settings.c_iflag &= ~tcflag_t(IGNBRK | IGNPAR | ICRNL | IXON | IXOFF);
    settings.c_oflag &= ~tcflag_t(OPOST | ONLCR);
    settings.c_cflag &= ~tcflag_t(PARENB | PARODD | CSTOPB | CRTSCTS);
    settings.c_cflag |= CS8 | CREAD | CLOCAL;
    if (hardwareFlowControl) settings.c_cflag |= CRTSCTS;
    settings.c_cc[VTIME] = 0;
    settings.c_cc[VMIN] = minimumReadOne;

    // The second call would wait for output that a device doesn't take.
    return tcflush(handle, TCIOFLUSH) == 0 && tcsetattr(handle, TCSAFLUSH, &settings) == 0;
}

}  // namespace

std::vector<std::string> findSerialPorts() {
    std::vector<std::string> ports;
    std::error_code error;
    for (std::filesystem::directory_iterator entry("/dev", error), end; !error && entry != end;
         entry.increment(error)) {
        const std::string name = entry->path().filename();
        const auto contains = [&name](const char* part) { return name.find(part) != name.npos; };
        if (contains("ttyACM") || contains("ttyUSB") || contains("ttyS")) ports.push_back("/dev/" + name);
    }
    return ports;
}

std::optional<unsigned> getBaudFlag(int rate) {
    const auto found = std::ranges::find(bauds, rate, &Baud::rate);
    if (found != std::end(bauds)) return found->flag;
    std::perror("No matching baud flag found in getBaudFlag.");
    return {};
}

std::optional<SerialLine> openTerm(const std::string& path, unsigned speed, bool hardwareFlowControl,
                                   bool minimumReadOne) {
    // Otherwise opening would wait for the carrier of a modem.
    const int handle = open(path.c_str(), O_RDWR | O_NOCTTY | O_CLOEXEC | O_NONBLOCK);
    if (handle < 0) {
        std::perror("Opening device");
        return {};
    }
    if (!configure(handle, speed, hardwareFlowControl, minimumReadOne) ||
        (minimumReadOne && fcntl(handle, F_SETFL, O_RDWR) != 0)) {
        std::perror("Configuring serial line");
        close(handle);
        return {};
    }
    return SerialLine{handle, path};
}

void closeTerm(const SerialLine& line) { close(line.handle); }

int recvTermData(const SerialLine& line, char* buffer, unsigned size) {
    const ssize_t received = read(line.handle, buffer, size);
    if (received < 0) {
        std::perror("during read(int, void *, size_t)");
        std::fprintf(stderr, "Occurred on read access to %s\n", line.path.c_str());
    }
    return static_cast<int>(received);
}

bool hasHungUp(const SerialLine& line) {
    pollfd state{line.handle, 0, 0};
    return poll(&state, 1, 0) > 0 && (state.revents & POLLHUP) != 0;
}

unsigned sendWholeTermData(const SerialLine& line, const char* data, unsigned length) {
    unsigned sent = 0;
    while (sent < length) {
        const ssize_t written = write(line.handle, data + sent, length - sent);
        if (written <= 0) {
            std::perror("during write(int, void *, size_t)");
            std::fprintf(stderr, "Occurred on write access to %s with data:\n%.*s\n", line.path.c_str(),
                         static_cast<int>(length - sent), data + sent);
            break;
        }
        sent += static_cast<unsigned>(written);
    }
    return sent;
}
