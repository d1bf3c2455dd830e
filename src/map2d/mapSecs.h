#pragma once

#include "foundation/clock.h"

/// The seconds by which maps glide, wait and slice their drawing. Tests put a clock of their own here.
inline double (*mapSecs)() = getSecs;
