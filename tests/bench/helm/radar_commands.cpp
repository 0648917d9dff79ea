#include <algorithm>

#include "bench/helm/helm.h"
#include "bench/helm/ports.h"
#include "bench/plugs.h"
#include "bench/task_bench.h"
#include "graphics/pixel.h"
#include "kernel/host/frame_buffer.h"
#include "nav/serial/serial_settings.h"
#include "radar/radar_manager.h"
#include "radar_log/simulated_scanner.h"

namespace {

void ExpectEchoes(const tWords& words) {
  const tFrame frame = ShownFrame();
  const auto pixels = std::ranges::count(frame, PackRgb({255, 0, 0}));
  if (pixels < Number(words[0])) throw tScriptError("only " + std::to_string(pixels) + " pixels");
}

void WarmUpScanner() {
  constexpr int kPort = 1, kStepMs = 10, kLongestMs = 10000;
  bench::Run([] {
    kSerialPortSettings.Save({.port1 = {.baudIndex = 8, .radar = true}});
    Radar().PowerOn();
  });
  tSimulatedScanner scanner({}, {});
  tRadarState state = tRadarState::Off;
  for (int ms = 0; state != tRadarState::Standby; ms += kStepMs) {
    if (ms > kLongestMs) throw tScriptError("the radar does not get ready");
    bench::Wait(kStepMs);
    scanner.Hear(UnitsPlugs().serial[kPort].TakeReceived());
    UnitsPlugs().serial[kPort].Send(scanner.Run(kStepMs));
    bench::Run([&] { state = Radar().GetState(); });
  }
}

void UseScanner(const tWords& words) {
  if (words[0] == "on") return WarmUpScanner();
  if (words[0] != "off") throw tScriptError("on or off?");
  bench::Run([] { Radar().PowerOff(); });
}

const tCommands kCommands{
    {"scanner", "on|off", "a radar on port 1, which falls silent once it is ready", UseScanner},
    {"echoes", "PIXELS", "fails unless so many show a strong radar echo in full colour",
     ExpectEchoes},
};

}  // namespace
