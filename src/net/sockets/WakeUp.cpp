#include "net/sockets/WakeUp.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>

WakeUp::WakeUp() : handle_(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {}

WakeUp::~WakeUp() {
    if (handle_ >= 0) close(handle_);
}

void WakeUp::call() { eventfd_write(handle_, 1); }

bool WakeUp::waitFor(int handle, short events, std::chrono::duration<double> timeout) {
    // The limit still ends each wait when the system had no handle left for calls.
    const double milliseconds = std::ceil(std::clamp(timeout.count(), 0.0, 1.0) * 1000);
    pollfd states[] = {{handle, events, 0}, {handle_, POLLIN, 0}};
    if (poll(states, std::size(states), int(milliseconds)) <= 0) return false;
    eventfd_t calls;
    if (states[1].revents) eventfd_read(handle_, &calls);
    return states[0].revents != 0;
}
