#pragma once

#include <tuple>

#include "panels/Navigation.h"
#include "view3d/FlightData.h"

class Context;

/// Keeps a view's FlightData up to date. Allocates only when a text changes.
class FlightReader {
public:
    FlightReader(const Context& context, FlightData& flight) : context_(context), flight_(flight) {}

    /// All but the safe altitude.
    void update();

private:
    void readPose();
    void readSpeeds();
    void readAltitudes();
    void readDirections();
    void readProfile();
    void readGuidance();

    const Context& context_;
    const Navigation navigation_{context_};
    FlightData& flight_;

    // What the altimeter's text was made of: source, pressure and its unit
    std::optional<std::tuple<int, double, int>> altimeter_;
};
