#include "procedures/plan/SavedFlightPlans.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <filesystem>

#include "foundation/files/files.h"
#include "foundation/text/strings.h"
#include "procedures/plan/FlightPlan.h"
#include "procedures/procedureRecord.h"

/// Leaves out the lines that would run on into the next ones and so take other plans with them. With a
/// damaged name goes its whole plan.
static std::string dropDamagedLines(const std::string& text) {
    std::string sound;
    bool isNameDamaged = false;
    for (const std::string& line : parseSeparatedString(text, '\n')) {
        const std::size_t start = line.find_first_not_of(" \t\r");
        if (start == line.npos) continue;
        const bool isName = line[start] == '[';
        const bool isWhole =
            line.find(isName ? ']' : '=', start + 1) != line.npos && line.find('\0') == line.npos;
        if (isName) isNameDamaged = !isWhole;
        if (isWhole && !isNameDamaged) sound += line + '\n';
    }
    return sound;
}

SavedFlightPlans::SavedFlightPlans(std::string path) : path_(std::move(path)) {
    constexpr std::size_t sizeLimit = 64 << 20;
    if (const std::optional<std::string> text = readFile(path_, sizeLimit)) {
        plans_.setFromString(dropDamagedLines(*text));
        plans_.removeSection("");
        isFileDamaged_ = plans_.toString() != *text;
    } else {
        std::error_code ignored;
        isFileDamaged_ = std::filesystem::exists(path_, ignored);
    }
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

bool SavedFlightPlans::save() {
    if (!isFileDamaged_) return plans_.save(path_);
    const std::string aside = stripExt(path_) + ".old.ini";
    if (std::rename(path_.c_str(), aside.c_str()) != 0 && errno != ENOENT) return false;
    isFileDamaged_ = !plans_.save(path_);
    if (isFileDamaged_) std::rename(aside.c_str(), path_.c_str());
    return !isFileDamaged_;
}

bool SavedFlightPlans::importData(const std::string& text, bool merge) {
    IniFile imported;
    imported.setFromString(text);
    if (!merge) plans_ = {};
    for (const auto& [name, keys] : imported.getSections())
        if (!plans_.isSectionAvailable(name)) plans_.setSection(name, keys);
    return save();
}
