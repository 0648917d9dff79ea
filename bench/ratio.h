#pragma once

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdio>
#include <map>
#include <string>
#include <vector>

/** Compares our way of doing something with a yardstick. Both run in turns within one program, so
 *  that what else the machine does meets both; the program ends with a line "ratio NAME VALUE", our
 *  time over the yardstick's, for each pair.
 *
 *      ratio::Pair("read", OurRead, PlainRead);  // functions of benchmark::State&
 *      ...
 *      int main(int argc, char** argv) { ... return ratio::Run(argc, argv); } */
namespace ratio {

inline std::vector<std::string>& Names() {
  static std::vector<std::string> names;
  return names;
}

template <class tOurs, class tYardstick>
void Pair(const std::string& name, tOurs ours, tYardstick yardstick, int repetitions = 9) {
  Names().push_back(name);
  for (auto* one : {benchmark::RegisterBenchmark((name + "/ours").c_str(), ours),
                    benchmark::RegisterBenchmark((name + "/yardstick").c_str(), yardstick)})
    one->Unit(benchmark::kMillisecond)->UseRealTime()->MinTime(0.1)->Repetitions(repetitions);
}

/** Prints what the others would and keeps the fastest run of each, which the machine disturbed
 *  least. */
class tReporter : public benchmark::ConsoleReporter {
 public:
  void ReportRuns(const std::vector<Run>& runs) override {
    ConsoleReporter::ReportRuns(runs);
    for (const Run& run : runs) {
      if (run.run_type != Run::RT_Iteration || run.error_occurred) continue;
      double& best = times.try_emplace(run.run_name.function_name, 1e99).first->second;
      best = std::min(best, run.GetAdjustedRealTime());
    }
  }
  std::map<std::string, double> times;
};

inline int Run(int argc, char** argv) {
  std::vector<char*> arguments(argv, argv + argc);
  std::string interleaved = "--benchmark_enable_random_interleaving=true";
  arguments.insert(arguments.begin() + 1, interleaved.data());
  int count = int(arguments.size());
  benchmark::Initialize(&count, arguments.data());
  if (benchmark::ReportUnrecognizedArguments(count, arguments.data())) return 1;
  tReporter reporter;
  benchmark::RunSpecifiedBenchmarks(&reporter);
  for (const std::string& name : Names()) {
    const auto ours = reporter.times.find(name + "/ours");
    const auto yardstick = reporter.times.find(name + "/yardstick");
    if (ours != reporter.times.end() && yardstick != reporter.times.end())
      std::printf("ratio %s %.2f\n", name.c_str(), ours->second / yardstick->second);
  }
  return 0;
}

}  // namespace ratio
