#include "weather/sources/FISWebSource.h"

#include <iostream>
#include <utility>

#include "foundation/text/XMLParser.h"
#include "foundation/text/strings.h"
#include "net/web/url.h"
#include "weather/reports/Metar.h"
#include "weather/reports/Taf.h"

namespace {

constexpr double shutDownSecs = 1;

/// Makes a report of each "raw_text" element.
class MetarTafParseCallback final : public IParsingCallback {
public:
    MetarTafParseCallback(bool isMetar, std::vector<std::unique_ptr<AMetarTafBase>>& target)
        : isMetar_(isMetar), target_(target) {}

    /// A hotel's Wi-Fi, for one, answers with a page of its own.
    bool isFromService() const { return isFromService_; }

    void OnOpenTag(XMLParser* parser) override {
        const XMLTag& tag = *parser->getCurrentDOM();
        isFromService_ |= (!tag.parent && tag.name == "response") || tag.name == "raw_text";
    }

    void OnCloseTag(XMLParser* parser) override {
        const XMLTag& tag = *parser->getCurrentDOM();
        if (tag.name != "raw_text") return;
        const AMetarTafBase::Lines lines = splitReport(tag.text + ' ' + tag.cdata, " \n\t\r");
        if (isMetar_)
            target_.push_back(std::make_unique<Metar>(lines));
        else
            target_.push_back(std::make_unique<Taf>(lines));
    }

private:
    const bool isMetar_;
    std::vector<std::unique_ptr<AMetarTafBase>>& target_;
    bool isFromService_ = false;
};

}  // namespace

FISWebSource::FISWebSource(std::function<std::string()> getAddress)
    : getAddress_(std::move(getAddress)), retriever_(shutDownSecs) {}

FISWebSource::~FISWebSource() = default;

bool FISWebSource::requestFISData(const Stations& stations) {
    error_ = URLRetriever::NoError;
    stations_ = stations;
    if (stations_.empty()) return true;
    std::cout << "request metars: " << makeURL(Query::Metars) << '\n';
    return start(Query::Metars);
}

std::string FISWebSource::makeURL(Query query) const {
    std::string url =
        getAddress_() + (query == Query::Metars
                             ? "?dataSource=metars&requestType=retrieve&hoursBeforeNow=24"
                               "&mostRecentForEachStation=postfilter&format=xml&stationString="
                             : "?dataSource=tafs&requestType=retrieve&format=xml&hoursBeforeNow=24"
                               "&mostRecentForEachStation=postfilter&stationString=");
    const char* separator = "";
    for (const auto& [identifier, elementId] : stations_)
        url += std::exchange(separator, ",") + percentEncode(convertStringToUpper(identifier));
    return url;
}

bool FISWebSource::start(Query query) {
    const bool started = retriever_.execute(nullptr, std::make_unique<URLRetriever::URL>(makeURL(query)));
    if (started)
        queryState_ = query;
    else
        error_ = URLRetriever::ConnectionError;
    return started;
}

IFISDataSource::Progress FISWebSource::update() {
    if (queryState_ == Query::None || !retriever_.isFinished()) return Progress::None;
    const auto reply = std::static_pointer_cast<const URLRetriever::ReturnBuffer>(retriever_.getResult());
    if (!reply) return Progress::None;

    const bool isMetar = std::exchange(queryState_, Query::None) == Query::Metars;
    const bool hasReply = reply->error == URLRetriever::NoError && !reply->hasNothing;
    error_ = hasReply ? readReports(reply->bytes, isMetar) : reply->error;
    if (error_ != URLRetriever::NoError) return Progress::Failed;

    // After clear() no station is left, and a query without one would be for the whole world.
    if (!isMetar || stations_.empty()) return Progress::Complete;
    return start(Query::Tafs) ? Progress::None : Progress::Failed;
}

URLRetriever::Error FISWebSource::readReports(const std::string& reply, bool isMetar) {
    MetarTafParseCallback collector(isMetar, reports_);
    XMLParser parser(&collector);
    for (const char ch : reply) parser.parse(ch);
    if (!collector.isFromService()) return URLRetriever::ConnectionError;
    return parser.getCurrentDOM() ? URLRetriever::TimeoutError : URLRetriever::NoError;
}

const char* FISWebSource::getLastErrorMessage() const {
    switch (error_) {
        case URLRetriever::ConnectionError:
            return "Connection error: Please check your internet connection.\n"
                   "In case third party servers are down: Please try again later.";
        case URLRetriever::TimeoutError:
            return "Timeout: Complete result not received in acceptable time.";
        default:
            return "No error";
    }
}

std::vector<const AMetarTafBase*> FISWebSource::getLastMetarTafs() const {
    std::vector<const AMetarTafBase*> reports;
    for (const auto& report : reports_) reports.push_back(report.get());
    return reports;
}

void FISWebSource::clear() {
    reports_.clear();
    stations_.clear();
}
