#pragma once

#include <optional>
#include <string_view>

/// What instruments show of the route and of the ground below. Everything may be unknown.
class INavigation {
public:
    virtual ~INavigation() = default;

    /// Degrees to where the route leads next.
    virtual std::optional<double> getBearing() const = 0;
    /// Seconds to the end of the route.
    virtual std::optional<int> getETE() const = 0;
    /// Nautical miles to the end of the route.
    virtual std::optional<double> getLength() const = 0;
    /// What the route leads to next, as the chart calls it. Empty when that is no element of the chart.
    /// Valid until the next call.
    virtual std::wstring_view getTarget() const = 0;

    /// Metres above mean sea level.
    virtual std::optional<double> getTerrainElevation() const = 0;

    /// What the procedure flown tells the pilot to keep.
    enum Quantity { Altitude, Course, GroundSpeed };
    /// Whether the aircraft does so. None while nobody watches it.
    virtual std::optional<bool> isKept(Quantity quantity) const = 0;
};
