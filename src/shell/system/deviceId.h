#pragma once

#include <string>

/// Tells a computer from all others by its network hardware: 128 hexadecimal digits, always the same ones.
/// Empty when there is none in the folder, which is /sys/class/net.
std::string computeDeviceId(const std::string& networkFolder);
