#pragma once

#include <string>

/// The program's folder, with '/' at its end, from the way it was called. Null gives the working directory.
std::string getAppHomePathFromArgV0(const char* argv0);
