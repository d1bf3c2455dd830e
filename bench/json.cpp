/*
 * Times this JSON reader and writer and those of nlohmann on the same text. sampleText builds it
 * on its first call and sets malloc's thresholds then, which stay in force for later work in the
 * process. The throughput counts the bytes of that text, in writing too.
 */
#include "foundation/text/json/json.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

#include <cstdint>
#include <nlohmann/json.hpp>
#include <string>

#include "foundation/text/json/JSONParser.h"

/// 1 MB like the replies of a server: records with texts, numbers and lists.
static const std::string& sampleText() {
    static const std::string text = [] {
        // Or the heap shrinks and grows all the time, which takes longer than the work itself.
        mallopt(M_TRIM_THRESHOLD, 1 << 30);
        // Blocks below 32 MiB now come from the heap, not from a mapping that is made and released
        // with each of them.
        mallopt(M_MMAP_THRESHOLD, 1 << 25);
        std::string records = "[";
        // The size is tested before each record, so the text passes a million by less than one
        // record.
        for (int i = 0; records.size() < 1'000'000; ++i) {
            if (i > 0) records += ',';
            // Record 200 is named Package 1583800 and has the area [20.25,47.4200]. In the raw
            // strings the backslashes stay in the text, so a parser has escapes to undo.
            records += R"({"id":)" + std::to_string(i) + R"(,"name":"Package )" + std::to_string(i * 7919) +
                       R"(","description":"Charts of the \"north\", valid\nuntil the next cycle","area":[)" +
                       std::to_string(i % 360 - 180) + ".25,47.4" + std::to_string(i % 1000) +
                       R"(],"installed":false,"parent":null})";
        }
        return records + "]";
    }();
    return text;
}

static void readJSON(benchmark::State& state) {
    JSONParser parser;
    for (auto _ : state) {
        parser.parse(sampleText());
        benchmark::DoNotOptimize(parser.stealResult());
        parser.reset();
    }
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * sampleText().size()));
}
BENCHMARK(readJSON)->Unit(benchmark::kMillisecond);

static void readJSONWithNlohmann(benchmark::State& state) {
    // The value is a temporary, so taking it down again is timed as well.
    for (auto _ : state) benchmark::DoNotOptimize(nlohmann::json::parse(sampleText()));
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * sampleText().size()));
}
BENCHMARK(readJSONWithNlohmann)->Unit(benchmark::kMillisecond);

static void writeJSON(benchmark::State& state) {
    JSONParser parser;
    parser.parse(sampleText());
    for (auto _ : state) benchmark::DoNotOptimize(convertRPCValueToJSONString(*parser.getResult(), true));
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * sampleText().size()));
}
BENCHMARK(writeJSON)->Unit(benchmark::kMillisecond);

static void writeJSONWithNlohmann(benchmark::State& state) {
    const auto value = nlohmann::json::parse(sampleText());
    for (auto _ : state) benchmark::DoNotOptimize(value.dump());
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * sampleText().size()));
}
BENCHMARK(writeJSONWithNlohmann)->Unit(benchmark::kMillisecond);
