#pragma once

#include <string>

#include "charts/ElementInfo.h"
#include "charts/Frequency.h"
#include "foundation/geo/ChartPosition.h"

class ByteReader;
class ByteWriter;
class IniFile;
namespace units {
class UnitConverter;
}

/// One object of the aviation chart. It is made with its kind's defaults, filled once from a package's record
/// or the user's ini file, and only read from then on. All texts are UTF-8.
class IChartElement {
public:
    /// Stored in packages.
    enum Type : int {
        AIRSPACE = 0,
        AIRWAY_SEGMENT = 1,
        OBSTRUCTION = 2,
        WAYPOINT = 3,
        MARK = 4,
        NDB = 5,
        VOR = 6,
        AIRPORT = 7,
        GROUNDGEOMETRY = 8,
        POI = 9,
    };
    static constexpr int typeCount = 10;

    virtual ~IChartElement() = default;

    virtual Type getType() const = 0;
    virtual ChartPosition getPosition() const = 0;
    virtual std::string getRemarks() const = 0;
    virtual int getAccuracy() const { return 0; }
    virtual bool isLowAltitudeRelevant() const { return true; }
    virtual bool isHighAltitudeRelevant() const { return true; }

    // Showing

    /// For maps and lists. The long form adds the name of the kind.
    virtual std::string getIndicatedLabel(bool longForm, const units::UnitConverter& converter) const = 0;
    /// Several lines.
    virtual std::string createDescriptionString() const = 0;
    /// The details page, as hypertext.
    virtual std::string createHTI(const units::UnitConverter& converter) const;
    virtual FrequencyMap getComFrequencies() const { return {}; }
    virtual FrequencyMap getNavFrequencies() const { return {}; }
    /// To the console.
    virtual void print() const;

    // Being found

    /// The names in the name index, in any letter case.
    virtual int getTrieInsertionNameCount() const = 0;
    virtual std::string getTrieInsertionName(int index) const = 0;
    /// The points that place it in the area tree. Three or more are a closed outline.
    virtual int getAreaDefiningPointCount() const = 0;
    virtual ChartPosition getAreaDefiningPoint(int index) const = 0;
    /// Sets all three bytes.
    virtual void writeStaticData(ElementInfo& info) const = 0;

    // Storing

    virtual void setDefaults() = 0;
    /// The whole record, which begins with the type as an int32.
    virtual void write(ByteWriter& record) const = 0;
    /// The fields behind the type. When the reader has failed afterwards, the element is dropped.
    virtual void readFromBuffer(ByteReader& record) = 0;
    virtual void writeToIni(IniFile& ini) const = 0;
    virtual void setFromIni(const IniFile& ini) = 0;

    // Joining sources

    /// Whether both stand for the same object of the real world.
    virtual bool equals(const IChartElement&) const { return false; }
    /// Takes over what the other one, which is of the same kind, adds.
    virtual void merge(const IChartElement&) {}
};
