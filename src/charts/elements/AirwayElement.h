/*
 * Holds one leg between two positions, with its altitude limits and flags for its use. The same
 * object can be loaded from and saved to a binary record or an ini file, and gives a label and
 * hypertext on request. Its two ends also serve as the points that define its area.
 */
#pragma once

#include "charts/elements/base/BasicElement.h"

/// One straight leg of an airway.
class AirwayElement final : public BasicElement {
public:
    static constexpr Type type = AIRWAY_SEGMENT;
    /// In readKindInfo().
    static constexpr unsigned highAltitudeBit = 0x01, lowAltitudeBit = 0x02;

    // Starts out as not available, so that the 0 ft it holds by default can be told from a real
    // altitude.
    struct Limit {
        std::int32_t altitudeFt = 0;  ///< MSL
        FlagByte available = false;
    };

    AirwayElement() : BasicElement(type) {}

    /// Halfway between its ends.
    ChartPosition getPosition() const override;
    std::string getRemarks() const override { return remarks; }
    std::string getIndicatedLabel(bool longForm, const units::UnitConverter& converter) const override;
    std::string createHTI(const units::UnitConverter& converter) const override;
    int getAreaDefiningPointCount() const override { return 2; }
    // With two points the index is 0 or 1. It isn't checked: whatever isn't 0 gives the end.
    ChartPosition getAreaDefiningPoint(int index) const override { return index == 0 ? start : end; }

    void setDefaults() override;
    void write(ByteWriter& record) const override;
    void readFromBuffer(ByteReader& record) override;
    void writeToIni(IniFile& ini) const override;
    void setFromIni(const IniFile& ini) override;

    ChartPosition start;
    ChartPosition end;
    FlagByte oneDirection = false;
    std::string name = "unnamed";
    std::string remarks;
    Limit mea;   ///< Minimum en-route altitude.
    Limit moca;  ///< Minimum obstruction clearance altitude.
    Limit maa;   ///< Maximum authorized altitude.
    FlagByte highAltitudeUse = false;
    FlagByte lowAltitudeUse = false;

private:
    unsigned getKindInfo() const override;
};
