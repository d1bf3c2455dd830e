#pragma once

#include <string>
#include <vector>

#include "foundation/text/IniFile.h"

class IChartElement;
class IChartElementSource;

/// The ids of the last 15 chart elements that the pilot chose. Their file holds 15 int32, the newest first
/// and `noChartElement` for none; every change is written at once, if it can be. An id names another element
/// in next month's charts and on another disk, so a second file, "recent.ini", tells which one was chosen.
class RecentList {
public:
    explicit RecentList(std::string path);

    /// Takes over the ids that the chosen elements have in these charts. Those from a version that kept no
    /// second file count as they are. Called when the charts have been loaded.
    void identify(IChartElementSource& chart);

    /// The newest first.
    const std::vector<int>& getIds() const { return ids_; }
    /// Those that still name what was chosen.
    std::vector<int> findIn(IChartElementSource& chart) const;

    void add(int id, const IChartElement* element = nullptr);
    /// Forgets `id`, which the element that had `lastId` takes over.
    void OnCustomElementDeleted(int id, int lastId);
    void clear();

private:
    /// Nothing when it isn't known. The user's own elements need none: they are on no other disk.
    const std::string& getChosen(int id) const { return chosen_.get("", std::to_string(id)); }
    void save() const;

    const std::string path_;
    std::vector<int> ids_;
    IniFile chosen_;  // by id: name and position
};
