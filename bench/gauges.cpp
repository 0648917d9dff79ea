// links: instruments test_bench
#include "../tests/bench/window_bench.h"
#include "instruments/overlays/data_boxes.h"
#include "instruments/overlays/overlay_set.h"
#include "pairs.h"
#include "services/sensors/own_sensors.h"

namespace {

class tPage : public tWindow {
 public:
  using tWindow::tWindow;
  void OnDataChanged() override { boxes.Reload(); }
  void Draw() override {
    Paint();
    boxes.Draw(Content());
  }

 private:
  tDataBoxes boxes{*this};
};

/** Twelve boxes whose reading changes from picture to picture. `isFirst` opens the page anew. */
void DrawTwelve(benchmark::State& state, tOverlayStyle style, bool isFirst) {
  tOverlay box(tDeviceDataIdent(DataIdent(kDepthData)), tOverlaySize::Medium,
               tOverlay::kShowCaption);
  box.SetStyle(style);
  tOverlaySet set{0, std::vector(12, box), {}};
  SaveOverlayArray(set);

  tWindowBench bench;
  tWindow* page = &bench.Open<tPage>(kGaugesPage);
  int feet = 0;
  for (auto _ : state) {
    OwnSensors().sonar.values.Set(kDepthData, 0, ++feet % 100, true);
    if (isFirst) {
      page->Close();
      page = &bench.Open<tPage>(kGaugesPage);
    }
    page->SendCode(kShowInFront);
  }
}

using enum tOverlayStyle;
constexpr auto kMs = benchmark::kMillisecond;
BENCHMARK_CAPTURE(DrawTwelve, dials, Dial, false)->Name("twelve dials")->Unit(kMs);
BENCHMARK_CAPTURE(DrawTwelve, first, Dial, true)->Name("twelve dials, first picture")->Unit(kMs);
BENCHMARK_CAPTURE(DrawTwelve, sliders, Slider, false)->Name("twelve sliders")->Unit(kMs);
BENCHMARK_CAPTURE(DrawTwelve, figures, Digital, false)->Name("twelve figures")->Unit(kMs);

}  // namespace

int main(int argc, char** argv) { return RunPairs(argc, argv); }
