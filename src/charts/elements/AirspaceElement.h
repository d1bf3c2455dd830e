#pragma once

#include <array>
#include <string_view>

#include "charts/elements/base/OutlineElement.h"

/// A closed polygon between a lower and an upper limit. Its readKindInfo() holds the lower limit, for
/// decode12BitAltitude(), and the class, see readStaticAirspaceClass().
class AirspaceElement final : public OutlineElement {
public:
    static constexpr Type type = AIRSPACE;
    /// As the top: unlimited. As the bottom: the surface, like 0.
    static constexpr std::int32_t noLimit = -999999;

    /// Stored in packages, which may also hold higher numbers.
    enum AltitudeReference : std::uint8_t { AGL, MSL, FL };
    /// Empty for an unknown reference.
    static std::string getLabelForAltitudeReference(AltitudeReference reference);

    /// The classes that the info bytes tell apart; the first stands for all others.
    static constexpr std::array<std::string_view, 15> staticAirspaceClassNames = {
        "", "AMA", "PROTECT", "FIR", "O", "DO", "OTHER", "UIR", "E", "G", "CTA", "TP", "RAS", "TRA", "TSA"};

    /// In its ini file.
    static std::string getVertexSection(std::size_t index) { return std::to_string(index); }

    AirspaceElement() : OutlineElement(type) {}

    bool isTrafficPattern() const { return airspaceClass == "TP"; }
    bool beginsAtSurface() const { return bottomFt == 0 || bottomFt == noLimit; }
    std::string getRemarks() const override { return remarks; }
    /// Such as "[SFC - 4500 MSL]", in the user's unit.
    std::string createAltitudeLabel(const units::UnitConverter& converter) const;
    std::string getIndicatedLabel(bool longForm, const units::UnitConverter& converter) const override;
    std::string createDescriptionString() const override;
    std::string createHTI(const units::UnitConverter& converter) const override;
    void print() const override;

    /// Leaves the vertices.
    void setDefaults() override;
    void write(ByteWriter& record) const override;
    void readFromBuffer(ByteReader& record) override;
    void writeToIni(IniFile& ini) const override;
    void setFromIni(const IniFile& ini) override;

    FlagByte excludes = false;  ///< The polygon is cut out of an airspace of its class.
    AltitudeReference topReference = MSL;
    AltitudeReference bottomReference = MSL;
    std::int32_t topFt = 0;  ///< Flight levels are in feet too.
    std::int32_t bottomFt = 0;
    std::string airspaceClass;  ///< A letter, or a word such as "CTR".
    std::string name;
    std::string remarks;  ///< May have an extension, see remarksEncoding.h.

private:
    unsigned getKindInfo() const override;
};

/// An index into AirspaceElement::staticAirspaceClassNames.
int readStaticAirspaceClass(const ElementInfo& info);

/// The last word of the name of a "RAS" airspace, which tells its local type. Empty when the last 20 bytes
/// hold no blank.
std::string extractRASLocalType(std::string_view name);
