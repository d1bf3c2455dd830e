/*
 * Declares a navaid that adds a frequency in whole kilohertz to what its base holds, with the
 * texts, storage and merging that go with it.
 */
#pragma once

#include "charts/elements/base/NavaidElement.h"

/// A non-directional radio beacon.
class NDBElement final : public NavaidElement {
public:
    static constexpr Type type = NDB;

    NDBElement() : NavaidElement(type) {}

    /// At least three digits: "050".
    std::string getFormattedFrequency() const;
    std::string getIndicatedLabel(bool longForm, const units::UnitConverter& converter) const override;
    std::string createHTI(const units::UnitConverter& converter) const override;
    FrequencyMap getNavFrequencies() const override;

    void setDefaults() override;
    void write(ByteWriter& record) const override;
    void readFromBuffer(ByteReader& record) override;
    void writeToIni(IniFile& ini) const override;
    void setFromIni(const IniFile& ini) override;

    // Leaves this beacon unchanged if the other element isn't an NDB.
    void merge(const IChartElement& other) override;

    // An int, unlike the Frequency of a VOR, which has separate parts for megahertz and
    // thousandths.
    std::int32_t frequencyKHz = 0;  ///< Missing when 0 or -1.
};
