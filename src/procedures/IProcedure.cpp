#include "procedures/IProcedure.h"

#include <algorithm>
#include <utility>

#include "charts/IChart.h"
#include "charts/chartElementId.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/text/UnitConverter.h"
#include "procedures/IProcedureFactory.h"
#include "procedures/procedureRecord.h"

IProcedure::IProcedure(IProcedureFactory* factory) : factory(factory) { factory->writeGeneralValues(this); }

// The target

void IProcedure::setTarget(IChart* chart, int chartIndex) {
    locationType = LOCATION_CHART_ELEMENT;
    locationChartIndex = chartIndex;
    if (const IChartElement* element = chart ? chart->getChartElement(chartIndex) : nullptr)
        locationPosition = element->getPosition();
}

void IProcedure::dragTo(const ChartPosition& position) {
    if (!isDraggable()) return;
    locationType = LOCATION_POSITION;
    locationPosition = position;
    recalculateName(nullptr);
}

void IProcedure::dragTo(IChart* chart, int chartIndex) {
    if (!chart || !isDraggable() || !chart->getChartElement(chartIndex)) return;
    setTarget(chart, chartIndex);
    recalculateName(chart);
}

void IProcedure::renumberTarget(int chartIndex) {
    if (chartIndex != noChartElement) {
        locationChartIndex = chartIndex;
        return;
    }
    locationType = LOCATION_POSITION;
    locationChartIndex = 0;
    recalculateName(nullptr);
}

bool IProcedure::renewTarget(IChart& chart) {
    if (locationType != LOCATION_CHART_ELEMENT) return false;
    const ChartPosition former = locationPosition;
    setTarget(&chart, locationChartIndex);
    recalculateName(&chart);
    return locationPosition != former;
}

void IProcedure::setCourse(CourseList list, const CourseOrder& order) {
    const bool isAuto = isLocationAltitudeMutable() && locationAltitude == autoAltitude;
    Guidance::setCourse(std::move(list), order, isAuto);
}

// Saved plans

static std::string getTargetName(const IChartElement& element) {
    return element.getIndicatedLabel(false, units::UnitConverter(true));
}

/// Ids change with the chart's data, so a saved target is found again by its type and name, also when its
/// place was corrected. Older plans don't tell the name: then only its place is left.
static std::optional<int> findElementAgain(IChart& chart, const ChartPosition& position, int type,
                                           const std::string& name) {
    constexpr double correctedNm = 3, samePlaceNm = 200 / metresPerNauticalMile;
    const double radiusNm = name.empty() ? samePlaceNm : correctedNm;
    for (const int id : chart.findChartElementsInVicinity(position, radiusNm, false, true)) {
        const IChartElement* element = chart.getChartElement(id);
        if (element && element->getType() == type && (name.empty() || getTargetName(*element) == name))
            return id;
    }
    return std::nullopt;
}

IProcedure::IProcedure(IChart* chart, IProcedureFactory* factory, const IniFile* file,
                       const std::string& section, unsigned index)
    : factory(factory) {
    const ProcedureReader record(*file, section, index);
    locationType = static_cast<LocationType>(record.getInteger("loctype"));
    locationPosition = record.getPosition("locpos");
    targetTurnRate = record.getNumber("targetTurnRate");
    targetGroundSpeed = record.getNumber("targetGroundSpeed");
    locationAltitude =
        record.getText("targetAltitude") == "auto" ? autoAltitude : record.getNumber("targetAltitude");
    positionTolerance = record.getNumber("positionTolerance");
    altitudeTolerance = record.getNumber("altitudeTolerance");
    speedTolerance = record.getNumber("speedTolerance");
    checkAltitude = record.getFlag("checkAltitude");
    checkCourse = record.getFlag("checkCourse");
    checkGroundSpeed = record.getFlag("checkGroundSpeed");

    if (locationType != LOCATION_CHART_ELEMENT) return;
    const std::optional<int> id =
        chart ? findElementAgain(*chart, locationPosition, record.getInteger("ownType"),
                                 record.getText("ownName"))
              : std::nullopt;
    if (id)
        setTarget(chart, *id);  // the saved place is up to 55 m off
    else
        locationType = LOCATION_POSITION;
}

void IProcedure::insertInIni(IChart* chart, IniFile* file, const std::string& section, unsigned index) const {
    ProcedureWriter record(*file, section, index);
    record.setText("name", factory->getName());
    record.setInteger("loctype", locationType);
    record.setPosition("locpos", locationPosition);
    record.setNumber("targetTurnRate", targetTurnRate);
    record.setNumber("targetGroundSpeed", targetGroundSpeed);
    if (locationAltitude == autoAltitude)
        record.setText("targetAltitude", "auto");
    else
        record.setNumber("targetAltitude", locationAltitude);
    record.setNumber("positionTolerance", positionTolerance);
    record.setNumber("altitudeTolerance", altitudeTolerance);
    record.setNumber("speedTolerance", speedTolerance);
    record.setFlag("checkAltitude", checkAltitude);
    record.setFlag("checkCourse", checkCourse);
    record.setFlag("checkGroundSpeed", checkGroundSpeed);

    if (!chart || locationType != LOCATION_CHART_ELEMENT) return;
    if (const IChartElement* element = chart->getChartElement(locationChartIndex)) {
        record.setInteger("ownType", element->getType());
        record.setText("ownName", getTargetName(*element));
    }
}
