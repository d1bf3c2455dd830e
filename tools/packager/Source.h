#pragma once

#include <functional>
#include <optional>
#include <ostream>
#include <string>
#include <string_view>

#include "foundation/geo/ChartPosition.h"
#include "foundation/text/IniFile.h"

/// A source file, unpacked.
struct Source {
    /// Nothing when it can't be read.
    static std::optional<Source> read(const std::string& path, std::ostream& report);

    /// Names what is wrong and what becomes of it. `number` counts lines or features from 1.
    void complain(int number, std::string_view what) const;

    std::string path;
    std::string bytes;
    std::ostream& report;
};

/// Takes chart elements, each described by the keys that its file would have if it were the user's own.
using ElementSink = std::function<void(const IniFile& element)>;

/// Lines that aren't UTF-8 have one byte for each letter, as in old files of Windows.
std::string convertToUtf8(std::string_view text);

/// Nothing unless the whole text is a finite number.
std::optional<double> parseNumber(std::string_view text);
/// Nothing for a place that isn't on earth.
std::optional<ChartPosition> makePosition(std::optional<double> longitude, std::optional<double> latitude);

/// With all its digits.
std::string formatNumber(double value);
void setPosition(IniFile& element, std::string_view section, ChartPosition position,
                 const std::string& longitudeKey = "Long", const std::string& latitudeKey = "Lat");
