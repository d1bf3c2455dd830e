#include <algorithm>
#include <regex>
#include <utility>
#include <vector>

#include "aircraft/ILogbookHost.h"
#include "aircraft/LogbookManager.h"
#include "aircraft/durations.h"
#include "foundation/files/files.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/CSVParser.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"

const std::array<const wchar_t*, LogbookManager::columnCount> LogbookManager::labels = {
    L"Date",
    L"Aircraft Model",
    L"Registration",
    L"Departure Place",
    L"Departure Time\n(UTC)",
    L"Arrival Place",
    L"Arrival Time\n(UTC)",
    L"Total Time",
    L"Total Time\n(decimal)",
    L"#Landings",
    L"Remarks",
};

const std::array<LogbookManager::Format, LogbookManager::columnCount> LogbookManager::types = {
    DAY, TEXT, TEXT, MULTILINE_TEXT, TIME, MULTILINE_TEXT, TIME, TIME, DECIMAL, INTEGER, MULTILINE_TEXT,
};

const std::array<const char*, LogbookManager::formatCount> LogbookManager::pattern = {
    ".*",
    ".*",
    "[0-9][0-9][0-9][0-9]-[0-9][0-9]-[0-9][0-9]",
    "[0-9][0-9]:[0-9][0-9]:[0-9][0-9]",
    "[+-]?[0-9]+",
    "[+-]?([0-9]*[.])?[0-9]+",
};

const std::array<const wchar_t*, LogbookManager::formatCount> LogbookManager::dauPattern = {
    L"",
    L"",
    L"YYYY-MM-DD (Y=year, M=month, D=day)",
    L"HH:MM:SS (H=hour, M=minute, S=second)",
    L"integer number",
    L"decimal number",
};

bool LogbookManager::isWellFormed(const std::string& text, Format format) {
    if (format == TEXT || format == MULTILINE_TEXT) return true;  // "." matches no line end
    constexpr std::size_t longest = 100;  // std::regex calls itself for each character
    static const std::vector<std::regex> expressions(pattern.begin(), pattern.end());  // slow to make
    return text.size() <= longest && std::regex_match(text, expressions[format]);
}

void LogbookManager::recalculateTotalTime(Entry& entry) {
    if (entry[ARRIVAL_TIME].empty()) return;  // would count as midnight
    entry[TOTAL_TIME] = createTimeString(getSecondsBetween(entry[DEPARTURE_TIME], entry[ARRIVAL_TIME]));
    entry[TOTAL_HOURS] = convertTimeToDecimalHours(entry[TOTAL_TIME]);
}

// Changes

bool LogbookManager::setText(std::string_view key, Column column, std::string text) {
    const auto found = entries_.find(key);
    if (found == entries_.end()) return false;
    Entry changed = found->second;
    changed[column] = std::move(text);
    if (column == DATE || column == DEPARTURE_TIME || column == ARRIVAL_TIME) recalculateTotalTime(changed);

    const std::string newKey = getKeyFromEntry(changed);
    if (newKey != found->first && entries_.contains(newKey)) return false;
    found->second = std::move(changed);
    auto node = entries_.extract(found);  // the entry stays where openEntry_ may point to
    node.key() = newKey;
    entries_.insert(std::move(node));
    return true;
}

void LogbookManager::removeEntry(std::string_view key) {
    const auto found = entries_.find(key);
    if (found == entries_.end()) return;
    if (&found->second == openEntry_) stopLogging(true);
    entries_.erase(found);
}

void LogbookManager::removeAllEntries() {
    stopLogging(true);
    entries_.clear();
}

bool LogbookManager::merge(std::string_view firstKey, std::string_view secondKey) {
    const auto first = entries_.find(firstKey), second = entries_.find(secondKey);
    if (first == entries_.end() || second == entries_.end() || first == second) return false;
    Entry& joined = first->second;
    const Entry& other = second->second;
    for (const Column column : {DATE, AIRCRAFT_MODEL, REGISTRATION})
        if (joined[column] != other[column]) return false;
    if (openEntry_ == &joined || openEntry_ == &other) stopLogging(true);

    joined[ARRIVAL_PLACE] = other[ARRIVAL_PLACE];
    joined[ARRIVAL_TIME] = other[ARRIVAL_TIME];
    joined[TOTAL_TIME] = addTimeFields(joined[TOTAL_TIME], other[TOTAL_TIME]);
    joined[TOTAL_HOURS] = convertTimeToDecimalHours(joined[TOTAL_TIME]);
    recalculateTotalTime(joined);
    joined[LANDINGS] = std::to_string(std::int64_t{convertStringTo<int>(joined[LANDINGS])} +
                                      convertStringTo<int>(other[LANDINGS]));
    const bool bothRemark = !joined[REMARKS].empty() && !other[REMARKS].empty();
    joined[REMARKS] += (bothRemark ? "\n" : "") + other[REMARKS];
    entries_.erase(second);
    return true;
}

// The table

