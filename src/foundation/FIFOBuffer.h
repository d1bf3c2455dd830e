#pragma once

#include <algorithm>
#include <cstddef>
#include <utility>
#include <vector>

/// Always holds the last `capacity` values, at first copies of `initial`.
template <class Value>
class FIFOBuffer {
public:
    FIFOBuffer(int capacity, const Value& initial) : values_(std::max(capacity, 1), initial) {}

    /// Takes the place of the oldest value.
    void push(Value value) {
        newest_ = (newest_ == 0 ? values_.size() : newest_) - 1;
        values_[newest_] = std::move(value);
    }

    /// The value pushed `age` pushes before the newest one, which is [0].
    Value& operator[](std::size_t age) { return values_[(newest_ + age) % values_.size()]; }
    const Value& operator[](std::size_t age) const { return values_[(newest_ + age) % values_.size()]; }

    std::size_t size() const { return values_.size(); }

private:
    std::vector<Value> values_;
    std::size_t newest_ = 0;
};
