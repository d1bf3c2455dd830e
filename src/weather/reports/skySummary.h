#pragma once

#include "weather/reports/SkyCondition.h"
#include "weather/reports/decodedLines.h"

/// The station's longitude, in degrees east, tells whether the report was issued at night.
SkyCondition summariseSky(const std::vector<DecodedLine>& lines, double longitude);
