#pragma once

#include <string>
#include <vector>

/// The ids of the last 15 chart elements that the pilot chose. Their file holds 15 int32, the newest first
/// and `noChartElement` for none; every change is written at once, if it can be.
class RecentList {
public:
    explicit RecentList(std::string path);

    /// The newest first.
    const std::vector<int>& getIds() const { return ids_; }
    void add(int id);
    /// Forgets `id`, which the element that had `lastId` takes over.
    void OnCustomElementDeleted(int id, int lastId);
    void clear();

private:
    void save() const;

    const std::string path_;
    std::vector<int> ids_;
};
