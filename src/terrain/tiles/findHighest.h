#pragma once

#include <cstdint>
#include <span>

/// A square of heights, and the ground between them.
struct HeightField {
    std::span<const std::int16_t> samples;  // voidHeight where nothing is known
    int side;                               // samples along each edge
    float firstPlace;                       // of the first sample, in steps from the north-west corner
};

/// The highest ground in a box, whose edges are shares of the field's. voidHeight where nothing is known.
std::int16_t findHighest(const HeightField& field, double west, double north, double east, double south);
