/*
 * Times work on a flight plan of fifty legs and searches among 86,000 airports, both within a
 * SampleFlight in the shared window. withFlight() sets up the flight and passes its context on,
 * and withLongPlan() adds the legs and runs the benchmark loop itself. The plan benchmarks
 * therefore supply only the body of one iteration, while searchTheWorld() has its own loop and
 * reports its own time.
 */
#include <benchmark/benchmark.h>

#include <chrono>
#include <random>

#include "SampleFlight.h"
#include "charts/IChart.h"
#include "charts/elements/AirportElement.h"
#include "charts/packages/ChartPackageWriter.h"
#include "procedures/ProcedureManager.h"
#include "procedures/direct/DirectProcedure.h"
#include "procedures/search/SearchBoxHandler.h"
#include "sensors/core/SensorManager.h"
#include "support.h"

// The callback has to run the loop over state itself, or skip with an error. The context belongs
// to a local flight, so nothing may keep a reference to it after the callback returns.
static void withFlight(benchmark::State& state, const std::function<void(Context&)>& measure) {
    irr::IrrlichtDevice* device = benchWindow();
    if (!device) return state.SkipWithError("no display");
    SampleFlight flight(*device);
    flight.report();
    flight.getContext().sensorManager->Update();
    measure(flight.getContext());
}

static std::unique_ptr<IProcedure> directTo(ProcedureManager& plan, ChartPosition position) {
    return std::make_unique<DirectProcedure>(position,
                                             plan.findProcedureFactorybyType(IProcedure::TYPE_DIRECT));
}

/// Fifty legs of some 50 NM, in a zigzag.
static void withLongPlan(benchmark::State& state, const std::function<void(ProcedureManager&)>& measured) {
    withFlight(state, [&](Context& context) {
        ProcedureManager& plan = *context.procedureManager;
        plan.edit([&](FlightPlan& legs) {
            // Longitudes run from 11 to 60 while the latitude alternates: i = 1 gives 11, 48.5 and
            // i = 2 gives 12, 48.
            for (int i = 1; i <= 50; ++i) legs.addProcedure(directTo(plan, {10.0 + i, 48 + 0.5 * (i % 2)}));
            // The first leg is made current once, before the loop, so this is not part of the
            // measurement.
            legs.setCurrentProcedure(0);
        });
        for (auto _ : state) measured(plan);
    });
}

static void rebuildLongPlan(benchmark::State& state) {
    withLongPlan(state, [](ProcedureManager& plan) { plan.calculateCourseList(true, false); });
}
BENCHMARK(rebuildLongPlan)->Unit(benchmark::kMillisecond);

static void insertIntoLongPlan(benchmark::State& state) {
    withLongPlan(state, [](ProcedureManager& plan) {
        // Inserting and deleting within one edit leaves the same fifty legs for the next
        // iteration; without the deletion the plan would grow and each round would measure
        // something else.
        plan.edit([&](FlightPlan& legs) {
            // Longitude 35.5 lies halfway between the 25th leg at 35, 48.5 and the 26th at 36, 48,
            // so the shortest place is in the middle of the plan.
            std::unique_ptr<IProcedure> stop = directTo(plan, {35.5, 48});
            // The address is taken before the move, which leaves stop empty, and then serves to
            // name the leg to delete.
            const IProcedure* inserted = stop.get();
            legs.insertShortest(std::move(stop));
            legs.deleteProcedure(inserted);
        });
    });
}
BENCHMARK(insertIntoLongPlan)->Unit(benchmark::kMillisecond);

static void guideAlongPlan(benchmark::State& state) {
    withLongPlan(state, [](ProcedureManager& plan) { plan.Update(false); });
}
BENCHMARK(guideAlongPlan)->Unit(benchmark::kMicrosecond);

/// As many airports as the world has, some of which share a word of their names.
static bool installWorld(Context& context) {
    // A fixed seed makes the same world in every run, so that times can be compared.
    std::mt19937 random(1);
    const auto makeWord = [&](int length) {
        std::string word;
        while (length-- > 0) word += static_cast<char>('A' + random() % 26);
        return word;
    };
    ChartPackageWriter writer;
    for (int i = 0; i < 86000; ++i) {
        AirportElement airport;
        // Four letters allow 456,976 identifiers, and nothing here prevents two airports from
        // getting the same one.
        airport.identifier = makeWord(4);
        // Every 80th airport gets the second word, which makes 1075 that share it for the search
        // for COUNTY.
        airport.name = makeWord(7) + (i % 80 == 0 ? " County" : "");
        // Longitudes reach from 0 to 359.99 and latitudes from -55 to 64.99. Dividing by 100.0
        // turns the unsigned random number into a double before 55 is subtracted, so a negative
        // latitude cannot wrap around.
        airport.position = {random() % 36000 / 100.0, random() % 12000 / 100.0 - 55};
        airport.elevationFt = 100;
        if (!writer.add(airport)) return false;
    }
    if (!writer.install(context.getPath("ChartData/"), "world", {"World", "World"})) return false;
    // The packages are read again before the vendors are searched, since the new one was installed
    // just now. It is found by its name because its index depends on what else is there.
    context.chart->reloadPackages();
    for (int i = 0; i < context.chart->getVendorCount(); ++i)
        if (context.chart->getVendorName(i) == "World") context.chart->setCurrentVendor(i);
    return true;
}

/// One key of the search box, with nothing cached: the slowest of several texts.
static void searchTheWorld(benchmark::State& state) {
    withFlight(state, [&](Context& context) {
        if (!installWorld(context)) return state.SkipWithError("no chart");
        irr::gui::IGUIEnvironment& gui = *context.device->getGUIEnvironment();
        const SearchBoxHandler::Widgets widgets{.edit = gui.addEditBox(L"", {}),
                                                .results = gui.addListBox({0, 0, 300, 300})};
        SearchBoxHandler search(context);
        search.init(nullptr, 0, widgets, false);
        const auto now = std::chrono::steady_clock::now;
        for (auto _ : state) {
            std::chrono::duration<double> slowest{0};
            for (const wchar_t* text : {L"E", L"ED", L"EDD", L"EDDF", L"COUNTY", L"---NRST---"}) {
                // The cache is emptied before each text, or a text could profit from the one
                // before it. This and setText() happen before the clock starts.
                context.chart->deleteCache();
                widgets.edit->setText(text);
                const auto start = now();
                search.calculateDestination();
                // The type is spelled out because std::max needs both arguments alike, and the
                // clock's own duration differs from one in double.
                slowest = std::max<std::chrono::duration<double>>(slowest, now() - start);
            }
            // An iteration makes six searches but reports only the slowest, so the result is the
            // worst case and not a sum.
            state.SetIterationTime(slowest.count());
        }
    });
}
BENCHMARK(searchTheWorld)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(20);
