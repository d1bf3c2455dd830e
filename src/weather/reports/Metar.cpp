#include "weather/reports/Metar.h"

#include "weather/reports/skySummary.h"

const SkyCondition& Metar::getSkyCondition(double longitude) const {
    if (!skyCondition_) skyCondition_ = summariseSky(decodeLines(getLines()), longitude);
    return *skyCondition_;
}
