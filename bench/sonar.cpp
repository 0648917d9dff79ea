// links: unit test_bench
// What the sonar costs in the running unit, in processor time. Ends with 1 when it is too much.

#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>

#include "bench/factory_files.h"
#include "bench/task_bench.h"
#include "graphics/canvas.h"
#include "graphics/graphics.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "kernel/host/device_keys.h"
#include "kernel/start.h"
#include "sonar/chart/chart_view.h"
#include "sonar/page_settings.h"
#include "sonar/player/sonar_player.h"
#include "sonar/sonar_manager.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

bool isGood = true;

/** Milliseconds of all threads together, for each time. */
double Cost(int times, const auto& work) {
  const std::clock_t start = std::clock();
  for (int i = 0; i < times; ++i) work();
  return static_cast<double>(std::clock() - start) * 1000 / CLOCKS_PER_SEC / times;
}

void Report(const char* what, double value, const char* unit, double limit) {
  std::printf("%-52s %6.2f %s (at most %g)\n", what, value, unit, limit);
  isGood &= value <= limit;
}

void Ping() {
  const tPlayedPing played = SonarPlayer().NextPing(k200kHz).value();
  const tSonarRange range = LoadOfPreset(kSonarRange);
  tEchoes echoes;
  PlaceSamples(played.ping.samples, played.ping.span, echoes, {range.upperLimit, range.lowerLimit});
  Sonar().ProcessPing(echoes, tKnownOfPing{played.ping.depth});
}

void MeasureParts() {
  const auto canvas = MakeRef<tCanvas>();
  canvas->Attach(tGraphics::CreateSurface({800, 600}));
  tSonarChartView view;
  const auto intoView = [&] {
    Ping();
    canvas->SetClipRect(0, 0, 0, 0);  // the copy onto the screen counts with the page
    view.Draw(*canvas, {0, 0, 709, 569}, {});
  };
  Report("a ping, from the log into its view", Cost(1000, intoView), "ms", 0.5);

  for (const auto& [key, name] : {std::pair(kSonarChartPage, "a ping and the chart page"),
                                  {kSplitZoomSonarPage, "a ping and the split zoom page"},
                                  {kFlasherPage, "a ping and the flasher"}}) {
    const tWindowHandle page = MakeWindow({.key = key, .canvas = canvas});
    page->SendCode(kOpenWindow);
    const auto draw = [&] {
      Ping();
      page->SendCode(kShowInFront);
    };
    Report(name, Cost(300, draw), "ms", 4);
    if (key != kSonarChartPage) continue;
    const auto recolour = [&] {
      Sonar().ReloadSettings();
      draw();
    };
    Report("the same after a change of the settings", Cost(50, recolour), "ms", 8);
  }
}

}  // namespace

int main() {
  std::string folder = std::filesystem::temp_directory_path() / "bench-sonar-XXXXXX";
  if (!mkdtemp(folder.data())) return 2;
  bench::AddFactoryFiles(folder);
  SetProgramPath(folder + "/Mareva-10D");
  bench::Boot(TaskTable(), PrepareUnit);
  for (int dialog = 0; dialog < 2; ++dialog) {  // language, disclaimer
    bench::Wait(1000);
    MoveDeviceKey(tDeviceKey::Exit, tKeyMove::Down);
    MoveDeviceKey(tDeviceKey::Exit, tKeyMove::Up);
  }
  bench::Run(MeasureParts);

  bench::Run([] { tGroupManagerProxy().SelectModeGroup(tPages::SonarChart); });
  Report("the whole unit on the sonar page", Cost(60, [] { bench::Wait(1000); }) / 10,
         "% of a core", 5);

  std::filesystem::remove_all(folder);
  std::fflush(stdout);
  std::_Exit(isGood ? 0 : 1);
}
