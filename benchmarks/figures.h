// Figures: what was measured, beside what it may cost. Printed as one table; a figure above its limit fails the run.
//
// Times are the processor's, so that neighbours on the machine disturb little. Saved files go to memory: what the disk
// itself takes is no cost of ours.
#pragma once
#include <benchmark/benchmark.h>
#include <string>

namespace benchmarks {

constexpr double kNone = 1e300;

// A limit on the time of one iteration, which may hold many operations of the same kind.
void Limit(benchmark::State& state, double nanoseconds, double operations = 1);
// Something else that the benchmark counted or measured; a name that ends in " ns" is a time.
void Figure(benchmark::State& state, const std::string& what, double value, double limit = kNone);

} // namespace benchmarks
