/*
 * Stores, compares and merges the fields that radio aids share. One key list serves both
 * directions, so reading and writing can't drift apart.
 */
#include "charts/elements/base/NavaidElement.h"

#include "charts/elements/base/fields.h"
#include "foundation/geo/geodesy.h"

// With a KeyWriter the navaid is const and gets read; with a KeyReader the same calls fill it.
static void iniKeys(const auto& keys, auto& navaid) {
    keys.position(navaid.position);
    keys("Ident", navaid.identifier);
    keys("Name", navaid.name);
    keys("Rem", navaid.remarks);
    keys.flag("highAltUsage", navaid.highAltitudeUse);
    keys.flag("lowAltUsage", navaid.lowAltitudeUse);
    keys.flag("usedByAirways", navaid.usedByAirways);
    keys("magneticVariation", navaid.magneticVariationDeg);
}

bool NavaidElement::equals(const IChartElement& other) const {
    // The type must be compared first, since the cast below is valid just for another navaid.
    return other.getType() == getType() &&
           identifier == static_cast<const NavaidElement&>(other).identifier &&
           calcDistance2(position, other.getPosition()) < samePlaceMetres;
}

void NavaidElement::writeSharedKeys(IniFile& ini) const {
    iniKeys(KeyWriter(ini), *this);
    writeDescriptor(ini);
}

void NavaidElement::readSharedKeys(const IniFile& ini) { iniKeys(KeyReader(ini), *this); }

void NavaidElement::mergeSharedFields(const NavaidElement& other) {
    mergeText(remarks, other.remarks);
    if (name.empty()) name = other.name;
    highAltitudeUse |= other.highAltitudeUse;
    lowAltitudeUse |= other.lowAltitudeUse;
    usedByAirways |= other.usedByAirways;
    // The element's own variation wins; the other's fills a gap.
    if (!hasMagneticVariation()) magneticVariationDeg = other.magneticVariationDeg;
}

void NavaidElement::mergeText(std::string& text, const std::string& other) {
    // "A" and "B" give "A B"; "A" and "A" stay "A".
    if (text != other) text += " " + other;
}

unsigned NavaidElement::getKindInfo() const {
    // High altitude use together with airways, for example, gives 0x05.
    return (highAltitudeUse ? highAltitudeBit : 0) | (lowAltitudeUse ? lowAltitudeBit : 0) |
           (usedByAirways ? airwaysBit : 0);
}
