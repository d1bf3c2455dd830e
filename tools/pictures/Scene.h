#pragma once

#include <string>

#include "light.h"

/// What a landscape shows. Read from a text with a line "name = value" for each value that differs from
/// these. Heights and distances are metres, angles degrees. Bearings are clockwise from north.
struct Scene {
    // The land
    float land = 1;       // each number is another country
    float water = 0.05F;  // the part of it that lies under water
    float peaks = 2800;
    float trees = 1700;  // they grow up to here
    float snow = 2300;   // it lies from here
    float fields = 0;    // 1: the level ground bears crops, not lakes
    float towns = 0;     // the light of their windows

    // The eye; (0, 0) to (1, 1) is the whole country, which then repeats
    float east = 0.5F;
    float north = 0.5F;
    float altitude = 3000;
    float bearing = 0;
    float view = 60;        // angle from the left edge to the right one
    float horizon = 0.35F;  // how far down the picture

    // Light and air
    float sunBearing = 60;
    float sunHeight = 20;
    Light sun = {1, 1, 1};
    Light zenith = {0.1F, 0.2F, 0.5F};
    Light haze = {0.5F, 0.6F, 0.7F};
    float glow = 1;  // of the haze around the sun
    float sight = 60000;
    float clouds = 0;       // the part of the sky that they cover
    float mist = 0;         // its upper side
    float mistDepth = 100;  // it thins out within this height
    float stars = 0;
    float exposure = 1;
};

/// False when the file is missing or a line of it makes no sense.
bool readScene(const std::string& path, Scene& scene);
