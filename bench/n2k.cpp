// links: unit test_boat
#include <benchmark/benchmark.h>

#include <filesystem>

#include "bench/boat/bus_boat.h"
#include "bench/task_bench.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "kernel/host/can_driver.h"
#include "n2k/can/standard_messages.h"
#include "n2k/devices/bus_data.h"
#include "nav/gps/position_report.h"
#include "userdata/data_type.h"

/** What a full bus costs the whole unit: the processor time of all its threads for one second of its
 *  life with 1,900 frames from 50 devices, beside a second with none. The difference in units of 10 ms
 *  is the percentage of a core. */

namespace {

constexpr int kDevices = 50;
constexpr int kFirstAddress = 100;
constexpr int kFramesAPoll = 19;

tCanBus* bus;
tBusBoat* boat;

void SwitchOn(const std::filesystem::path& folder) {
  std::filesystem::create_directories(folder);
  SetProgramPath(folder / "Kestrin-10D");
  bus = new tCanBus;
  bench::Boot(TaskTable(), [] {
    tCanDriver::SetLineSource([] { return bus->Plug(); });
    PrepareUnit();
  });
  bench::Wait(5000);
  boat = new tBusBoat(*bus);
  for (int i = 0; i < kDevices; ++i) {
    boat->Add({static_cast<std::uint8_t>(kFirstAddress + i), {.function = i == 0 ? 145 : 130}});
  }
  bench::Wait(15000);
}

/** One second: engines, batteries, wind and depth from all, and ten positions from the first. Every
 *  engine message has an instance of its own, so that a lost one is missed. */
std::vector<tCanFrame> Traffic(int hours) {
  std::vector<tCanFrame> frames;
  const auto add = [&](int device, tN2kMessage message) {
    message.source = static_cast<std::uint8_t>(kFirstAddress + device);
    for (const tCanFrame& frame : FramesOf(message)) frames.push_back(frame);
  };
  tPositionReport report;
  report.fix.valid = true;
  for (int turn = 0; turn < 4 * kDevices; ++turn) {
    const int device = turn % kDevices, instance = turn / kDevices;
    tN2kMessage engine({kEngineDynamicPgn});
    add(device, engine.Byte(instance).Unused(10, 1).Put<std::uint32_t>(hours * 3600).Unused(11, 0));
    for (const tPgn pgn : {kEngineRapidPgn, kBatteryPgn, kWindPgn, kAttitudePgn, kDepthPgn}) {
      add(device, tN2kMessage({pgn}).Byte(instance).Unused(7, 1));
    }
    if (turn % 20 == 0)
      add(0, RapidPositionMessage(report));
    else if (turn % 2 == 0)
      add(device, tN2kMessage({kHeadingPgn}).Unused(8, 1));
  }
  return frames;
}

int MessagesMissed(int hours) {
  int missed = 0;
  bench::Run([&] {
    const auto data = BusData();
    for (int turn = 0; turn < 4 * kDevices; ++turn) {
      const tN2kDevice* device =
          data->DeviceAt(static_cast<std::uint8_t>(kFirstAddress + turn % kDevices));
      const auto said = device->values.Reading(DataIdent(kEngineHoursData, 0, turn / kDevices));
      missed += std::abs(said.value_or(-1) - hours) > 0.01;
    }
  });
  return missed;
}

void Second(benchmark::State& state, bool isFull) {
  static int hours = 0;
  int missed = 0;
  const int framesBefore = tCanDriver::FramesReceived();
  for (auto _ : state) {
    state.PauseTiming();
    const std::vector<tCanFrame> frames = isFull ? Traffic(++hours) : std::vector<tCanFrame>();
    state.ResumeTiming();
    for (std::size_t next = 0, poll = 0; poll < 100; ++poll) {
      for (int i = 0; i < kFramesAPoll && next < frames.size(); ++i) bus->Send(frames[next++]);
      bench::Wait(10);
    }
    state.PauseTiming();
    if (isFull) missed += MessagesMissed(hours);
    boat->TakeHeard(0);
    state.ResumeTiming();
  }
  state.counters["missed"] = missed;
  state.counters["frames"] = {static_cast<double>(tCanDriver::FramesReceived() - framesBefore),
                              benchmark::Counter::kAvgIterations};
}
BENCHMARK_CAPTURE(Second, of a full bus, true)
    ->MeasureProcessCPUTime()
    ->Iterations(30)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Second, of a quiet bus, false)
    ->MeasureProcessCPUTime()
    ->Iterations(30)
    ->Unit(benchmark::kMillisecond);

}  // namespace

int main(int argc, char** argv) {
  benchmark::Initialize(&argc, argv);
  const auto folder = std::filesystem::temp_directory_path() / "bench-network";
  SwitchOn(folder);
  benchmark::RunSpecifiedBenchmarks();
  std::filesystem::remove_all(folder);
}
