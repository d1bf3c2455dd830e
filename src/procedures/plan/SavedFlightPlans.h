#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "foundation/text/IniFile.h"

class FlightPlan;
class IChart;
class IProcedure;
class IProcedureFactory;

/// The plans that the pilot has saved: one section each, with "cnt" procedures (see procedureRecord.h).
/// The chart may be null wherever one is asked for.
class SavedFlightPlans {
public:
    /// Reads as many plans from the file as it can. One that holds more than these is kept beside the next.
    explicit SavedFlightPlans(std::string path);

    IniFile& get() { return plans_; }

    /// Replaces a plan of that name.
    void insert(const std::string& name, const FlightPlan& plan, IChart* chart);
    /// Without the procedures that no factory makes.
    std::vector<std::unique_ptr<IProcedure>> retrieve(
        const std::string& name, std::span<const std::unique_ptr<IProcedureFactory>> factories,
        IChart* chart) const;

    [[nodiscard]] bool save() const;

    std::string exportData() const { return plans_.toString(); }
    /// Merging adds the plans with new names; otherwise the text replaces all. Saves.
    [[nodiscard]] bool importData(const std::string& text, bool merge);

private:
    const std::string path_;
    IniFile plans_;
};
