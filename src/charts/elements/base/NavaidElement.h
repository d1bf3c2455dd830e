#pragma once

#include "charts/elements/base/PointElement.h"

/// What VORs and NDBs share. They are found by identifier and by name.
class NavaidElement : public PointElement {
public:
    /// In readKindInfo().
    static constexpr unsigned highAltitudeBit = 0x01, lowAltitudeBit = 0x02, airwaysBit = 0x04;
    static constexpr char noName[] = "unnamed";
    static constexpr float noVariation = -2000;

    bool hasMagneticVariation() const { return magneticVariationDeg >= -1000; }

    std::string getRemarks() const final { return remarks; }
    int getTrieInsertionNameCount() const final { return 2; }
    std::string getTrieInsertionName(int index) const final { return index == 0 ? identifier : name; }

    bool equals(const IChartElement& other) const final;

    std::string identifier = "0000";
    std::string name = noName;
    std::string remarks;
    bool highAltitudeUse = false;
    bool lowAltitudeUse = false;
    bool usedByAirways = false;
    float magneticVariationDeg = noVariation;

protected:
    using PointElement::PointElement;

    // For the fields above

    void writeSharedKeys(IniFile& ini) const;
    void readSharedKeys(const IniFile& ini);
    void mergeSharedFields(const NavaidElement& other);

    /// Appends the other text behind a blank, unless it is the same.
    static void mergeText(std::string& text, const std::string& other);

private:
    unsigned getKindInfo() const final;
};
