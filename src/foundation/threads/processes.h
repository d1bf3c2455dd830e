#pragma once

#include <string>
#include <vector>

/// Starts a program, which is looked for on the PATH, with exactly these arguments: no shell reads them.
/// Doesn't wait for its end. Returns 0 or the system's error number.
int startProgram(const std::string& program, const std::vector<std::string>& arguments);