/// On a thread of its own, since cheap cards pause for seconds.
void LogbookManager::startSaving() {
    const auto write = [earlier = saving_, path = path_, table = exportCSV()]() mutable {
        if (const auto before = std::exchange(earlier, {}); before.valid()) before.wait();
        return replaceFile(path, table);
    };
    saving_ = std::async(write);
    // No thread could be started.
    if (saving_.wait_for(std::chrono::seconds(0)) == std::future_status::deferred) saving_.wait();
}

void LogbookManager::save() {
    startSaving();
    saving_.wait();
}

/// Waits for a moment, so that a failure is told at once where it can be.
void LogbookManager::saveInFlight() {
    constexpr double halfAFrameSecs = 0.02;
    startSaving();
    const double start = steadyClock_();
    while (saving_.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready &&
           steadyClock_() - start < halfAFrameSecs)
        continue;
    isResultDue_ = saving_.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

/// For a disk that was slow to fail.
void LogbookManager::tellOfLateFailure() {
    if (!isResultDue_ || saving_.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    isResultDue_ = false;
    if (!saving_.get()) host_.showMessage(savingFailed);
}

bool LogbookManager::isSaved() const {
    const bool isKnown =
        saving_.valid() && saving_.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    return !isKnown || saving_.get();
}

static std::string quote(std::string_view text) { return '"' + replaceString(text, "\"", "\"\"") + '"'; }

std::string LogbookManager::writeCSV(const Entries& entries) {
    std::string table;
    const auto endText = [&table](int column) { table += column == columnCount - 1 ? "\r\n" : ","; };
    for (int column = 0; column < columnCount; ++column) {
        table += quote(convertWStringToUtf8String(labels[column]));
        endText(column);
    }
    for (const auto& [key, entry] : entries) {
        for (int column = 0; column < columnCount; ++column) {
            table += quote(entry[column]);
            endText(column);
        }
    }
    return table;
}

bool LogbookManager::exportCSVToFile(const std::string& path) const { return replaceFile(path, exportCSV()); }

bool LogbookManager::importCSV(std::string_view text, bool merge) {
    Entries imported;
    if (!isLogbook(text) || !readCSV(text, imported)) return false;
    stopLogging(true);
    if (!merge) entries_.clear();
    entries_.merge(imported);
    return true;
}

std::string LogbookManager::mergeCSV(std::string_view table, std::string_view other) {
    Entries entries, others;
    readCSV(table, entries);
    readCSV(other, others);
    entries.merge(others);
    return writeCSV(entries);
}

/// Tells the user of a malformed date or departure time. Old flights may have none.
static std::wstring findMistake(const LogbookManager::Entry& entry) {
    constexpr std::size_t longestShown = 20;
    for (const auto column : {LogbookManager::DATE, LogbookManager::DEPARTURE_TIME}) {
        const std::string& text = entry[column];
        const LogbookManager::Format format = LogbookManager::types[column];
        if (text.empty() || LogbookManager::isWellFormed(text, format)) continue;
        const bool hasSemicolons = text.find(';') != text.npos;
        return replaceString(LogbookManager::labels[column], L"\n", L" ") + L": \"" +
               convertUtf8ToWString(text).substr(0, longestShown) + L"\" should be " +
               (hasSemicolons ? L"separated by commas." : LogbookManager::dauPattern[format]);
    }
    return {};
}

bool LogbookManager::importCSVFromFile(const std::string& path, bool merge, std::wstring* mistake) {
    const auto text = readFile(path, longestFile);
    if (!text) return false;
    Entries imported;
    const bool isWhole = readCSV(*text, imported);
    for (const auto& [key, entry] : imported) {
        const std::wstring found = findMistake(entry);
        if (found.empty()) continue;
        if (mistake) *mistake = found;
        return false;
    }
    return isWhole && importCSV(*text, merge);
}

bool LogbookManager::isLogbook(std::string_view text) {
    CSVParser parser(',');
    const bool hasFlight =
        std::ranges::any_of(text, [&parser](char ch) { return parser.parse(ch); }) || parser.parse('\n');
    const std::vector<std::string>& line =
        parser.getCurrentCSVLine();  // one field more than there are labels
    return line.size() == columnCount + 1 || (hasFlight && isWellFormed(line[DATE], types[DATE]));
}

/// Takes what it can. False when the text ends in the middle of a line or has lost bytes
/// to a failing disk. The last line may lack its end: with as many fields as there are labels it is whole.
bool LogbookManager::readCSV(std::string_view text, Entries& entries) {
    CSVParser parser(',');
    const auto takeLine = [&] {
        Entry entry;
        const std::size_t count = std::min(parser.getFieldCount(), entry.size());
        std::copy_n(parser.getCurrentCSVLine().begin(), count, entry.begin());
        entries.try_emplace(getKeyFromEntry(entry), entry);
    };
    for (const char ch : text)
        if (parser.parse(ch)) takeLine();
    if (text.find('\0') != text.npos) return false;
    if (!parser.parse('\n')) return false;  // still within quotation marks, or in the line of labels
    const bool isWhole =
        text.ends_with('\n') || parser.getFieldCount() + 1 >= parser.getCurrentCSVLine().size();
    if (isWhole && !text.ends_with('\n')) takeLine();
    return isWhole;
}
