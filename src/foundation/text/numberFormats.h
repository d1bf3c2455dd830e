#pragma once

#include <string>

/// 0 to 9 get a leading zero.
std::string withTwoDigits(int number);

/// Two decimals and KB, MB or GB, which count in powers of 1000.
std::string getHumanReadableSpace(double bytes);
