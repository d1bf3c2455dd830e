/*
 * Converts numbers to the units that the user chose and names those units. The choice for each
 * quantity is kept as an index, which serves both as the position in the list from unitsOf() and
 * as the row of the factor table. The constructor sets all six choices, and
 * readDefaultUnitsFromIni() may then replace some of them by looking up unit names from the
 * settings.
 */
#include "foundation/text/UnitConverter.h"

#include <algorithm>
#include <vector>

#include "foundation/text/IniFile.h"

namespace units {

namespace {

// The name is compared exactly with the text in the settings, so after a change of spelling here a
// stored choice is no longer found. The label may differ from it, as "knots" and "kts" do.
struct Unit {
    std::string name;  // in the settings
    std::wstring label;
};
using Units = std::vector<Unit>;

// The order of each list must be that of the matching enum in the header: a position found here is
// stored as the choice and then selects a row of factors.
const Units& unitsOf(Quantity quantity) {
    static const Units lengths{{"m", L"m"}, {"ft", L"ft"}, {"km", L"km"}, {"NM", L"NM"}, {"SM", L"SM"}};
    static const Units speeds{
        {"m/s", L"m/s"}, {"ft/min", L"ft/min"}, {"knots", L"kts"}, {"km/h", L"km/h"}, {"mph", L"mph"}};
    static const Units pressures{{"Hg", L"Hg"}, {"mbar", L"mbar"}};
    static const Units temperatures{{"Celcius", L"\u00B0C"}, {"Fahrenheit", L"\u00B0F"}};
    switch (quantity) {
        case DISTANCE:
        case ALTITUDE:
            return lengths;
        case SPEED:
        case VERTICAL_SPEED:
            return speeds;
        case PRESSURE:
            return pressures;
        default:
            return temperatures;
    }
}

}  // namespace

// clang-format off
const double UnitConverter::lengthFactors[5][5] = {
    {1.0,                   0.3048,                1000.0,             1852.0,             1609.344},
    {3.2808,                1.0,                   3280.8,             6076.0416,          5279.9357952},
    {0.001,                 0.0003048,             1.0,                1.852,              1.609344},
    {0.0005399568034557236, 0.0001645808349962581, 0.5399568034557235, 1.0,                0.8689762419006479},
    {0.0006213711922373339, 0.0001893962424522476, 0.621371192237334,  1.1507794480235425, 1.0},
};
// The row is the target: 10 m/s in knots is 10 * speedFactors[KNOTS][M_PER_S], about 19.44.
const double UnitConverter::speedFactors[5][5] = {
    {1.0,                0.00508,              0.5144444444444445, 0.2777777777777778, 0.44704},
    {196.85039370078738, 1.0,                  101.268591426,      54.6806649169,      88.0},
    {1.9438444924406046, 0.00987473,           1.0,                0.5399568034557235, 0.8689762419006479},
    {3.6,                0.018288,             1.852,              1.0,                1.609344},
    {2.2369362920544025, 0.011363636363636364, 1.1507794480235425, 0.621371192237334,  1.0},
};
const double UnitConverter::pressureFactors[2][2] = {{1.0, 0.02953}, {33.863867253640365, 1.0}};
const double UnitConverter::temperatureFactors[2][2] = {{1.0, 0.5555555555555556}, {1.8, 1.0}};
const double UnitConverter::temperatureOffsets[2][2] = {{0.0, -17.77777777777778}, {32.0, 0.0}};
// clang-format on

UnitConverter::UnitConverter(bool aviationUnits)
    : chosen_(aviationUnits ? std::array<int, 6>{NM, FT, KNOTS, FT_PER_MIN, HG, FAHRENHEIT}
                            : std::array<int, 6>{KM, M, KM_PER_H, M_PER_S, MBAR, CELSIUS}) {}

const std::wstring& UnitConverter::getDefaultUnitLabel(Quantity quantity) const {
    return unitsOf(quantity)[chosen_[quantity]].label;
}

// `fromUnit` must come from the enum that belongs to the quantity, since it is used as a column
// unchecked. Temperatures also need an offset: 68 degrees Fahrenheit are 68 * 0.5556 - 17.78 = 20
// degrees Celsius. That suits readings, not differences between them.
double UnitConverter::convertToDefaultUnit(Quantity quantity, double value, int fromUnit) const {
    const int to = chosen_[quantity];
    switch (quantity) {
        case DISTANCE:
        case ALTITUDE:
            return value * lengthFactors[to][fromUnit];
        case SPEED:
        case VERTICAL_SPEED:
            return value * speedFactors[to][fromUnit];
        case PRESSURE:
            return value * pressureFactors[to][fromUnit];
        default:
            return value * temperatureFactors[to][fromUnit] + temperatureOffsets[to][fromUnit];
    }
}

void UnitConverter::readDefaultUnitsFromIni(const IniFile& ini, std::string_view section) {
    // In the order of Quantity, which is the index.
    constexpr const char* keys[] = {"DISTANCE",       "ALTITUDE", "SPEED",
                                    "VERTICAL_SPEED", "PRESSURE", "TEMPERATURE"};
    for (int quantity = DISTANCE; quantity <= TEMPERATURE; ++quantity) {
        const Units& units = unitsOf(static_cast<Quantity>(quantity));
        const auto unit = std::ranges::find(units, ini.get(section, keys[quantity]), &Unit::name);
        // A name that isn't in the list of this quantity leaves the earlier choice as it was.
        if (unit != units.end()) chosen_[quantity] = static_cast<int>(unit - units.begin());
    }
}

// By the rules of UnicodeCfgParser each line has four tokens. The backslash keeps the ';' between
// the units from ending the line, so the third token reads "NM;m;ft;km;SM". The units must be
// spelled as in unitsOf(); their order is free.
const std::wstring& UnitConverter::getIniEditorCfg() {
    static const std::wstring description =
        L"DISTANCE,Distance Unit:,NM\\;m\\;ft\\;km\\;SM,ONE_OF;"
        L"ALTITUDE,Altitude Unit:,ft\\;m\\;km\\;NM\\;SM,ONE_OF;"
        L"SPEED,Speed Unit:,knots\\;m/s\\;ft/min\\;km/h\\;mph,ONE_OF;"
        L"VERTICAL_SPEED,Vertical Speed Unit:,ft/min\\;m/s\\;knots\\;km/h\\;mph,ONE_OF;"
        L"PRESSURE,Pressure Unit:,Hg\\;mbar,ONE_OF;"
        L"TEMPERATURE,Temperature Unit:,Celcius\\;Fahrenheit,ONE_OF;";
    return description;
}

}  // namespace units
