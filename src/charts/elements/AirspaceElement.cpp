/*
 * Stores and loads airspaces, with one field list for the binary record and one key list for the
 * ini file, each used for both writing and reading. The bounding box is in neither, so both ways
 * of reading work it out from the vertices. The lower limit and the class are also packed into the
 * info bytes, from which readStaticAirspaceClass() gets the class back.
 */
#include "charts/elements/AirspaceElement.h"

#include "charts/elements/altitudeCodes.h"
#include "charts/elements/base/fields.h"
#include "foundation/geo/units.h"

constexpr int classShift = 12;  // in the info bytes, above the altitude code
constexpr char topReferenceKey[] = "mslReferenceTop", bottomReferenceKey[] = "mslReferenceBottom";

// The order is the record's layout, so it has to stay as it is for stored records to be readable.
static void airspaceFields(auto record, auto& airspace) {
    record(airspace.excludes, airspace.topReference, airspace.bottomReference, airspace.topFt,
           airspace.bottomFt, airspace.airspaceClass, airspace.name, airspace.remarks, airspace.vertices);
}

static void airspaceKeys(const auto& keys, auto& airspace) {
    keys.flag("excludes", airspace.excludes);
    keys(topReferenceKey, airspace.topReference);
    keys(bottomReferenceKey, airspace.bottomReference);
    keys("Top", airspace.topFt);
    keys("Bot", airspace.bottomFt);
    keys("Class", airspace.airspaceClass);
    keys("name", airspace.name);
    keys("Rem", airspace.remarks);
    // Sizes the vertices on reading, so it must come before the loop over their sections.
    keys.count("VCount", airspace.vertices);
    for (std::size_t i = 0; i < airspace.vertices.size(); ++i)
        keys.inSection(AirspaceElement::getVertexSection(i)).position(airspace.vertices[i]);
}

// The limit is encoded in metres and takes the lower 12 bits. "CTA" has index 10 and adds 10 << 12
// = 0xA000; a class outside the list, such as "CTR", adds 0.
unsigned AirspaceElement::getKindInfo() const {
    return encode12BitAltitude(bottomFt * metresPerFoot) |
           findWord(staticAirspaceClassNames, airspaceClass, 0u) << classShift;
}

// The corners of the box are kept along with the vertices they belong to, so nothing has to be
// recalculated.
void AirspaceElement::setDefaults() {
    AirspaceElement defaults;
    defaults.vertices = std::move(vertices);
    defaults.boundingBox.northWest = boundingBox.northWest;
    defaults.boundingBox.southEast = boundingBox.southEast;
    *this = std::move(defaults);
}

void AirspaceElement::write(ByteWriter& record) const { airspaceFields(RecordWriter(record, type), *this); }

void AirspaceElement::readFromBuffer(ByteReader& record) {
    airspaceFields(RecordReader(record), *this);
    recalculateBoundingBox();
}

void AirspaceElement::writeToIni(IniFile& ini) const {
    airspaceKeys(KeyWriter(ini), *this);
    writeDescriptor(ini);
}

// A reference whose key is missing becomes MSL, whatever the airspace had before.
void AirspaceElement::setFromIni(const IniFile& ini) {
    airspaceKeys(KeyReader(ini), *this);
    // The editor doesn't ask for them.
    if (!ini.isAvailable("", topReferenceKey)) topReference = MSL;
    if (!ini.isAvailable("", bottomReferenceKey)) bottomReference = MSL;
    recalculateBoundingBox();
}

int readStaticAirspaceClass(const ElementInfo& info) {
    const unsigned index = readKindInfo(info) >> classShift;
    // The bits can hold a number beyond the 15 names, which is then read as 0, the class for all
    // others.
    return index < AirspaceElement::staticAirspaceClassNames.size() ? static_cast<int>(index) : 0;
}

std::string extractRASLocalType(std::string_view name) {
    constexpr std::size_t searchedBytes = 20;
    // Keeps size() - 2 below from wrapping round.
    if (name.size() < 2) return {};
    // Starts before the last byte, so a blank at the very end doesn't count as the one before the
    // word. In "LANGEN TMZ" the blank is at 6 of 10 bytes and "TMZ" is returned. The word can have
    // up to 19 bytes, as the blank is one of the 20.
    const std::size_t blank = name.rfind(' ', name.size() - 2);
    if (blank == name.npos || name.size() - blank > searchedBytes) return {};
    return std::string(name.substr(blank + 1));
}
