#pragma once

#include <map>
#include <optional>
#include <string>

#include "foundation/geo/ChartPosition.h"

class IChartElementSource;

/// The ids of the airway segments that begin or end at a fix, by texts such as "V3 (Course 87)". The course
/// is that away from the fix, or -1 when `fix` only stands in for an element that the chart doesn't have.
std::map<std::string, int> findConnectedAirways(IChartElementSource& chart, const ChartPosition& fix,
                                                bool isFixKnown);

/// The opposite of the course away from the fix. None when the id names no airway segment.
std::optional<double> findCourseToFix(IChartElementSource& chart, int segmentId, const ChartPosition& fix);
