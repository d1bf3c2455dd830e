/*
 * Stores and labels named places. The two stored forms treat the kind differently: the record
 * holds its number, the ini file its word from the table below. A number without a word therefore
 * survives in a record but comes back as NONE from an ini file.
 */
#include "charts/elements/POIElement.h"

#include "charts/elements/base/DetailsPage.h"
#include "charts/elements/base/fields.h"

// Indexed by POIType, so "peak" has to stay at 19. NONE is the size of the table and has no word.
constexpr std::string_view type2string[POIElement::NONE] = {
    "country",     "state",   "region",  "province", "district", "county", "municipality",
    "city",        "borough", "suburb",  "town",     "village",  "hamlet", "continent",
    "archipelago", "island",  "islet",   "sea",      "ocean",    "peak",   "volcano",
    "SMALL_LAKE",  "LAKE_1",  "LAKE_10", "LAKE_400"};

static void poiFields(auto record, auto& point) {
    // The position goes through the plain call here, not through latitudeFirst() as with marks or
    // waypoints.
    record(point.kind, point.name, point.position, point.altitudeFt);
}

static void poiKeys(const auto& keys, auto& point) {
    keys("name", point.name);
    keys.position(point.position);
    keys("Alt", point.altitudeFt);
}

POIElement::POIType POIElement::getTypeFromString(std::string_view word) {
    return findWord(type2string, word, NONE);
}

std::string POIElement::getStringFromType(POIType kind) { return std::string(getWord(type2string, kind)); }

std::string POIElement::getIndicatedLabel(bool longForm, const units::UnitConverter& converter) const {
    if (!longForm) return name;
    const std::string altitude =
        altitudeFt == noAltitude ? "" : formatAltitudeWithUnit(altitudeFt, converter) + " MSL ";
    // The altitude text brings its own trailing space, so a place without one still reads "Name
    // (peak)" with a single space.
    return name + " " + altitude + "(" + getStringFromType(kind) + ")";
}

void POIElement::setDefaults() { *this = {}; }

void POIElement::write(ByteWriter& record) const { poiFields(RecordWriter(record, type), *this); }

void POIElement::readFromBuffer(ByteReader& record) { poiFields(RecordReader(record), *this); }

void POIElement::writeToIni(IniFile& ini) const {
    poiKeys(KeyWriter(ini), *this);
    ini.set("", "type", getStringFromType(kind));
}

void POIElement::setFromIni(const IniFile& ini) {
    poiKeys(KeyReader(ini), *this);
    // An unknown or differently spelled word gives NONE; it doesn't keep the earlier kind.
    kind = getTypeFromString(ini.get("", "type"));
}
