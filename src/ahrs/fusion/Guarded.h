#pragma once

#include <mutex>

/// A value that can be reached only under its mutex.
template <class Value>
class Guarded {
public:
    /// Holds the mutex for as long as it lives.
    class Access {
    public:
        Access(std::mutex& mutex, Value& value) : lock_(mutex), value_(value) {}
        Value* operator->() const { return &value_; }
        Value& operator*() const { return value_; }

    private:
        std::lock_guard<std::mutex> lock_;
        Value& value_;
    };

    Access lock() { return {mutex_, value_}; }

    Value copy() const {
        const std::lock_guard lock(mutex_);
        return value_;
    }

private:
    mutable std::mutex mutex_;
    Value value_{};
};
