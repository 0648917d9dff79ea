// links: unit test_bench simulated_scanner
// What a transmitting radar with its page costs in the running unit, in processor time and without
// the scanner's own. Ends with 1 when it is too much.

#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>

#include "bench/factory_files.h"
#include "bench/serial_cable.h"
#include "bench/unit_keys.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "kernel/host/serial_ports.h"
#include "nav/serial/serial_settings.h"
#include "radar/radar_manager.h"
#include "radar_log/simulated_scanner.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"

namespace {

constexpr double kMostPercent = 5;

tSerialCable cable;
tSimulatedScanner antenna({}, {{{0, 0}, 90, 6},
                               {{{463, -802}, 10, 15}},
                               {{{-2900, 1100}, {-200, 500}, {2400, 900}, {900, 2500}}},
                               1});

/** Percent of a core. */
double Run(int seconds) {
  std::clock_t used = 0;
  for (int ms = 0; ms < seconds * 1000; ms += 50) {
    antenna.Hear(cable.TakeReceived());
    cable.Send(antenna.Run(50));
    const std::clock_t start = std::clock();
    bench::Wait(50);
    used += std::clock() - start;
  }
  return 100.0 * static_cast<double>(used) / CLOCKS_PER_SEC / seconds;
}

bool Report(const char* what) {
  Run(5);
  const double percent = Run(30);
  bool hasEchoes = false;
  bench::Run([&] { hasEchoes = static_cast<bool>(Radar().Look().echoes); });
  std::printf("%-36s %5.2f %% of a core (at most %g)%s\n", what, percent, kMostPercent,
              hasEchoes ? "" : ", but no picture");
  return hasEchoes && percent <= kMostPercent;
}

}  // namespace

int main() {
  std::string folder = std::filesystem::temp_directory_path() / "bench-radar-XXXXXX";
  if (!mkdtemp(folder.data())) return 2;
  bench::AddFactoryFiles(folder);
  SetProgramPath(folder + "/Mareva-10D");
  bench::Boot(TaskTable(), [] {
    tSerialPorts::SetLineSource([](int port) { return port == 1 ? cable.Plug() : nullptr; });
    PrepareUnit();
  });
  bench::Wait(2000);
  bench::Press("EXIT EXIT");  // language, disclaimer
  bench::Run([] {
    kSerialPortSettings.Save({.port1 = {.baudIndex = 8, .radar = true}});
    tGroupManagerProxy().SelectModeGroup(tPages::Radar);
    Radar().PowerOn();
  });
  Run(6);
  bench::Run([] { Radar().SetTransmitting(true); });
  bool isGood = Report("the whole unit, picture centred");
  bench::Run([] { kRadarRange.Save({.offsetY = 40}); });
  isGood &= Report("the same off centre");

  std::filesystem::remove_all(folder);
  std::fflush(stdout);
  std::_Exit(isGood ? 0 : 1);
}
