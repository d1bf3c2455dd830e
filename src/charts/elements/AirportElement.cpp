/*
 * Stores, loads and indexes airports. One field list serves both directions of the binary record
 * and one key list both directions of the ini file, as the record or keys argument decides whether
 * a field is written or read. Runways and frequency groups have ini sections of their own,
 * numbered from 0. After either way of reading, OnFieldsChanged() rebuilds the sketch and marks
 * the cached search names as outdated.
 */
#include "charts/elements/AirportElement.h"

#include <algorithm>

#include "charts/elementNames.h"
#include "charts/elements/airport/runways.h"
#include "charts/elements/base/fields.h"
#include "charts/elements/remarksEncoding.h"

// The order of the fields is the record's layout. Changing it makes records that are already
// stored unreadable.
static void airportFields(auto record, auto& airport) {
    record.latitudeFirst(airport.position);
    record(airport.remarks, airport.runways, airport.elevationFt, airport.identifier, airport.name,
           airport.fuel, airport.comFrequencies, airport.closed, airport.heliport, airport.isPrivate,
           airport.glider, airport.towered, airport.military, airport.trafficPatternAltitudeFt);
    record.byte(airport.accuracy);
}

static void airportKeys(const auto& keys, auto& airport) {
    keys.position(airport.position);
    keys("Ident", airport.identifier);
    keys("Name", airport.name);
    keys("Rem", airport.remarks);
    keys("Fuel", airport.fuel);
    keys("Ele", airport.elevationFt);
    // On reading, this gives the vector its size, which setFromIni() then uses to read each
    // runway's section.
    keys.count("RunCnt", airport.runways);
    keys("Clsd", airport.closed);
    keys("Heli", airport.heliport);
    keys("Prv", airport.isPrivate);
    keys("Gldr", airport.glider);
    keys("Towered", airport.towered);
    keys("Military", airport.military);
    keys("TPAlt", airport.trafficPatternAltitudeFt);
    keys("Accuracy", airport.accuracy);
}

static void groupKeys(const auto& keys, auto& frequencies) {
    // Must precede the loop: on reading it sizes the vector that the loop fills.
    keys.count("Count", frequencies);
    for (std::size_t i = 0; i < frequencies.size(); ++i) {
        keys("MHZ" + std::to_string(i), frequencies[i].megahertz);
        keys("KHZ" + std::to_string(i), frequencies[i].thousandths);
    }
}

// Numbers the sections in the order of the map. Empty groups count too, so the written count
// matches the sections that readGroups() goes through.
static void writeGroups(const KeyWriter& keys, const FrequencyMap& groups) {
    keys("FreqCnt", groups.size());
    std::size_t index = 0;
    for (const auto& [label, frequencies] : groups) {
        const KeyWriter section = keys.inSection(AirportElement::getFrequencySection(index++));
        groupKeys(section, frequencies);
        if (!frequencies.empty()) section("Name", label);
    }
}

/// Sections of one name make one group.
static FrequencyMap readGroups(const KeyReader& keys) {
    FrequencyMap groups;
    for (std::size_t i = 0, count = keys.getCount("FreqCnt"); i < count; ++i) {
        const KeyReader section = keys.inSection(AirportElement::getFrequencySection(i));
        std::vector<Frequency> frequencies;
        groupKeys(section, frequencies);
        // Appends instead of assigning: two sections named "Tower" with 1 and 2 frequencies become
        // one group of 3.
        std::vector<Frequency>& group = groups[section.getText("Name")];
        group.insert(group.end(), frequencies.begin(), frequencies.end());
    }
    return groups;
}

bool AirportElement::isOnWater() const {
    // Without the check for emptiness, all_of would be true for an airport with no runways. One
    // runway on land is enough to make the answer false; the remarks count only when no runway is
    // known.
    if (!runways.empty()) return std::ranges::all_of(runways, isWater);
    RemarksExtension extension;
    parseRemarksExtension(remarks, nullptr, &extension);
    return extension.contains(remarkKeys::onWater);
}

