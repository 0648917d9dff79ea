// The smallest unit behind a window: it writes what its key service hears, and ends when it is told
// to switch itself off.

#include <cstdio>

#include "instrument/emulator_window.h"
#include "kernel/component_server.h"
#include "kernel/host/device_keys.h"
#include "kernel/host/frame_buffer.h"
#include "kernel/idle.h"
#include "kernel/server.h"
#include "kernel/start.h"
#include "kernel/tick.h"

namespace {

void ShowBlueSea() {
  auto* pixels = GetFrameBufferPixels();
  for (int i = 0; i < kScreenPixels; ++i) pixels[i] = i / kScreenWidth / 20 + 1;
  PresentFrame(pixels);
}

void StartKeys() {
  OnDeviceKey([](tDeviceKey key, tKeyMove move) {
    std::printf("%s %d\n", move == tKeyMove::Down ? "down" : "up", static_cast<int>(key));
    std::fflush(stdout);
  });
  ShowBlueSea();
}

void StartGroupManager() {
  StartServer(tComponent::GroupManager, [](const tRef<tMessage>& message) {
    std::printf("message %d\n", message->code);
    std::fflush(stdout);
    SetQuitFlag();
  });
}

constexpr tTaskRow kTable[] = {
    {"Idle", 0, tTaskRow::Task, IdleMain},
    {"ComponentServer", 255, tTaskRow::Task, ComponentServerMain},
    {"KeyServer", 250, tTaskRow::Server, StartKeys},
    {"GroupManager", 250, tTaskRow::Server, StartGroupManager},
};

}  // namespace

int main(int argc, char** argv) {
  SetProgramPath(argv[0]);
  StartKernel(kTable);
  StartTick();
  const int exitCode = RunEmulatorWindow(argc, argv, [] { return true; });
  std::printf("over\n");
  std::fflush(stdout);
  std::_Exit(exitCode);
}
