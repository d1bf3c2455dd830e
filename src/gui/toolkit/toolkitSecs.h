#pragma once

#include "foundation/clock.h"

/// The seconds by which the toolkit scrolls, turns and waits. Tests put a clock of their own here.
inline double (*toolkitSecs)() = getSecs;
