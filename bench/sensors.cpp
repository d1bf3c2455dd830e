/*
 * Times two pieces of work on sensor records, with no sensor involved: a GPS_Data that is
 * serialized and parsed again, and a traffic warning computed over 1000 targets. The data is set
 * up before the loops and stays the same in each iteration.
 */
#include <benchmark/benchmark.h>

#include "foundation/geo/units.h"
#include "foundation/text/UnitConverter.h"
#include "sensors/core/trafficWarning.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/Traffic_Data.h"

/// A fix is written and read again.
static void recordFix(benchmark::State& state) {
    GPS_Data sent, received;
    for (auto _ : state) {
        benchmark::DoNotOptimize(received.deserialize(sent.serialize()));
        // This makes the compiler treat the parsed record as used, so that it cannot drop the
        // writes to it.
        benchmark::DoNotOptimize(received);
    }
}
BENCHMARK(recordFix);

/// More targets than any sky holds, none of them near: the usual case, in every frame.
static void watchTraffic(benchmark::State& state) {
    Traffic_Data traffic;
    for (std::uint32_t address = 0; address < 1000; ++address) {
        TrafficElement& target = traffic.targets[address];
        // The targets spread from 12 to 12.999 degrees east on the own latitude. The own aircraft
        // is at 11, and a degree there is about 40 NM, so even the nearest is that far away.
        target.longitude = 12 + address * 0.001;
        target.latitude = 48;
        target.altitude = 3000;
        target.name = "D-EFGH";
    }
    OwnFlight own;
    own.aircraft.callsign = "D-EABC";
    own.position = {11, 48};
    own.seaLevelPressure = standardPressure;
    const units::UnitConverter unitConverter(true);
    for (auto _ : state) benchmark::DoNotOptimize(calcTrafficWarning(traffic, own, 10000, unitConverter));
}
BENCHMARK(watchTraffic)->Unit(benchmark::kMicrosecond);
