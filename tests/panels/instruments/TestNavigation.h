/*
 * Answers each navigation query with the member that a test last assigned; nothing is computed,
 * and an optional left unset means unknown.
 */
#pragma once

#include <array>

#include "panels/INavigation.h"

/// Knows what the test says.
class TestNavigation : public INavigation {
public:
    std::optional<double> getBearing() const override { return bearing; }
    std::optional<int> getETE() const override { return ete; }
    std::optional<double> getLength() const override { return length; }
    std::wstring_view getTarget() const override { return target; }
    std::optional<double> getTerrainElevation() const override { return terrainElevation; }
    std::optional<bool> isKept(Quantity quantity) const override { return kept[quantity]; }

    std::optional<double> bearing;
    std::optional<int> ete;
    std::optional<double> length;
    // Only a view: the text assigned here must outlive its use.
    std::wstring_view target;
    std::optional<double> terrainElevation;
    // Indexed by Quantity, without a bounds check.
    std::array<std::optional<bool>, 3> kept;
};
