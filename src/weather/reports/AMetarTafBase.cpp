#include "weather/reports/AMetarTafBase.h"

#include <algorithm>
#include <initializer_list>

#include "gui/hypertext/hti.h"
#include "weather/reports/plainLanguage.h"

namespace {

constexpr std::string_view uglyChars = " =\t_;";

void trimToken(std::string& token) {
    token.erase(0, token.find_first_not_of(uglyChars));
    token.erase(token.find_last_not_of(uglyChars) + 1);
}

std::string joinTokens(const AMetarTafBase::Line& line) {
    std::string text;
    for (const std::string& token : line) text += (&token == &line.front() ? "" : " ") + token;
    return text;
}

std::string findFirstTokenExcept(const AMetarTafBase::Line& line,
                                 std::initializer_list<std::string_view> skipped) {
    for (const std::string& token : line)
        if (std::ranges::find(skipped, token) == skipped.end()) return token;
    return {};
}

/// When it was issued, else from when it holds.
std::optional<ReportIssue::Time> readReportTime(std::string_view token) {
    ReportIssue::Time time{};
    int lastDay = 0, lastHour = 0;
    if (parseIssueTime(time.day, time.hour, time.minute, token) ||
        parseValidity(time.day, time.hour, lastDay, lastHour, token))
        return time;
    return {};
}

}  // namespace

AMetarTafBase::AMetarTafBase(Lines lines) : lines_(std::move(lines)) {
    for (Line& line : lines_) std::ranges::for_each(line, trimToken);
}

std::string AMetarTafBase::getIdentifier() const {
    return lines_.empty() ? "" : findFirstTokenExcept(lines_.front(), {"TAF", "AMD", "COR"});
}

std::string AMetarTafBase::getStation() const {
    // Not always in the first line: an identifier such as FMEE opens a new one.
    for (const Line& line : lines_) {
        std::string station = findFirstTokenExcept(line, {"METAR", "SPECI", "TAF", "AMD", "COR"});
        if (!station.empty()) return station;
    }
    return {};
}

ReportIssue AMetarTafBase::getIssue() const {
    ReportIssue issue;
    for (const Line& line : lines_) {
        for (const std::string& token : line) {
            if (token == "COR" || token == "AMD") issue.correction = 1;
            if (token.size() == 3 && token.starts_with("CC")) issue.correction = token[2] - 'A' + 1;
            if (token.find_first_of("0123456789") != 0) continue;
            if (issue.time) return issue;  // from here on, COR and AMD are remarks
            issue.time = readReportTime(token);
            if (!issue.time) return issue;
        }
    }
    return issue;
}

std::string AMetarTafBase::tokenToString() const {
    std::string text;
    for (const Line& line : lines_) text += (&line == &lines_.front() ? "" : "\n") + joinTokens(line);
    return text;
}

std::string AMetarTafBase::calcHTITranslation(bool raw) const {
    if (raw) return makeHTIText(tokenToString() + '\n');

    constexpr char lightBlueStyle[] = R"(\S0\128\196\255\0\)";
    const std::vector<DecodedLine> decoded = decodeLines(lines_);
    std::string page;
    for (std::size_t i = 0; i < lines_.size(); ++i) {
        if (i > 0) page += '\\';
        page += makeHTIText(joinTokens(lines_[i])) + "\\ " + lightBlueStyle +
                makeHTIText(toPlainLanguage(decoded[i])) + "\\n";
    }
    return page;
}

static bool isProbability(std::string_view token) {
    int percent = 0;
    return parseProbability(percent, token);
}

bool indicatesNewLine(std::string_view token) {
    return token.starts_with("FM") || token == "BECMG" || token == "TEMPO" || token == "INTER" ||
           isProbability(token);
}

AMetarTafBase::Lines splitReport(std::string_view text, std::string_view separators) {
    AMetarTafBase::Lines lines;
    for (std::size_t start = text.find_first_not_of(separators); start != text.npos;) {
        const std::size_t end = text.find_first_of(separators, start);
        const std::string_view token = text.substr(start, end - start);
        const auto belongsToLast = [&] {
            return !indicatesNewLine(token) || (lines.back().size() == 1 && isProbability(lines.back()[0]));
        };
        if (lines.empty() || !belongsToLast()) lines.emplace_back();
        lines.back().emplace_back(token);
        start = text.find_first_not_of(separators, end);
    }
    return lines;
}
