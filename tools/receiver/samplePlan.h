#pragma once

#include "foundation/text/IniFile.h"

/// Saved flight plans with one in them: the round trip of the sample flight, from corner to corner.
IniFile makeSamplePlan();
