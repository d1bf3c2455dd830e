#pragma once

#include <memory>
#include <vector>

#include "charts/elements/airport/AirportSketch.h"
#include "charts/elements/airport/Runway.h"
#include "charts/elements/base/PointElement.h"

/// An airport or heliport. It is found by identifier, name, their words and its other codes.
/// It can be moved but not copied, as its sketch points at its runways.
class AirportElement final : public PointElement {
public:
    static constexpr Type type = AIRPORT;
    /// In readKindInfo().
    static constexpr unsigned closedBit = 0x01, heliportBit = 0x02, privateBit = 0x04, gliderBit = 0x08,
                              toweredBit = 0x10, militaryBit = 0x20, noRunwayBit = 0x40;
    static constexpr std::int32_t unknownElevation = -6000;

    // In its ini file.
    static std::string getRunwaySection(std::size_t index) { return "Run" + std::to_string(index); }
    static std::string getFrequencySection(std::size_t index) { return "Freq" + std::to_string(index); }

    AirportElement() : PointElement(type) {}

    /// Null until the airport has been read or merged, or rebuildSketch() is called.
    const AirportSketch* getSketch() const { return sketch_.get(); }
    void rebuildSketch() { sketch_ = std::make_unique<AirportSketch>(*this); }

    /// Whether only seaplanes can land there, as far as is known.
    bool isOnWater() const;
    /// Whether an aeroplane with wheels can land there, as far as is known.
    bool isForAeroplanes() const;

    std::string getRemarks() const override { return remarks; }
    std::string getIndicatedLabel(bool longForm, const units::UnitConverter& converter) const override;
    std::string createHTI(const units::UnitConverter& converter) const override;
    FrequencyMap getComFrequencies() const override { return comFrequencies; }
    /// The approach aids, labelled as in "RWY 27 ILS".
    FrequencyMap getNavFrequencies() const override;
    int getTrieInsertionNameCount() const override;
    std::string getTrieInsertionName(int index) const override;

    /// Leaves runways, frequencies and the sketch.
    void setDefaults() override;
    void write(ByteWriter& record) const override;
    void readFromBuffer(ByteReader& record) override;
    void writeToIni(IniFile& ini) const override;
    void setFromIni(const IniFile& ini) override;

    bool equals(const IChartElement& other) const override;
    void merge(const IChartElement& other) override;

    std::string identifier = "0000";
    std::string name = "unnamed";
    std::string remarks;  ///< May have an extension, see remarksEncoding.h.
    std::string fuel;
    std::int32_t elevationFt = unknownElevation;
    std::int32_t trafficPatternAltitudeFt = -1;  ///< Above ground. Negative: unknown.
    std::vector<Runway> runways;
    FrequencyMap comFrequencies;
    FlagByte closed = false;
    FlagByte heliport = false;
    FlagByte isPrivate = false;
    FlagByte glider = false;  ///< Or other special activities, such as ultralights.
    FlagByte towered = false;
    FlagByte military = false;
    Accuracy accuracy = UNKNOWN_ACCURACY;  ///< getAccuracy() doesn't tell it.

private:
    unsigned getKindInfo() const override;
    void OnFieldsChanged();
    const std::vector<std::string>& getInsertionNames() const;
    void recalculateInsertionNames() const;

    std::unique_ptr<AirportSketch> sketch_;
    // Worked out when they are first asked for.
    mutable bool insertionNamesDirty_ = true;
    mutable std::vector<std::string> insertionNames_;
};
