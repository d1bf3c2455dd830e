#pragma once

#include <string>
#include <vector>

#include "charts/Frequency.h"

/// "113.050"
std::string formatMegahertz(Frequency frequency);

/// "118.300, 121.500"
std::string formatFrequencies(const std::vector<Frequency>& frequencies);
