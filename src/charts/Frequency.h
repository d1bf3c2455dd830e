#pragma once

#include <map>
#include <string>
#include <vector>

/// 114.850 MHz is 114 and 850.
struct Frequency {
    int megahertz = 0;
    int thousandths = 0;

    friend bool operator==(const Frequency&, const Frequency&) = default;
};

/// By label. A list of just one frequency of 0.000 stands for none: only its label is shown.
using FrequencyMap = std::map<std::string, std::vector<Frequency>>;
