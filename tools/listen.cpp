// Prints what a receiver sends to this machine: listen [port]

#include <array>
#include <iostream>

#include "devices/gdl90/GDL90Parser.h"
#include "foundation/text/strings.h"
#include "net/sockets/udp.h"

int main(int count, char** arguments) {
    const int port = count > 1 ? convertStringTo<int>(arguments[1]) : 4000;
    const OwnedSocket socket = CreateIpv4UDPSocket(false);
    // Port 0 would let the system pick one that no sender knows, and a UDP port has 16 bits, which
    // end at 65535.
    if (port <= 0 || port > 65535 || BindSocket(socket.get(), port) != 0) {
        std::cerr << "Prints what a receiver sends to a port that nobody else uses: listen [port]\n";
        return 1;
    }
    GDL90Parser parser;
    // Larger than the largest UDP payload, so no datagram is cut short.
    std::array<char, 65536> datagram;
    for (;;) {
        const int size = hlp_recv(socket.get(), datagram.data(), static_cast<int>(datagram.size()), true);
        for (int i = 0; i < size; ++i) {
            // Each byte may complete a message, so one datagram can print several.
            if (parser.parse(static_cast<unsigned char>(datagram[i])))
                std::visit([](const auto& message) { message.print(); }, parser.createParsedMessage());
        }
        // Shows the output at once, even through a pipe.
        std::cout.flush();
    }
}
