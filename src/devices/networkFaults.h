#pragma once

#include <string>

// What is wrong with what a user has typed into a form, in a sentence for him. Empty when it can be used.

std::wstring findPortFault(int port);
std::wstring findAddressFault(const std::string& address, bool ipv6);
