#include "net/sockets/IPv4Address.h"

#include <arpa/inet.h>

IPv4Address::IPv4Address(const std::string& dotted, int port) {
    if (port < 0 || port > 0xFFFF || inet_pton(AF_INET, dotted.c_str(), &address_.sin_addr) != 1) return;
    address_.sin_family = AF_INET;
    address_.sin_port = htons(static_cast<in_port_t>(port));
}

std::string IPv4Address::getAddressAsString() const {
    char text[INET_ADDRSTRLEN];
    return inet_ntop(AF_INET, &address_.sin_addr, text, sizeof text) ? text : "";
}
