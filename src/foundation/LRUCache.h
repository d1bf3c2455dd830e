#pragma once

#include <cstddef>
#include <functional>
#include <list>
#include <unordered_map>
#include <utility>

/// Keeps the values used last and forgets the others. Null values count like any other.
/// Not locked: a cache belongs to one thread.
template <class Key, class Value, class Hash = std::hash<Key>>
class LRUCache {
public:
    explicit LRUCache(std::size_t capacity) : capacity_(capacity) {}

    /// The value, now the most recent one. Null, and a miss more, when the cache doesn't hold the key.
    /// Valid until the cache changes.
    Value* find(const Key& key) {
        const auto place = places_.find(key);
        if (place == places_.end()) {
            ++misses_;
            return nullptr;
        }
        entries_.splice(entries_.begin(), entries_, place->second);
        return &place->second->second;
    }

    /// Adds the most recent value, in place of an earlier one of the same key. Forgets what is too much then.
    void addElement(const Key& key, Value value) {
        removeElement(key);
        entries_.emplace_front(key, std::move(value));
        places_.emplace(key, entries_.begin());
        forgetSurplus();
    }

    void removeElement(const Key& key) {
        const auto place = places_.find(key);
        if (place == places_.end()) return;
        const auto entry = place->second;
        places_.erase(place);
        entries_.erase(entry);
    }

    template <class IsOutdated>
    void removeIf(IsOutdated isOutdated) {
        std::erase_if(places_, [&](const auto& place) {
            const bool isRemoved = isOutdated(place.second->second);
            if (isRemoved) entries_.erase(place.second);
            return isRemoved;
        });
    }

    /// Leaves the capacity and the misses as they are.
    void clear() {
        places_.clear();
        entries_.clear();
    }

    std::size_t getCapacity() const { return capacity_; }
    void setCapacity(std::size_t capacity) {
        capacity_ = capacity;
        forgetSurplus();
    }

    /// Forgets what was unused for longest until so many are left, or the next one has to stay.
    template <class MayForget>
    void shrink(std::size_t count, MayForget mayForget) {
        while (entries_.size() > count && mayForget(entries_.back().second)) {
            places_.erase(entries_.back().first);
            entries_.pop_back();
        }
    }

    std::size_t getSize() const { return entries_.size(); }
    std::size_t getMissCount() const { return misses_; }

private:
    using Entry = std::pair<Key, Value>;

    void forgetSurplus() {
        shrink(capacity_, [](const Value&) { return true; });
    }

    std::size_t capacity_;
    std::size_t misses_ = 0;
    std::list<Entry> entries_;  // most recent first
    std::unordered_map<Key, typename std::list<Entry>::iterator, Hash> places_;
};