bool AirportElement::isForAeroplanes() const { return !closed && !heliport && !isOnWater(); }

int AirportElement::getTrieInsertionNameCount() const { return static_cast<int>(getInsertionNames().size()); }

// The index must be below getTrieInsertionNameCount(); it isn't checked.
std::string AirportElement::getTrieInsertionName(int index) const { return getInsertionNames()[index]; }

const std::vector<std::string>& AirportElement::getInsertionNames() const {
    if (insertionNamesDirty_) recalculateInsertionNames();
    return insertionNames_;
}

// Collects identifier and name, then their words, then the codes and names from the remarks'
// extension. A name of one word isn't entered twice, as listWords() returns nothing for it. Blank
// entries are skipped: "ABC, ,DEF" adds ABC and DEF.
void AirportElement::recalculateInsertionNames() const {
    insertionNames_.clear();
    if (!identifier.empty()) insertionNames_.push_back(identifier);
    if (!name.empty()) insertionNames_.push_back(name);
    for (const std::string& text : {identifier, name})
        for (std::string& word : listWords(text)) insertionNames_.push_back(std::move(word));
    RemarksExtension extension;
    parseRemarksExtension(remarks, nullptr, &extension);
    for (const char* key : {remarkKeys::iataCode, remarkKeys::otherNames})
        for (const std::string& other : parseSeparatedString(extension[key], ','))
            if (!stripSpaces(other).empty()) insertionNames_.push_back(stripSpaces(other));
    insertionNamesDirty_ = false;
}

// A closed heliport with no runways and no other flag gives 0x01 + 0x02 + 0x40 = 0x43.
unsigned AirportElement::getKindInfo() const {
    return (closed ? closedBit : 0) | (heliport ? heliportBit : 0) | (isPrivate ? privateBit : 0) |
           (glider ? gliderBit : 0) | (towered ? toweredBit : 0) | (military ? militaryBit : 0) |
           (runways.empty() ? noRunwayBit : 0);
}

// Moves what is to stay into a fresh airport and then takes that over whole. Moving a vector keeps
// its elements where they are, so the sketch's pointers to the runways remain valid.
void AirportElement::setDefaults() {
    AirportElement defaults;
    defaults.runways = std::move(runways);
    defaults.comFrequencies = std::move(comFrequencies);
    defaults.sketch_ = std::move(sketch_);
    *this = std::move(defaults);
}

void AirportElement::write(ByteWriter& record) const { airportFields(RecordWriter(record, type), *this); }

void AirportElement::readFromBuffer(ByteReader& record) {
    airportFields(RecordReader(record), *this);
    OnFieldsChanged();
}

void AirportElement::writeToIni(IniFile& ini) const {
    // The old sections must go while the file still has the old counts. If it lists 3 runways and
    // the airport now has 1, Run0 to Run2 are removed and Run0 is written anew; otherwise Run1 and
    // Run2 would stay behind.
    const KeyReader old(ini);
    for (std::size_t i = old.getCount("RunCnt"); i > 0; --i) ini.removeSection(getRunwaySection(i - 1));
    for (std::size_t i = old.getCount("FreqCnt"); i > 0; --i) ini.removeSection(getFrequencySection(i - 1));

    const KeyWriter keys(ini);
    airportKeys(keys, *this);
    for (std::size_t i = 0; i < runways.size(); ++i) runways[i].writeToIni(getRunwaySection(i), ini);
    writeGroups(keys, comFrequencies);
    writeDescriptor(ini);
}

void AirportElement::setFromIni(const IniFile& ini) {
    const KeyReader keys(ini);
    airportKeys(keys, *this);
    for (std::size_t i = 0; i < runways.size(); ++i) runways[i].setFromIni(getRunwaySection(i), ini);
    comFrequencies = readGroups(keys);
    // Comes last, as the sketch is built from the runways just read.
    OnFieldsChanged();
}

// The sketch is renewed at once because reading may have moved the runways in memory. The names
// wait until they are asked for.
void AirportElement::OnFieldsChanged() {
    rebuildSketch();
    insertionNamesDirty_ = true;
}
