#include "procedures/search/RecentList.h"

#include <algorithm>
#include <cstdint>
#include <cstdio>

#include "charts/chartElementId.h"
#include "foundation/files/ByteReader.h"
#include "foundation/files/ByteWriter.h"
#include "foundation/files/Logger.h"
#include "foundation/files/files.h"
#include "foundation/files/replaceFile.h"

constexpr std::size_t capacity = 15;

RecentList::RecentList(std::string path) : path_(std::move(path)) {
    constexpr std::size_t sizeLimit = 4096;
    const std::string bytes = readFile(path_, sizeLimit).value_or("");
    ByteReader reader(bytes);
    while (reader.left() >= sizeof(std::int32_t) && ids_.size() < capacity)
        if (const int id = reader.little<std::int32_t>(); id != noChartElement) ids_.push_back(id);
}

void RecentList::add(int id) {
    std::erase(ids_, id);
    ids_.insert(ids_.begin(), id);
    if (ids_.size() > capacity) ids_.pop_back();
    save();
}

void RecentList::OnCustomElementDeleted(int id, int lastId) {
    std::erase(ids_, id);
    std::ranges::replace(ids_, lastId, id);
    save();
}

void RecentList::clear() {
    ids_.clear();
    std::remove(path_.c_str());
}

void RecentList::save() const {
    ByteWriter writer;
    for (std::size_t i = 0; i < capacity; ++i)
        writer.little<std::int32_t>(i < ids_.size() ? ids_[i] : noChartElement);
    if (!replaceFile(path_, writer.getBytes())) writeLog("Unable to write " + path_ + "\n");
}
