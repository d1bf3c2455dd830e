/*
 * Times the triangulation of a jagged outline at three sizes.
 */
#include "foundation/math/polygons.h"

#include <benchmark/benchmark.h>

#include <cmath>

/// A lake with as many points on its shore as the argument says.
static void fillRaggedPolygon(benchmark::State& state) {
    const auto count = static_cast<int>(state.range(0));
    Triangulate::Points shore;
    for (int i = 0; i < count; ++i) {
        const double angle = 2 * irr::core::PI64 * i / count;
        // Stays between 350 and 650 while the angle only grows, so the shore never crosses itself.
        const double radius = 500 + 100 * std::sin(7 * angle) + 50 * std::sin(i * i);
        shore.push_back(irr::core::vector2df(radius * std::cos(angle), radius * std::sin(angle)));
    }
    Triangulate::Points triangles;
    triangles.reallocate(65536);
    for (auto _ : state) {
        // Empties the list but keeps its storage, which is ample: 2000 points make 1998 triangles,
        // or 5994 corners.
        triangles.set_used(0);
        benchmark::DoNotOptimize(Triangulate::Process(shore, triangles));
    }
}
BENCHMARK(fillRaggedPolygon)->Arg(50)->Arg(500)->Arg(2000);
