#pragma once

#include <functional>
#include <span>

class AreaTree;
class SubChart;

/// Whoever waits for a chart to load.
struct ChartLoadingObserver {
    /// Between the long steps.
    std::function<void()> keepAlive = [] {};
    /// Very often while a package's static area data are computed, from 0 to 1.
    std::function<void(const SubChart& package, double progress)> showProgress = [](const SubChart&, double) {
    };
};

/// Enters the elements of the packages into the tree without loading them: a package lists its elements by
/// leaf, and their ElementInfo, the static area data, are kept in a file beside that list. They are computed
/// when that file is missing, outdated or unfinished, and for all packages when one file doesn't fit its
/// list.
void mergeAreaTree(std::span<SubChart> packages, AreaTree& tree, const ChartLoadingObserver& observer);
