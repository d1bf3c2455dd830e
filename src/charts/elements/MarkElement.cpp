/*
 * Gives a user's mark its texts and its two stored forms. One list of fields serves both
 * directions of the binary record, and one list of keys both directions of the ini file, so a new
 * field needs an entry in each.
 */
#include "charts/elements/MarkElement.h"

#include "charts/elements/base/DetailsPage.h"
#include "charts/elements/base/fields.h"

// The order of the calls is the record's layout.
static void markFields(auto record, auto& mark) {
    record.latitudeFirst(mark.position);
    record(mark.name, mark.remarks);
}

static void markKeys(const auto& keys, auto& mark) {
    keys.position(mark.position);
    keys("Name", mark.name);
    keys("Rem", mark.remarks);
}

std::string MarkElement::getIndicatedLabel(bool longForm, const units::UnitConverter&) const {
    return longForm ? name + " - Mark" : name;
}

std::string MarkElement::createHTI(const units::UnitConverter&) const {
    return DetailsPage::ofRemarks(remarks);
}

// Assigns a fresh element, so the name becomes "unnamed" again, not empty.
void MarkElement::setDefaults() { *this = {}; }

void MarkElement::write(ByteWriter& record) const { markFields(RecordWriter(record, type), *this); }

void MarkElement::readFromBuffer(ByteReader& record) { markFields(RecordReader(record), *this); }

void MarkElement::writeToIni(IniFile& ini) const {
    markKeys(KeyWriter(ini), *this);
    writeDescriptor(ini);
}

void MarkElement::setFromIni(const IniFile& ini) { markKeys(KeyReader(ini), *this); }
