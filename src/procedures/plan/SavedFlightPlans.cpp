#include "procedures/plan/SavedFlightPlans.h"

#include <algorithm>

#include "foundation/files/files.h"
#include "foundation/files/keptFiles.h"
#include "foundation/text/IniParser.h"
#include "foundation/text/strings.h"
#include "procedures/plan/FlightPlan.h"
#include "procedures/procedureRecord.h"

SavedFlightPlans::SavedFlightPlans(std::string path) : path_(std::move(path)) {
    constexpr std::size_t sizeLimit = 64 << 20;
    const std::optional<std::string> text = readFile(path_, sizeLimit);
    if (!text) return;
    IniFile asWritten;
    asWritten.setFromString(*text);
    plans_.setFromString(dropDamagedIniLines(*text));
    if (plans_.getSections() != asWritten.getSections()) reportDamagedFile(path_);
    plans_.removeSection("");
    if (plans_.toString() != *text) keepFile(path_);
}

void SavedFlightPlans::insert(const std::string& name, const FlightPlan& plan, IChart* chart) {
    plans_.removeSection(name);
    unsigned count = 0;
    for (const auto& procedure : plan.getProcedures()) procedure->insertInIni(chart, &plans_, name, count++);
    plans_.set(name, "cnt", std::to_string(count));
}

std::vector<std::unique_ptr<IProcedure>> SavedFlightPlans::retrieve(
    const std::string& name, std::span<const std::unique_ptr<IProcedureFactory>> factories,
    IChart* chart) const {
    // Each procedure has a key at least, whatever the count claims.
    const std::size_t count = std::min<std::size_t>(convertStringTo<unsigned>(plans_.get(name, "cnt")),
                                                    plans_.getSection(name).size());
    std::vector<std::unique_ptr<IProcedure>> procedures;
    for (unsigned i = 0; i < count; ++i) {
        const ProcedureReader record(plans_, name, i);
        const auto factory =
            std::ranges::find(factories, record.getText("name"), &IProcedureFactory::getName);
        if (factory == factories.end()) continue;
        if (auto procedure = (*factory)->CreateFromIni(chart, &plans_, name, i))
            procedures.push_back(std::move(procedure));
    }
    return procedures;
}

bool SavedFlightPlans::save() const { return plans_.save(path_); }

bool SavedFlightPlans::importData(const std::string& text, bool merge) {
    IniFile imported;
    imported.setFromString(text);
    if (!merge) plans_ = {};
    for (const auto& [name, keys] : imported.getSections())
        if (!plans_.isSectionAvailable(name)) plans_.setSection(name, keys);
    return save();
}
