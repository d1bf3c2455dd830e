#pragma once

#include "foundation/text/IniFile.h"

/// Saved flight plans with one in them: the round trip of the sample flight, from corner to corner and down
/// to runway 06 of the sample land's airport.
IniFile makeSamplePlan();
