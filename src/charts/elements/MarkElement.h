/*
 * Declares a point that adds just a name and remarks to its base, and can save and load itself as
 * a record or as ini keys.
 */
#pragma once

#include "charts/elements/base/PointElement.h"

/// A named point that the user has set. The search by name doesn't find it.
class MarkElement final : public PointElement {
public:
    // Goes to the base through the constructor and into the record through write().
    static constexpr Type type = MARK;

    MarkElement() : PointElement(type) {}

    std::string getRemarks() const override { return remarks; }
    std::string getIndicatedLabel(bool longForm, const units::UnitConverter& converter) const override;
    std::string createHTI(const units::UnitConverter& converter) const override;
    std::string getTrieInsertionName(int) const override { return name; }

    void setDefaults() override;
    void write(ByteWriter& record) const override;
    void readFromBuffer(ByteReader& record) override;
    void writeToIni(IniFile& ini) const override;
    void setFromIni(const IniFile& ini) override;

    // Stands until a name is set or loaded.
    std::string name = "unnamed";
    std::string remarks;
};
