#pragma once

#include <string_view>

#include "charts/elements/base/PointElement.h"

/// A named place that is no aviation facility. Its readKindInfo() is its POIType.
class POIElement final : public PointElement {
public:
    static constexpr Type type = POI;
    static constexpr std::int16_t noAltitude = 32767;

    /// Stored in packages, which may also hold higher numbers.
    enum POIType : std::uint8_t {
        COUNTRY,
        STATE,
        REGION,
        PROVINCE,
        DISTRICT,
        COUNTY,
        MUNICIPALITY,
        CITY,
        BOROUGH,
        SUBURB,
        TOWN,
        VILLAGE,
        HAMLET,
        CONTINENT,
        ARCHIPELAGO,
        ISLAND,
        ISLET,
        SEA,
        OCEAN,
        PEAK,
        VOLCANO,
        SMALL_LAKE,
        LAKE_1,
        LAKE_10,
        LAKE_400,
        NONE,
    };
    /// Of a word such as "peak" or "LAKE_10"; letter case counts. NONE for any other.
    static POIType getTypeFromString(std::string_view word);
    /// Empty from NONE up.
    static std::string getStringFromType(POIType kind);

    POIElement() : PointElement(type) {}

    std::string getRemarks() const override { return {}; }
    bool isLowAltitudeRelevant() const override { return false; }
    bool isHighAltitudeRelevant() const override { return false; }
    std::string getIndicatedLabel(bool longForm, const units::UnitConverter& converter) const override;
    std::string createDescriptionString() const override { return {}; }

    void setDefaults() override;
    void write(ByteWriter& record) const override;
    void readFromBuffer(ByteReader& record) override;
    void writeToIni(IniFile& ini) const override;
    void setFromIni(const IniFile& ini) override;

    std::string name;
    std::int16_t altitudeFt = 0;  ///< MSL, or noAltitude.
    POIType kind = COUNTRY;

private:
    unsigned getKindInfo() const override { return kind; }
};
