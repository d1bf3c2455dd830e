/*
 * Times reading and writing of one large INI text, built on first use and then kept. It is parsed
 * by IniFile itself and, for comparison, by libinih into an IniFile, so both readers end with the
 * same kind of object. The size of the text turns the times into a throughput.
 */
#include <benchmark/benchmark.h>
#include <ini.h>

#include "foundation/text/IniFile.h"

/// As large as a chart catalogue: 5000 sections of 20 keys, with an escape now and then.
static const std::string& largeText() {
    static const std::string text = [] {
        const std::string section = "P", key = "instrument.";
        IniFile ini;
        // Entry 45 becomes instrument.5 = 45 in section P2; entry 44 can be divided by 4 and gets
        // the text.
        for (int i = 0; i < 100000; ++i) {
            ini.set(section + std::to_string(i / 20), key + std::to_string(i % 20),
                    i % 4 ? std::to_string(i) : "Primary flight display");
        }
        return ini.toString();
    }();
    return text;
}

static void readIniFile(benchmark::State& state) {
    for (auto _ : state) {
        IniFile ini;
        ini.setFromString(largeText().c_str());
        benchmark::DoNotOptimize(ini);
    }
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * largeText().size()));
}
BENCHMARK(readIniFile)->Unit(benchmark::kMillisecond);

/// The same document through Debian's libinih, which doesn't undo escapes.
static void readWithLibinih(benchmark::State& state) {
    // Captures nothing, so that it converts to the plain function pointer that libinih takes; the
    // IniFile arrives as the user pointer.
    const auto store = [](void* ini, const char* section, const char* key, const char* value) {
        static_cast<IniFile*>(ini)->set(section, key, value);
        // Nonzero tells libinih that the entry was accepted.
        return 1;
    };
    for (auto _ : state) {
        IniFile ini;
        ini_parse_string(largeText().c_str(), store, &ini);
        benchmark::DoNotOptimize(ini);
    }
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * largeText().size()));
}
BENCHMARK(readWithLibinih)->Unit(benchmark::kMillisecond);

static void writeIniFile(benchmark::State& state) {
    IniFile ini;
    ini.setFromString(largeText());
    for (auto _ : state) benchmark::DoNotOptimize(ini.toString());
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * largeText().size()));
}
BENCHMARK(writeIniFile)->Unit(benchmark::kMillisecond);
