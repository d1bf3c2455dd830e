#include "charts/ElementEditor.h"

#include "charts/IChart.h"
#include "shell/Context.h"
#include "shell/IScreen.h"
#include "shell/IniEditor.h"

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

bool ElementEditor::runStage(std::vector<IniEntry> entries, const std::string& section) {
    return editable_ && IniEditor(context_, section, std::move(entries)).run(file_);
}

bool ElementEditor::runStage(std::wstring_view description, const std::string& section) {
    return runStage(IniEntry::parse(description), section);
}

void ElementEditor::store() {
    const bool stored = isNew_ ? chart_.addCustomChartElementFromIni(file_) != 0
                               : chart_.setCustomChartElementFromIni(file_, id_);
    if (stored && context_.screen) context_.screen->OnChartChanged();
}
