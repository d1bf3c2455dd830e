#pragma once

#include <vector>

#include "foundation/irrlicht.h"
#include "procedures/course/CourseElement.h"

struct TunnelFrame {
    irr::core::vector3df place;  // in the scene around the aircraft
    float course = 0;            // degrees
    bool isEntry = false;
};

/// Replaces `frames` by those along the course: up to 100 ahead of the aircraft and 50 behind, `spacing`
/// apart on each leg, and one at the end. Metres.
void placeTunnelFrames(const CourseList& course, ChartPosition aircraft, double altitude, float spacing,
                       std::vector<TunnelFrame>& frames);
