/*
 * Damages a string with choices drawn from the caller's generator alone, so the same seed and text
 * bring the same damage back.
 */
#pragma once

#include <algorithm>
#include <cstddef>
#include <random>
#include <string>

/// The text with one to four small damages: bytes changed, lost, doubled or swapped, or the end cut off.
inline std::string corrupt(std::string text, std::mt19937& random) {
    const auto below = [&random](std::size_t limit) { return random() % std::max<std::size_t>(limit, 1); };
    // Stops early when the text has become empty, because the cases below index into it.
    for (std::size_t damages = 1 + below(4); damages > 0 && !text.empty(); --damages) {
        const std::size_t at = below(text.size());
        // From 0 to 9. erase() and substr() stop at the end of the text by themselves.
        const std::size_t length = below(10);
        switch (below(6)) {
            case 0:
                text[at] = static_cast<char>(random());
                break;
            case 1:
                text.erase(at, length);
                break;
            case 2:
                text.insert(at, text.substr(below(text.size()), length));
                break;
            case 3:
                std::swap(text[at], text[below(text.size())]);
                break;
            case 4:
                text.insert(at, length, text[at]);
                break;
            default:
                // Cuts in only one of 48 draws (6 times 8), as a cut takes half the text on
                // average.
                if (below(8) == 0) text.resize(at);
        }
    }
    return text;
}
