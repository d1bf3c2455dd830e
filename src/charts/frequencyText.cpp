#include "charts/frequencyText.h"

#include <cstdio>

std::string formatMegahertz(Frequency frequency) {
    char text[32];
    std::snprintf(text, sizeof text, "%d.%03d", frequency.megahertz, frequency.thousandths);
    return text;
}

std::string formatFrequencies(const std::vector<Frequency>& frequencies) {
    std::string text;
    for (const Frequency& frequency : frequencies)
        text += (text.empty() ? "" : ", ") + formatMegahertz(frequency);
    return text;
}
