#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "foundation/irrlicht.h"
#include "procedures/IProcedure.h"

class IChartElement;

/// A procedure that a factory offers in the procedure dialog.
struct IndicatedProcedure {
    int chartIndex = 0;
    std::string text;
    IProcedureFactory* factory = nullptr;
    std::map<std::string, std::string> parameters{};  // mean something to that factory only

    /// Empty when there is none.
    std::string getParameter(const std::string& name) const {
        const auto found = parameters.find(name);
        return found == parameters.end() ? std::string() : found->second;
    }
};

/// Offers, sets up and makes the procedures of one type.
class IProcedureFactory {
public:
    virtual ~IProcedureFactory() = default;

    /// Saved plans name the factory by it.
    virtual std::string getName() const = 0;
    virtual IProcedure::Type getType() const = 0;

    // Without an element the question is about the aircraft's own position.
    virtual bool areProceduresPossible(IChartElement* /*element*/) const { return false; }
    virtual std::vector<IndicatedProcedure> getPossibleProcedures(IChartElement* /*element*/,
                                                                  int /*chartIndex*/) {
        return {};
    }
    virtual void renderPreview(const IndicatedProcedure* offer, irr::core::recti rectangle) = 0;

    enum SetupResult { Cancelled = 0, InsertAfterCurrent = 1, InsertShortest = 2 };
    /// Asks the user whatever the offer leaves open, and keeps the answers for Create(). The element may be
    /// null.
    virtual SetupResult setup(IndicatedProcedure& /*offer*/, IChartElement* /*element*/) { return Cancelled; }
    virtual std::unique_ptr<IProcedure> Create() = 0;
    /// Number `index` of a saved plan. The chart may be null; so may the answer, which skips the record.
    virtual std::unique_ptr<IProcedure> CreateFromIni(IChart* chart, const IniFile* file,
                                                      const std::string& section, unsigned index) = 0;
    /// Gives a new procedure its turn rate, speed, tolerances and checks.
    virtual void writeGeneralValues(IProcedure* procedure) const = 0;

    virtual void OnScreenChanged() {}
};
