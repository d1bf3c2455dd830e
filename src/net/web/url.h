#pragma once

#include <string>
#include <string_view>

/// The host of a web address in lower case, read just as the transfers read it. Empty when there is none.
std::string getHost(const std::string& url);

/// Any text as one value of a query.
std::string percentEncode(std::string_view text);
