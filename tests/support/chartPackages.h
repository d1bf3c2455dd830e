#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

#include "charts/IChartElement.h"
#include "charts/packages/ChartPackageWriter.h"
#include "support/TemporaryFolder.h"

/// Installs the elements as a chart package in ".Aurilon/ChartData/" of a ProgramHome or any other folder. In
/// the first package by name they have the ids 0, 1, 2 and so on. A program that runs already sees them after
/// `context.chart->reloadPackages()`.
inline void installChartPackage(const TemporaryFolder& home,
                                const std::vector<std::reference_wrapper<const IChartElement>>& elements,
                                const std::string& name = "test", const std::string& vendor = "Test") {
    ChartPackageWriter writer;
    for (const IChartElement& element : elements) ASSERT_TRUE(writer.add(element));
    ASSERT_TRUE(writer.install(home.path(".Aurilon/ChartData/"), name, {vendor, name}));
}
