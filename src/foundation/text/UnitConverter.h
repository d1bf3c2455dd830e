#pragma once

#include <array>
#include <string>
#include <string_view>

class IniFile;

namespace units {

/// What the user chooses a unit for. The names are also the keys in the settings.
enum Quantity { DISTANCE, ALTITUDE, SPEED, VERTICAL_SPEED, PRESSURE, TEMPERATURE };

// The rows and columns of the factor tables.
enum LengthUnit { M, FT, KM, NM, SM };                         ///< DISTANCE and ALTITUDE
enum SpeedUnit { M_PER_S, FT_PER_MIN, KNOTS, KM_PER_H, MPH };  ///< SPEED and VERTICAL_SPEED
enum PressureUnit { HG, MBAR };
enum TemperatureUnit { CELSIUS, FAHRENHEIT };

/// Knows the units in which the user wants to read numbers.
class UnitConverter {
public:
    /// NM, ft, knots, ft/min, Hg and Fahrenheit; else km, m, km/h, m/s, mbar and Celsius.
    explicit UnitConverter(bool aviationUnits);

    /// One of the units above, as an index.
    int getDefaultUnit(Quantity quantity) const { return chosen_[quantity]; }
    const std::wstring& getDefaultUnitLabel(Quantity quantity) const;
    /// After the decimal point, of a pressure in the user's unit as altimeters show it.
    int getPressureDigits() const { return chosen_[PRESSURE] == HG ? 2 : 0; }
    /// From one of the units above to the user's one.
    double convertToDefaultUnit(Quantity quantity, double value, int fromUnit) const;

    /// Takes over the units that the section names and keeps the others.
    void readDefaultUnitsFromIni(const IniFile& ini, std::string_view section);
    /// Describes the six choices to the settings editor.
    static const std::wstring& getIniEditorCfg();

    // Factors from a unit to another: [to][from]. They are rounded, so a value may not come back exactly.
    static const double lengthFactors[5][5];
    static const double speedFactors[5][5];
    static const double pressureFactors[2][2];
    static const double temperatureFactors[2][2];
    static const double temperatureOffsets[2][2];  ///< Added after the factor.

private:
    std::array<int, 6> chosen_;
};

}  // namespace units
