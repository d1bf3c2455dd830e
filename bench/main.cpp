// What is timed logs a lot, errors included. That goes to bench.log beside the program, so that only the
// results are left on the console.

#include <benchmark/benchmark.h>
#include <unistd.h>

#include <cstdio>
#include <ext/stdio_filebuf.h>
#include <memory>
#include <ostream>

namespace {

/// Leads to where the descriptor leads now, whatever becomes of that.
struct Console {
    explicit Console(int descriptor) : buffer(dup(descriptor), std::ios::out) {}

    __gnu_cxx::stdio_filebuf<char> buffer;
    std::ostream stream{&buffer};
};

}  // namespace

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 1;
    const std::unique_ptr<benchmark::BenchmarkReporter> reporter(benchmark::CreateDefaultDisplayReporter());
    Console results(STDOUT_FILENO), remarks(STDERR_FILENO);
    reporter->SetOutputStream(&results.stream);
    reporter->SetErrorStream(&remarks.stream);

    if (!std::freopen(AURILON_HOME "/../bench.log", "w", stdout)) return 1;
    dup2(STDOUT_FILENO, STDERR_FILENO);
    benchmark::RunSpecifiedBenchmarks(reporter.get());
    benchmark::Shutdown();
}
