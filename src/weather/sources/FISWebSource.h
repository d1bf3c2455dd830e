#pragma once

#include <functional>
#include <memory>

#include "net/web/URLRetriever.h"
#include "weather/sources/IFISDataSource.h"

/// Asks an aviation weather service on the web: first for the METARs of the stations, then for their TAFs.
class FISWebSource final : public IFISDataSource {
public:
    /// The address is all that stands before the question mark of a query.
    explicit FISWebSource(std::function<std::string()> getAddress);
    ~FISWebSource() override;

    bool requestFISData(const Stations& stations) override;
    Progress update() override;

    const char* getLastErrorMessage() const override;
    std::vector<const AMetarTafBase*> getLastMetarTafs() const override;
    void clear() override;

private:
    enum class Query { None, Metars, Tafs };

    std::string makeURL(Query query) const;
    bool start(Query query);
    /// Fails when the reply breaks off or isn't the service's.
    URLRetriever::Error readReports(const std::string& reply, bool isMetar);

    const std::function<std::string()> getAddress_;
    URLRetriever retriever_;
    Query queryState_ = Query::None;  // the one under way
    URLRetriever::Error error_ = URLRetriever::NoError;
    Stations stations_;
    std::vector<std::unique_ptr<AMetarTafBase>> reports_;
};
