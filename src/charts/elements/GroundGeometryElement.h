#pragma once

#include <array>
#include <string_view>

#include "charts/elements/base/OutlineElement.h"

/// A line or an area of the ground's picture: part of an airport, a road, a water or a border.
class GroundGeometryElement final : public OutlineElement {
public:
    static constexpr Type type = GROUNDGEOMETRY;
    static constexpr std::int16_t noAltitude = 32767;
    /// What one step of an area's width code stands for.
    static constexpr int squareMetresPerWidthCode = 15258;
    static constexpr int kilogramsPerWeightCode = 100;

    /// In the last info byte. The one before it is for ggeByteToArea(), and 0 for a line.
    static constexpr unsigned kindMask = 0x1F, noWidthBit = 0x20, lineBit = 0x40, smallBit = 0x80;

    // Stored in packages, which may also hold higher numbers.
    enum Kind : std::int32_t {
        TAXIWAY_LIGHTED,
        TAXIWAY,
        TAXIWAY_CLOSED,
        APRON_LIGHTED,
        APRON,
        APRON_CLOSED,
        TERMINAL,
        HELIPAD,
        HANGAR,
        HIGHWAY,
        RAILWAY,
        RIVER,
        COASTLINE,
        LAKE,
        BORDER,
        BORDER_HIGHWAY,
        BORDER_RAILWAY,
        BORDER_RIVER,
        BORDER_COASTLINE,
        RUNWAY,
        UNSPECIFIED,
    };
    enum GeoType : std::int32_t { LINE, AREA };

    /// By Kind.
    static const std::array<std::string_view, UNSPECIFIED + 1> defaultLabel;

    /// In its ini file.
    static std::string getVertexSection(std::size_t index) { return 'p' + std::to_string(index); }

    /// Whether its areas are filled only. The outline may then lead to islands and back by the same way.
    static constexpr bool hasNoRim(int kind) {
        return kind <= TAXIWAY_CLOSED || kind == RIVER || kind == LAKE;
    }

    GroundGeometryElement() : OutlineElement(type) {}

    /// A line's width in tenths of a metre, an area's size in steps of squareMetresPerWidthCode. 0: not
    /// given.
    int getWidthCode() const { return static_cast<std::uint16_t>(additionalData); }

    std::string getRemarks() const override { return description; }
    bool isLowAltitudeRelevant() const override { return false; }
    bool isHighAltitudeRelevant() const override { return false; }
    std::string getIndicatedLabel(bool longForm, const units::UnitConverter& converter) const override;
    std::string createDescriptionString() const override;
    std::string createHTI(const units::UnitConverter& converter) const override;
    std::string getTrieInsertionName(int) const override { return name; }

    void setDefaults() override;
    void write(ByteWriter& record) const override;
    void readFromBuffer(ByteReader& record) override;
    void writeToIni(IniFile& ini) const override;
    void setFromIni(const IniFile& ini) override;

    Kind kind = UNSPECIFIED;
    GeoType geotype = LINE;
    std::int16_t altitudeFt = noAltitude;
    std::uint64_t additionalData = 0;  ///< The low 16 bits are the width code; the others mean nothing.
    std::uint16_t maxWeight = 0;       ///< In steps of kilogramsPerWeightCode. 0: not given.
    std::uint16_t maxWeightPerTire = 0;
    std::string name;
    std::string description;

private:
    unsigned getKindInfo() const override;
};

/// A logarithmic scale from 15258 m² to about 1000 km².
std::uint8_t ggeAreaToByte(double squareMetres);
double ggeByteToArea(std::uint8_t code);
