#pragma once

#include <atomic>
#include <future>
#include <optional>
#include <vector>

#include "updates/packages/Mirror.h"
#include "updates/packages/Package.h"

/// Asks the mirrors in turn for their catalogue, on a thread of its own: a download may take hours.
class CatalogueLoader {
public:
    explicit CatalogueLoader(std::vector<Mirror> mirrors)
        : catalogue_(std::async(std::launch::async,
                                [this, mirrors = std::move(mirrors)] { return load(mirrors); })) {}
    /// Ends within a second.
    ~CatalogueLoader() { abort_ = true; }

    bool isDone() const { return catalogue_.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }
    /// Once, when it is done. Nothing when no mirror has one.
    std::optional<std::vector<Package>> take() { return catalogue_.get(); }

private:
    std::optional<std::vector<Package>> load(const std::vector<Mirror>& mirrors) const {
        for (const Mirror& mirror : mirrors)
            if (auto catalogue = parseCatalogue(mirror.readList("catalogue.json", abort_).value_or("")))
                return catalogue;
        return std::nullopt;
    }

    std::atomic<bool> abort_ = false;
    std::future<std::optional<std::vector<Package>>> catalogue_;  // its destructor waits for the thread
};
