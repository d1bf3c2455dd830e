/*
 * Provides the kind's name, the ini text and the three info bytes that elements share, leaving the
 * contents to the virtual methods of the kinds.
 */
#include "charts/elements/base/BasicElement.h"

#include "foundation/text/IniFile.h"

std::string BasicElement::getDescriptor(Type type) {
    // Indexed by Type, so the order must be that of the enumeration.
    static constexpr const char* descriptors[typeCount] = {
        "AIRSPACE", "AIRWAY_SEGMENT", "OBSTRUCTION",    "WAYPOINT", "MARK", "NDB",
        "VOR",      "AIRPORT",        "GROUNDGEOMETRY", "POI"};
    return descriptors[type];
}

std::string BasicElement::createDescriptionString() const {
    IniFile ini;
    writeToIni(ini);
    return ini.toString();
}

void BasicElement::writeStaticData(ElementInfo& info) const {
    const unsigned kindInfo = getKindInfo();
    // Low byte first, as readKindInfo() expects; bits above the 16th are lost.
    info = {static_cast<std::uint8_t>(type_), static_cast<std::uint8_t>(kindInfo),
            static_cast<std::uint8_t>(kindInfo >> 8)};
}

void BasicElement::writeDescriptor(IniFile& ini) const { ini.set("", "Type", getDescriptor(type_)); }
