/*
 * Searches a box in a square grid, with values interpolated along its edges. findHighestBetween()
 * works in both directions: within a row over samples, and over rows with the highest value of
 * each as the sample.
 */
#include "terrain/tiles/findHighest.h"

#include <algorithm>
#include <cmath>

#include "terrain/tiles/MMData.h"

/// The value between two samples. A void counts as the other one.
static float mixKnown(float first, float second, float share) {
    if (first == voidHeight) return second;
    if (second == voidHeight) return first;
    return first + (second - first) * share;
}

/// The highest value on the line through the samples from one place to another.
template <class GetSample>
static float findHighestBetween(float from, float to, int lastIndex, GetSample getSample) {
    // Starts one earlier at the far edge, so that sample i + 1 exists.
    int i = std::min(static_cast<int>(from), lastIndex - 1);
    float highest = voidHeight, before = getSample(i);
    do {
        const float after = getSample(i + 1), start = static_cast<float>(i);
        // Between two samples the value is linear, so the ends of each stretch suffice. From 2.25
        // to 3.5 over 10, 20, 30 at places 2 to 4, these are 12.5, 20 and 25.
        highest = std::max({highest, mixKnown(before, after, std::max(from - start, 0.f)),
                            mixKnown(before, after, std::min(to - start, 1.f))});
        before = after;
    } while (static_cast<float>(++i) < to);
    return highest;
}

std::int16_t findHighest(const HeightField& field, double west, double north, double east, double south) {
    const int last = field.side - 1;
    // A tile has 1200 steps; 240 cells that begin at -0.5 have 239 + 1 = 240.
    const double steps = last + 2 * -field.firstPlace;
    const auto toPlace = [&](double share) {
        return static_cast<float>(std::clamp(share * steps + field.firstPlace, 0.0, double(last)));
    };
    const float left = toPlace(west), right = toPlace(east);
    const auto findInRow = [&](int row) {
        const std::int16_t* const samples = &field.samples[row * field.side];
        return findHighestBetween(left, right, last,
                                  [samples](int column) { return float(samples[column]); });
    };
    return static_cast<std::int16_t>(
        std::lround(findHighestBetween(toPlace(north), toPlace(south), last, findInRow)));
}
