/*
 * Runs the chosen benchmarks and prints their figures as a table, with an exit code that tells
 * whether all kept their limits. Limit and Figure can only leave numbers with the library, so they
 * store each value and its limit as two counters whose names share an ending. Table pairs them up
 * again after the run and remembers any failure for main to return.
 */
#include "benchmarks/figures.h"
#include "engine/log/log.h"
#include <cstdio>
#include <cstdlib>
#include <gtest/gtest.h>

namespace benchmarks {

void Limit(benchmark::State& state, double nanoseconds, double operations)
{
    // The time is not known yet. The empty name marks this figure, and the reporter replaces its 0
    // by the measured time divided by the operations.
    state.counters["operations"] = operations;
    Figure(state, "", 0, nanoseconds);
}
void Figure(benchmark::State& state, const std::string& what, double value, double limit)
{
    state.counters["value " + what] = value;
    state.counters["limit " + what] = limit;
}

namespace {
std::string Duration(double nanoseconds)
{
    const char* units[] = {"ns", "us", "ms", "s"};
    int unit = 0;
    // Stops at seconds, so longer times stay in them: 1,500,000 becomes 1.5 ms.
    for (; nanoseconds >= 1000 && unit < 3; ++unit) nanoseconds /= 1000;
    char text[32];
    std::snprintf(text, sizeof text, "%.3g %s", nanoseconds, units[unit]);
    return text;
}

std::string Number(double value)
{
    char text[32];
    std::snprintf(text, sizeof text, "%.3g", value);
    return text;
}

class Table : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context&) override
    {
        std::printf("%-74s %12s %12s\n", "", "measured", "limit");
        return true;
    }
    void ReportRuns(const std::vector<Run>& runs) override
    {
        for (auto& run : runs) {
            if (run.error_occurred) {
                std::printf("%-74s FAILED: %s\n", run.run_name.function_name.c_str(), run.error_message.c_str());
                failed = true;
                // A failed run prints its message only, since its figures would mean nothing.
                continue;
            }
            for (auto& [name, limit] : run.counters) {
                if (!name.starts_with("limit ")) continue;
                std::string what = name.substr(6);
                bool time = what.empty() || what.ends_with(" ns");
                double value = run.counters.at("value " + what);
                // The library gives the time of one iteration in the benchmark's own unit, which
                // must therefore be nanoseconds. An iteration of 2,000,000 with 10,000 operations
                // gives 200.
                if (what.empty()) value = run.GetAdjustedCPUTime() / run.counters.at("operations");
                auto text = [time](double v) { return v == kNone ? "" : time ? Duration(v) : Number(v); };
                std::string label =
                    run.run_name.function_name + (what.empty() ? "" : ": " + what.substr(0, what.rfind(" ns")));
                std::printf("%-74s %12s %12s%s\n", label.c_str(), text(value).c_str(), text(limit).c_str(),
                            value > limit ? "  <- ABOVE" : "");
                // A value equal to its limit passes, which is what lets a limit of 0 work.
                failed |= value > limit;
            }
        }
        std::fflush(stdout);
    }
    bool failed = false;
};
} // namespace
} // namespace benchmarks

int main(int count, char** values)
{
    // Set before anything can ask for the temporary directory.
    setenv("TMPDIR", "/dev/shm", 1);
    // Each library removes the arguments it knows, so only what neither of them knows is rejected
    // below.
    testing::InitGoogleTest(&count, values); // GameLoop reports errors that nobody expected through it
    benchmark::Initialize(&count, values);
    if (benchmark::ReportUnrecognizedArguments(count, values)) return 2;
    benchmarks::Table table;
    benchmark::RunSpecifiedBenchmarks(&table);
    return table.failed;
}
