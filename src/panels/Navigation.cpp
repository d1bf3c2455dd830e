#include "panels/Navigation.h"

#include <cmath>

#include "charts/IChart.h"
#include "foundation/text/utf8.h"
#include "procedures/ProcedureManager.h"
#include "shell/Context.h"
#include "terrain/TerrainManager.h"

/// Procedures have a negative number for what they don't know.
template <class Number>
static std::optional<Number> ifKnown(Number value) {
    return value >= 0 ? std::optional(value) : std::nullopt;
}

const IProcedure& Navigation::getProcedure() const {
    return *context_.procedureManager->getCurrentProcedure();
}

std::optional<double> Navigation::getBearing() const { return ifKnown(getProcedure().getShownBearing()); }

std::optional<int> Navigation::getETE() const { return ifKnown(getProcedure().getETE()); }

std::optional<double> Navigation::getLength() const { return ifKnown(getProcedure().getShownLength()); }

std::wstring_view Navigation::getTarget() const {
    const IProcedure& procedure = getProcedure();
    if (!context_.chart || procedure.getLocationType() != IProcedure::LOCATION_CHART_ELEMENT) return {};
    const IChartElement* element = context_.chart->getChartElement(procedure.getLocationChartIndex());
    if (!element) return {};
    std::string label = element->getIndicatedLabel(false, *context_.unitConverter);
    if (label != targetUtf8_) {
        target_ = convertUtf8ToWString(label);
        targetUtf8_ = std::move(label);
    }
    return target_;
}

std::optional<bool> Navigation::isKept(Quantity quantity) const {
    const IProcedure& procedure = getProcedure();
    if (procedure.getLength() < 0) return {};  // it hasn't guided yet
    if (quantity == Altitude && procedure.checkAltitude) return !procedure.getAltitudeWarning();
    if (quantity == Course && procedure.checkCourse) return !procedure.getCourseWarning();
    if (quantity == GroundSpeed && procedure.checkGroundSpeed) return !procedure.getGroundSpeedWarning();
    return {};
}

std::optional<double> Navigation::getTerrainElevation() const {
    if (!context_.terrainManager) return {};
    const double elevation = context_.terrainManager->getCurrentElevation().value_or(0);
    if (std::abs(elevation) <= 0.0001) return {};  // also what voids in the data give
    return elevation;
}
