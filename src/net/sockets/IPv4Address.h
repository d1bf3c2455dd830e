#pragma once

#include <netinet/in.h>

#include <string>

class IPv4Address {
public:
    /// `dotted` is numeric, such as "192.168.4.1"; names are not looked up.
    IPv4Address(const std::string& dotted, int port);
    explicit IPv4Address(const sockaddr_in& address) : address_(address) {}

    /// False when the text or the port were none.
    bool isValid() const { return address_.sin_family == AF_INET; }
    std::string getAddressAsString() const;
    const sockaddr_in& get() const { return address_; }

private:
    sockaddr_in address_{};
};
