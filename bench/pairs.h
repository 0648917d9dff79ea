#pragma once

#include <benchmark/benchmark.h>

#include <cstdio>
#include <map>
#include <string>
#include <vector>

/** A benchmark program measures in pairs: BENCHMARK(Ours)->Name("heap/ours") and its yardstick
 *  BENCHMARK(...)->Name("heap/yardstick"), in turns. It ends with `ratio heap VALUE`, our time over
 *  the yardstick's: times differ between machines, ratios hardly. Processor time counts, or with
 *  UseRealTime(), for what several threads do, the time that passes. Benchmarks with other names
 * are only shown. */
class tPairs : public benchmark::ConsoleReporter {
 public:
  tPairs() : ConsoleReporter(OO_Tabular) {}

  void ReportRuns(const std::vector<Run>& runs) override {
    for (const Run& run : runs) {
      if (run.aggregate_name != "median") continue;
      const bool real = run.run_name.time_type == "real_time";
      medians[run.run_name.function_name] =
          real ? run.real_accumulated_time : run.cpu_accumulated_time;
    }
    ConsoleReporter::ReportRuns(runs);
  }

  void PrintRatios() const {
    for (const auto& [name, ours] : medians) {
      const std::size_t cut = name.rfind("/ours");
      if (cut == std::string::npos) continue;
      const std::string pair = name.substr(0, cut);
      const auto yardstick = medians.find(pair + "/yardstick");
      if (yardstick == medians.end()) continue;
      std::printf("ratio %s %.2f\n", pair.c_str(), ours / yardstick->second);
    }
  }

 private:
  std::map<std::string, double> medians;
};

inline int RunPairs(int argc, char** argv) {
  std::vector<char*> arguments(argv, argv + argc);
  for (const char* usual :
       {"--benchmark_repetitions=9", "--benchmark_enable_random_interleaving=true",
        "--benchmark_min_time=0.05", "--benchmark_display_aggregates_only=true"}) {
    arguments.insert(arguments.begin() + 1, const_cast<char*>(usual));
  }
  int count = static_cast<int>(arguments.size());
  benchmark::Initialize(&count, arguments.data());
  if (benchmark::ReportUnrecognizedArguments(count, arguments.data())) return 1;
  tPairs pairs;
  benchmark::RunSpecifiedBenchmarks(&pairs);
  pairs.PrintRatios();
  return 0;
}
