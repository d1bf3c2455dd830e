#pragma once

#include "charts/elements/base/PointElement.h"

/// An obstacle to flight, or a group of them. Its readKindInfo() is the altitude of the top, for
/// decode16BitAltitude().
class ObstructionElement final : public PointElement {
public:
    static constexpr Type type = OBSTRUCTION;

    ObstructionElement() : PointElement(type) {}

    std::string getRemarks() const override { return remarks; }
    std::string getIndicatedLabel(bool longForm, const units::UnitConverter& converter) const override;
    /// Also prints the page to the console.
    std::string createHTI(const units::UnitConverter& converter) const override;

    void setDefaults() override;
    void write(ByteWriter& record) const override;
    void readFromBuffer(ByteReader& record) override;
    void writeToIni(IniFile& ini) const override;
    void setFromIni(const IniFile& ini) override;

    bool group = false;
    std::int32_t heightAglFt = 0;
    std::int32_t topMslFt = 0;
    bool knownLighting = false;
    bool accuratePosition = false;
    std::string remarks;

private:
    unsigned getKindInfo() const override;
};
