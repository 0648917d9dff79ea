#include <cstdlib>
#include <string>

#include "host/program.h"
#include "host/sound/loudspeaker.h"
#include "host/window/window.h"
#include "instrument/emulator_window.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "kernel/host/device_keys.h"
#include "kernel/host/device_model.h"
#include "kernel/idle.h"
#include "kernel/start.h"
#include "kernel/tick.h"
#include "nav/gps/gps.h"
#include "services/demo/demo_mode.h"
#include "services/sensors/network_state.h"
#include "userdata/storage_tasks.h"

/** A receiver or another device of a real boat is heard, or a shop shows the unit as on one. */
static bool IsAboard() {
  return GPS().IsReceiverDataPresent() || NetworkState().IsRunning() || DemoMode().IsOn();
}

int main(int argc, char** argv) {
  SetProgramPath(host::ProgramPath());
  ChooseTestMode({argv + 1, argv + argc});

  const std::string running = GetProgramBaseName() + " is already running";
  if (!host::BeTheOnlyOne(HostFiles().dataStore)) {
    return host::RefuseToStart(argc, argv, running + ".");
  }
  PrepareUnit();
  if (IsUserDataInUse()) {
    return host::RefuseToStart(argc, argv, running + " under another account of this PC.");
  }
  host::WhenToldToEnd(RequestPowerOff);
  static host::Loudspeaker loudspeaker;
  host::SetWaveOutput(&loudspeaker);
  StartKernel(TaskTable());
  StartTick();
  const std::string warning =
      IsUserDataKept() ? ""
                       : HostFiles().dataStore +
                             " cannot be written. Nothing that you store or set now will be kept.";
  const int exitCode = RunEmulatorWindow(argc, argv, IsAboard, warning);
  StopKernel();
  // The unit has saved what it keeps. Its tasks still stand on what a full clean-up would take
  // away.
  std::_Exit(exitCode);
}
