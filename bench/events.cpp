// links: services test_bench
#include <benchmark/benchmark.h>

#include "bench/task_bench.h"
#include "services/eventgen/event_generator.h"
#include "services/services.h"

namespace {

const bench::tServices started{{"EventGenerator", 140, tTaskRow::Task, [] {
                                  StartServices();
                                  EventGeneratorMain();
                                }}};

/** Nothing is due most of the time: from the timer's interrupt until every task waits again. */
void EmptyTick(benchmark::State& state) {
  bench::Wait(1000);
  for (auto _ : state) bench::Wait(5);
}
BENCHMARK(EmptyTick)->Name("empty tick")->UseRealTime();

}  // namespace

BENCHMARK_MAIN();
