#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "foundation/files/Logger.h"

/// Recycles large arrays among threads. What it holds is freed with it.
template <class Array>
class ArrayAllocationCollector {
public:
    /// The name is for the console, where each new array is told.
    explicit ArrayAllocationCollector(std::string name) : name_(std::move(name)) {}

    /// With any content.
    std::unique_ptr<Array> take() {
        std::unique_lock lock(mutex_);
        if (!free_.empty()) {
            std::unique_ptr<Array> array = std::move(free_.back());
            free_.pop_back();
            return array;
        }
        const int counter = ++counter_;
        lock.unlock();
        constexpr int console = 2;
        writeLog(name_ + " counter: " + std::to_string(counter), console);
        writeLog(name_ + " create Array", console);
        return std::make_unique_for_overwrite<Array>();
    }

    /// Null is allowed.
    void giveBack(std::unique_ptr<Array> array) {
        const std::lock_guard lock(mutex_);
        if (array) free_.push_back(std::move(array));
    }

private:
    const std::string name_;

    std::mutex mutex_;
    std::vector<std::unique_ptr<Array>> free_;
    int counter_ = 0;  // of all arrays made
};
