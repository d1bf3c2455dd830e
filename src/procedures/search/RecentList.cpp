#include "procedures/search/RecentList.h"

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <limits>
#include <sstream>

#include "charts/IChartElement.h"
#include "charts/IChartElementSource.h"
#include "foundation/files/ByteReader.h"
#include "foundation/files/ByteWriter.h"
#include "foundation/files/Logger.h"
#include "foundation/files/files.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/strings.h"

constexpr std::size_t capacity = 15;

static std::string getName(const IChartElement& element) {
    return element.getTrieInsertionNameCount() > 0 ? element.getTrieInsertionName(0) : "";
}

static std::string describeElement(const IChartElement& element) {
    constexpr int digits = 5;
    const ChartPosition position = element.getPosition();
    return roundToString(position.longitude, digits) + " " + roundToString(position.latitude, digits) + " " +
           getName(element);
}

RecentList::RecentList(std::string path) : path_(std::move(path)) {
    constexpr std::size_t sizeLimit = 4096;
    const std::string bytes = readFile(path_, sizeLimit).value_or("");
    ByteReader reader(bytes);
    const IniFile chosen(path_ + ".ini");
    while (reader.left() >= sizeof(std::int32_t) && ids_.size() < capacity) {
        const int id = reader.little<std::int32_t>();
        if (id == noChartElement) continue;
        ids_.push_back(id);
        chosen_.set("", std::to_string(id), chosen.get("", std::to_string(id)));
    }
}

/// `noChartElement` when the charts don't have it. They may have moved it a little.
static int findAgain(IChartElementSource& chart, int id, const std::string& chosen) {
    const IChartElement* const former = chart.getChartElement(id);
    if (id < 0 || (former && (chosen.empty() || describeElement(*former) == chosen))) return id;
    constexpr double correctedNm = 3;
    std::istringstream description(chosen);
    ChartPosition position;
    std::string name;
    description >> position.longitude >> position.latitude >> std::ws;
    if (!std::getline(description, name)) return noChartElement;
    for (const int other : chart.findChartElementsInVicinity(position, correctedNm, false, true))
        if (const IChartElement* const element = chart.getChartElement(other);
            other >= 0 && element && getName(*element) == name)
            return other;
    return noChartElement;
}

/// What is missing may be back with its disk, so it stays, but its id may be another's now.
void RecentList::identify(IChartElementSource& chart) {
    std::vector<int> ids;
    const auto isUsed = [&ids](int id) { return std::ranges::count(ids, id) > 0; };
    for (const int id : ids_) {
        const int found = findAgain(chart, id, getChosen(id));
        ids.push_back(isUsed(found) ? noChartElement : found);
    }
    IniFile chosen;
    int idOfNothing = std::numeric_limits<int>::max();
    for (std::size_t i = 0; i < ids.size(); ++i) {
        const bool isPackaged = ids[i] >= 0;
        while (isUsed(idOfNothing)) --idOfNothing;
        if (ids[i] == noChartElement) ids[i] = isUsed(ids_[i]) ? idOfNothing : ids_[i];
        chosen.set("", std::to_string(ids[i]),
                   isPackaged ? describeElement(*chart.getChartElement(ids[i])) : getChosen(ids_[i]));
    }
    if (ids == ids_ && chosen.getSections() == chosen_.getSections()) return;
    ids_ = std::move(ids);
    chosen_ = std::move(chosen);
    save();
}

std::vector<int> RecentList::findIn(IChartElementSource& chart) const {
    std::vector<int> found = ids_;
    std::erase_if(found, [&](int id) {
        const IChartElement* const element = chart.getChartElement(id);
        return !element || (id >= 0 && describeElement(*element) != getChosen(id));
    });
    return found;
}

void RecentList::add(int id, const IChartElement* element) {
    std::erase(ids_, id);
    ids_.insert(ids_.begin(), id);
    if (ids_.size() > capacity) ids_.pop_back();
    chosen_.set("", std::to_string(id), element && id >= 0 ? describeElement(*element) : "");
    save();
}

void RecentList::OnCustomElementDeleted(int id, int lastId) {
    std::erase(ids_, id);
    std::ranges::replace(ids_, lastId, id);
    save();
}

void RecentList::clear() {
    ids_.clear();
    for (const std::string& path : {path_, path_ + ".ini"}) std::remove(path.c_str());
}

/// The second file first: an id without its element would be taken for one of an earlier version. The pilot
/// chooses in flight, so nothing waits for the disk: after a power cut the list may be gone.
void RecentList::save() const {
    IniFile chosen;
    ByteWriter writer;
    for (std::size_t i = 0; i < capacity; ++i)
        writer.little<std::int32_t>(i < ids_.size() ? ids_[i] : noChartElement);
    for (const int id : ids_)
        if (!getChosen(id).empty()) chosen.set("", std::to_string(id), getChosen(id));
    constexpr bool waitForDisk = false;
    if (!replaceFile(path_ + ".ini", chosen.toString(), waitForDisk) ||
        !replaceFile(path_, writer.getBytes(), waitForDisk))
        writeLog("Unable to write " + path_ + "\n");
}
