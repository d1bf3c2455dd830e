#pragma once

#include <string>

#include "panels/INavigation.h"

class Context;
class IProcedure;

/// Route and ground as the instruments see them.
class Navigation final : public INavigation {
public:
    explicit Navigation(const Context& context) : context_(context) {}

    std::optional<double> getBearing() const override;
    std::optional<int> getETE() const override;
    std::optional<double> getLength() const override;
    std::wstring_view getTarget() const override;
    std::optional<double> getTerrainElevation() const override;
    std::optional<bool> isKept(Quantity quantity) const override;

private:
    const IProcedure& getProcedure() const;

    const Context& context_;
    mutable std::string targetUtf8_;
    mutable std::wstring target_;  // converted only when it changes: it is asked for in every frame
};
