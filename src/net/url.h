#pragma once

#include <string>

/// The host of a web address in lower case, read just as the transfers read it. Empty when there is none.
std::string getHost(const std::string& url);
