#include "charts/ElementEditor.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "charts/IChart.h"
#include "charts/elements/base/KeyReader.h"
#include "foundation/text/strings.h"
#include "shell/Context.h"
#include "shell/IScreen.h"
#include "shell/IniEditor.h"
#include "shell/prompts.h"

static bool isLatitude(const IniEntry& entry) { return entry.key.find("Lat") != std::string::npos; }
static bool isLongitude(const IniEntry& entry) { return entry.key.find("Long") != std::string::npos; }

/// The ends of a runway are numbered. They may be unknown, but not by half.
static bool mayBeMissing(const IniEntry& entry, const KeyReader& keys) {
    return std::isdigit(static_cast<unsigned char>(entry.key.back())) &&
           keys.getText(replaceString(entry.key, "Long", "Lat")).empty() &&
           keys.getText(replaceString(entry.key, "Lat", "Long")).empty();
}

static bool isWrongCoordinate(const IniEntry& entry, const KeyReader& keys) {
    if (!isLatitude(entry) && !isLongitude(entry)) return false;
    const double degrees = keys.getDegrees(entry.key);
    const double most = isLatitude(entry) ? 90 : 180;
    return !(std::abs(degrees) <= most) && !mayBeMissing(entry, keys);
}

static std::wstring describeRange(const IniEntry& entry) {
    const std::wstring name = entry.label.substr(0, entry.label.find(L" ["));  // without its unit
    return name + (isLatitude(entry) ? L" has to be from -90 to 90 degrees."
                                     : L" has to be from -180 to 180 degrees.");
}

ElementEditor::ElementEditor(Context& context, IChart& chart, bool isNew, int id)
    : context_(context), chart_(chart), isNew_(isNew), id_(id), editable_(isNew || readElement()) {}

bool ElementEditor::readElement() {
    const IChartElement* element = id_ < 0 ? chart_.getChartElement(id_) : nullptr;
    if (!element) return false;
    IniFile written;
    element->writeToIni(written);
    chart_.deleteCache();

    // Elements write six digits of a number, which would move them by up to 55 m with every edit.
    const IniFile stored = chart_.getCustomElementIni(id_);
    for (const auto& [section, keys] : written.getSections()) {
        for (const auto& [key, value] : keys) file_.set(section, key, stored.get(section, key, value));
    }
    return true;
}

bool ElementEditor::runStage(const std::vector<IniEntry>& entries, const std::string& section) {
    if (!editable_) return false;
    IniEditor form(context_, section, entries);
    const KeyReader keys(file_, section);
    while (form.run(file_)) {
        const auto wrong = std::ranges::find_if(
            entries, [&keys](const IniEntry& entry) { return isWrongCoordinate(entry, keys); });
        if (wrong == entries.end()) return true;
        form.edit(file_);  // stays in sight
        tellAndWait(context_, describeRange(*wrong));
    }
    return false;
}

void ElementEditor::store() {
    const bool stored = isNew_ ? chart_.addCustomChartElementFromIni(file_) != 0
                               : chart_.setCustomChartElementFromIni(file_, id_);
    if (stored && context_.screen) context_.screen->OnChartChanged();
}
