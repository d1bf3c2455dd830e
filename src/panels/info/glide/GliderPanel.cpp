#include "panels/info/glide/GliderPanel.h"

#include <utility>

#include "aircraft/AircraftManager.h"
#include "charts/IChart.h"
#include "charts/elements/AirportElement.h"
#include "foundation/clock.h"
#include "foundation/geo/units.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/utf8.h"
#include "graphics/drawing/Drawer2D.h"
#include "procedures/ProcedureManager.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"
#include "shell/Context.h"
#include "shell/IniEditor.h"

using namespace irr;

constexpr int rowCount = GlideComputer::rowCount, columnCount = GlideComputer::columnCount;
constexpr int destinationRow = 3;

/// How many columns each cell of the row takes.
static int getSpan(int row) { return row < destinationRow ? 2 : row == destinationRow ? columnCount : 1; }

GliderPanel::GliderPanel(Context& context, UNITS units, int averageTimeSpanMs)
    : context_(context), computer_(units, averageTimeSpanMs), text_(context) {}

void GliderPanel::render(const core::recti& area) {
    const AircraftManager& aircrafts = *context_.aircraftManager;
    GlideComputer::Inputs inputs{.aircraft = aircrafts.getAircraft(aircrafts.getCurrentAircraftIndex())};
    readSensors(inputs);
    readDestination(inputs);
    computer_.update(inputs, static_cast<std::uint32_t>(getMilliSecs()));
    for (int row = 0; row < rowCount; ++row)
        for (int column = 0; column < columnCount; column += getSpan(row)) drawCell(area, row, column);
}

void GliderPanel::readSensors(GlideComputer::Inputs& inputs) const {
    const SensorManager& sensors = *context_.sensorManager;
    if (const auto* record = sensors.getDefaultData<Altitude_Data>(ISensorData::ALTITUDE))
        inputs.altitudeMetres = record->altitude;
    if (const auto* record = sensors.getDefaultData<GroundSpeed_Data>(ISensorData::GROUND_SPEED))
        inputs.groundSpeedKnots = record->groundSpeed;
    if (const auto* record = sensors.getDefaultData<VerticalSpeed_Data>(ISensorData::VERTICAL_SPEED))
        inputs.verticalSpeed = record->verticalSpeed;
}

void GliderPanel::readDestination(GlideComputer::Inputs& inputs) {
    const ProcedureManager& plan = *context_.procedureManager;
    const IProcedure& procedure = *plan.getCurrentProcedure();
    if (&procedure == plan.getNullProcedure()) return;
    if (procedure.getShownLength() >= 0) inputs.distanceNm = procedure.getShownLength();
    if (procedure.getLocationType() != IProcedure::LOCATION_CHART_ELEMENT) {
        inputs.destination = L"-";
        return;
    }

    const int id = procedure.getLocationChartIndex();
    const IChartElement* const element = context_.chart ? context_.chart->getChartElement(id) : nullptr;
    if (!element) return;
    if (std::exchange(namedElementId_, id) != id)
        elementName_ = element->getTrieInsertionNameCount() > 0
                           ? convertUtf8ToWString(element->getTrieInsertionName(0))
                           : L"-";
    inputs.destination = elementName_;
    if (!elementCast<AirportElement>(element)) return;
    if (const std::optional<double> elevation = plan.findTargetElevation())
        inputs.elevationFt = *elevation / metresPerFoot;
}

void GliderPanel::drawCell(const core::recti& area, int row, int column) {
    const auto getCorner = [&area](int atRow, int atColumn) {
        return area.UpperLeftCorner + core::position2di(atColumn * area.getWidth() / columnCount,
                                                        atRow * area.getHeight() / rowCount);
    };
    const core::recti cell(getCorner(row, column), getCorner(row + 1, column + getSpan(row)));
    const auto green = static_cast<u32>(16 * row), blue = static_cast<u32>((384 - 128 * column) / 3);

    video::IVideoDriver& driver = *context_.device->getVideoDriver();
    driver.draw2DRectangle(video::SColor(255, 0, green, blue), cell);
    if (row == destinationRow)
        driver.draw2DLine(cell.UpperLeftCorner, getCorner(row, columnCount), 0xFF000000);
    text_.drawShadowed(computer_.getText(row, column).c_str(), cell, {255, 255, 255 - green, 255 - blue});
}

GliderPanelFactory::GliderPanelFactory(Context& context)
    : IPanelFactory(context), preview_(context.getPicture("media/glider_preview.png")) {}

void GliderPanelFactory::loadSetupFromIni(const IniFile& ini, const std::string& section) {
    const std::string& units = ini.get(section, "units");
    if (units == "NM|feet|feet/min") units_ = GlideComputer::FeetAndKnots;
    if (units == "km|m|m/s") units_ = GlideComputer::Metric;
    averageTimeSpanMs_ = ini.getInt(section, "averageTimeSpan");
}

bool GliderPanelFactory::setup(IniFile& ini, const std::string& section) {
    return IniEditor(
               context_, section,
               {{"color1", L"Choose first color", "0,0,0", IniEntry::COLOR_RGB},
                {"color2", L"Choose second color", "255,255,255", IniEntry::COLOR_RGB},
                {"units", L"Units: ", "NM|feet|feet/min;km|m|m/s", IniEntry::ONE_OF},
                {"averageTimeSpan", L"Time span for average calculation (ms): ", "60000", IniEntry::INT}},
               "Details.hti")
        .run(ini);
}

void GliderPanelFactory::renderPreview(const core::recti& area) {
    if (preview_) context_.drawer->draw(preview_, area);
}

std::unique_ptr<IPanel> GliderPanelFactory::createPanel() {
    return std::make_unique<GliderPanel>(context_, units_, averageTimeSpanMs_);
}
