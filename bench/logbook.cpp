/*
 * Times the logbook in the running program, as it opens and as it is scrolled. The entries are
 * imported as CSV text before the timing starts. Scrolling is one long drag made of mouse events
 * that are posted to the device, each move followed by a frame.
 */
#include <benchmark/benchmark.h>

#include "SampleFlight.h"
#include "aircraft/LogbookManager.h"
#include "aircraft/durations.h"
#include "app/frame.h"
#include "graphics/engine.h"
#include "shell/Context.h"
#include "support.h"

static void fillLogbook(LogbookManager& logbook, long count) {
    // Starts from the logbook's own export, so the rows added below follow what it already writes.
    std::string text = logbook.exportCSV();
    for (long i = 0; i < count; ++i)
        text += "2021-05-04,Cub,D-EABC,EDDS," + createTimeString(i) + ",LSZH,11:30:00,01:30:00,1.5,1,Gusty\n";
    logbook.importCSV(text, false);
}

/// From the tap in the menu to the end of the first frame.
static void openLogbook(benchmark::State& state) {
    irr::IrrlichtDevice* device = benchWindow();
    if (!device) return state.SkipWithError("no display");
    SampleFlight flight(*device);
    Context& context = flight.getContext();
    fillLogbook(*context.logbookManager, state.range(0));
    for (auto _ : state) {
        context.logbookManager->showLogbook();
        drawFrame(context);
    }
}
// Counts the processor time of all threads of the process, not only of the one that runs the loop.
BENCHMARK(openLogbook)->Arg(8)->Arg(5000)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

/// A frame in which the table has moved by some rows.
static void scrollLogbook(benchmark::State& state) {
    irr::IrrlichtDevice* device = benchWindow();
    if (!device) return state.SkipWithError("no display");
    SampleFlight flight(*device);
    Context& context = flight.getContext();
    fillLogbook(*context.logbookManager, state.range(0));
    context.logbookManager->showLogbook();
    drawFrame(context);

    const auto touch = [&](irr::EMOUSE_INPUT_EVENT kind, int y) {
        irr::SEvent event = engine::zeroEvent(irr::EET_MOUSE_INPUT_EVENT);
        event.MouseInput.Event = kind;
        event.MouseInput.X = context.getScreenWidth() / 2;
        event.MouseInput.Y = y;
        device->postEventFromUser(event);
    };
    int y = context.getScreenHeight() / 2;
    // Held down through the whole loop, so that the moves make one drag; released after the
    // timing.
    touch(irr::EMIE_LMOUSE_PRESSED_DOWN, y);
    for (auto _ : state) {
        // Goes on 100 pixels per pass without regard for the screen's edge: 300 passes make 30000.
        touch(irr::EMIE_MOUSE_MOVED, y += 100);
        processEvents(context);
        drawFrame(context);
    }
    touch(irr::EMIE_LMOUSE_LEFT_UP, y);
}
BENCHMARK(scrollLogbook)->Arg(5000)->Iterations(300)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
