// The side view draws the box of each airspace along the route in every frame.

#include "bench/support.h"
#include "charts/elements/AirspaceElement.h"
#include "renderers/airspace/AirspaceRenderer.h"
#include "support/RunningProgram.h"

using AirspaceBox = RunningProgram;

TEST_F(AirspaceBox, AllocatesNothingOnceItsClassHasBeenDrawn) {
    AirspaceRenderer renderer(context);
    AirspaceElement airspace;
    // The name is too long for the buffer within a usual std::string, so a copy made while drawing
    // would show up in the count.
    airspace.name = "An airspace with a long name TMZ";
    const auto countAllocations = [&] {
        const long before = allocations;
        for (const char* className : {"D", "PROTECT", "RAS"}) {
            airspace.airspaceClass = className;
            renderer.renderSide(airspace, {50, 50, 300, 150});
        }
        return allocations - before;
    };
    engine::beginFrame(window.driver, 0xffffffff);
    // The first round goes unchecked, as a class may allocate when it is drawn for the first time.
    countAllocations();
    EXPECT_EQ(countAllocations(), 0);
}
