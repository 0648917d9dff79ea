#include "instrument/emulator_window.h"

#include "host/window/window.h"
#include "kernel/host/device_keys.h"
#include "kernel/host/device_model.h"
#include "kernel/host/frame_buffer.h"
#include "kernel/host/lcd.h"
#include "kernel/start.h"

namespace {

/** At the lowest level the way back can still be read. */
double LampLight() { return 0.4 + 0.06 * LcdBrightness(); }

}  // namespace

int RunEmulatorWindow(int& argc, char** argv, bool (*isAboard)(), const std::string& warning) {
  WatchFrames(host::RepaintScreen);
  WatchQuitFlag(host::EndWindow);
  const int exitCode = host::RunWindow(argc, argv,
                                       {.product = GetProgramBaseName(),
                                        .brand = BrandName(GetProductBrand()),
                                        .iniFile = HostFiles().settings,
                                        .frame = ShownFrame,
                                        .light = LampLight,
                                        .onKey = MoveDeviceKey,
                                        .onClose = RequestPowerOff,
                                        .isAboard = isAboard,
                                        .warning = warning});
  WatchFrames(nullptr);
  return exitCode;
}
