#pragma once

// What an airspace is called on the map and in lists, in UTF-8.

#include <string>
#include <vector>

class AirspaceElement;
namespace units {
class UnitConverter;
}

/// "2500MSL - FL65"
std::string createLimitsLine(const AirspaceElement& airspace, const units::UnitConverter& converter);

/// Transponder code and frequencies, as lines of a list.
std::vector<std::string> createRadioLines(const AirspaceElement& airspace);

/// What a pilot sets before entering; often empty.
std::string createRadioLabel(const AirspaceElement& airspace);
