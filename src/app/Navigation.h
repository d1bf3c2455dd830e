#pragma once

#include "panels/INavigation.h"

class Context;

/// Route and ground as the instruments see them. Asks the managers that are there at the moment.
class Navigation final : public INavigation {
public:
    explicit Navigation(const Context& context) : context_(context) {}

    std::optional<double> getBearing() const override { return {}; }
    std::optional<int> getETE() const override { return {}; }
    std::optional<double> getLength() const override { return {}; }
    std::wstring_view getTarget() const override { return {}; }
    std::optional<double> getTerrainElevation() const override;
    std::optional<bool> isKept(Quantity) const override { return {}; }

private:
    const Context& context_;
};
