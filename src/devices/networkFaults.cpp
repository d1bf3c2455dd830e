/*
 * Checks typed ports and addresses and words the complaint, with an example of a proper address
 * for the chosen IP version.
 */
#include "devices/networkFaults.h"

#include "foundation/text/utf8.h"
#include "net/sockets/IPv4Address.h"
#include "net/sockets/udp.h"

std::wstring findPortFault(int port) {
    constexpr int highestPort = 65535;
    // Lets 1 to 65535 pass; 0 and negative numbers get the same sentence as 65536.
    if (port > 0 && port <= highestPort) return {};
    return L"There is no UDP port " + std::to_wstring(port) + L". The highest one is 65535.";
}

std::wstring findAddressFault(const std::string& address, bool ipv6) {
    // The system would take "192.168.1" for 192.168.0.1.
    if (ipv6 ? IsIpv6Address(address) : IPv4Address(address, 0).isValid()) return {};
    return L"\"" + convertUtf8ToWString(address) + L"\" is no " +
           (ipv6 ? L"IPv6 address. One looks like fe80::1:20."
                 : L"IPv4 address. One looks like 192.168.1.20.");
}
