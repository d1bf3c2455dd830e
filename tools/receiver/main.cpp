// Plays a receiver that is on board of a sample flight, for this machine: receiver [port [seconds flown]]

#include <chrono>
#include <iostream>
#include <thread>

#include "Receiver.h"
#include "foundation/text/strings.h"

int main(int count, char** arguments) {
    const int port = count > 1 ? convertStringTo<int>(arguments[1]) : 4000;
    const int secondsFlown = count > 2 ? convertStringTo<int>(arguments[2]) : 0;
    if (port <= 0 || port > 65535 || count > 3) {
        std::cerr << "Plays a receiver on board of a sample flight: receiver [port [seconds flown]]\n";
        return 1;
    }
    Receiver receiver(port);
    for (int i = 0; i < secondsFlown * Receiver::ticksPerSecond; ++i) receiver.fly();
    using std::chrono::steady_clock;
    for (auto next = steady_clock::now();;
         next += std::chrono::milliseconds(1000 / Receiver::ticksPerSecond)) {
        std::this_thread::sleep_until(next);
        receiver.fly();
        receiver.report();
    }
}
