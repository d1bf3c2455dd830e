#pragma once

#include "charts/elements/base/PointElement.h"

/// A fix of instrument routes or a reporting point. Only public ones are found by name.
class WaypointElement final : public PointElement {
public:
    static constexpr Type type = WAYPOINT;
    /// In readKindInfo().
    static constexpr unsigned highAltitudeBit = 0x01, lowAltitudeBit = 0x02, airwaysBit = 0x04,
                              publicBit = 0x08, reportingPointBit = 0x10;

    WaypointElement() : PointElement(type) {}

    std::string getRemarks() const override { return remarks; }
    std::string getIndicatedLabel(bool longForm, const units::UnitConverter& converter) const override;
    std::string createHTI(const units::UnitConverter& converter) const override;
    int getTrieInsertionNameCount() const override { return isPublic ? 1 : 0; }
    std::string getTrieInsertionName(int) const override { return identifier; }

    void setDefaults() override;
    void write(ByteWriter& record) const override;
    void readFromBuffer(ByteReader& record) override;
    void writeToIni(IniFile& ini) const override;
    void setFromIni(const IniFile& ini) override;

    bool equals(const IChartElement& other) const override;
    void merge(const IChartElement& other) override;

    std::string identifier = "0000";
    std::string remarks;
    FlagByte highAltitudeUse = false;
    FlagByte lowAltitudeUse = false;
    FlagByte usedByAirways = false;
    FlagByte isPublic = true;
    FlagByte reportingPoint = false;

private:
    unsigned getKindInfo() const override;
};
