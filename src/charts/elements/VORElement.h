#pragma once

#include <array>
#include <string_view>

#include "charts/elements/base/NavaidElement.h"

/// A station of the VOR family.
class VORElement final : public NavaidElement {
public:
    static constexpr Type type = VOR;

    /// Stored in packages, which may also hold other numbers.
    enum Kind : std::int32_t { PLAIN_VOR, VORTAC, VORDME, TACAN };
    /// By Kind.
    static constexpr std::array<std::string_view, 4> vorTypeNames = {"VOR", "VORTAC", "VORDME", "TACAN"};

    VORElement() : NavaidElement(type) {}

    /// "VOR" for an unknown kind.
    std::string getKindName() const;
    std::string getIndicatedLabel(bool longForm, const units::UnitConverter& converter) const override;
    std::string createHTI(const units::UnitConverter& converter) const override;
    FrequencyMap getNavFrequencies() const override;

    void setDefaults() override;
    void write(ByteWriter& record) const override;
    void readFromBuffer(ByteReader& record) override;
    void writeToIni(IniFile& ini) const override;
    void setFromIni(const IniFile& ini) override;

    void merge(const IChartElement& other) override;

    Frequency frequency;  ///< Missing with 0 megahertz or -1 thousandths.
    std::string flightServiceStations;
    Kind kind = PLAIN_VOR;
    std::string tacanChannel;
};
