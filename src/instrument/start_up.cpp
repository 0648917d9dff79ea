#include "instrument/start_up.h"

#include "instrument/windows_to_come.h"
#include "ui/shell/shell.h"
#include "ui/shell/small_system.h"
#include "userdata/storage_tasks.h"

namespace {

constexpr void (*kAreas[])() = {
    StartUserData,
    AddWindowsToCome,  // first: the owners' own rows take their place
    StartShell,
    StartSmallSystem,  // until the services take over
};

}  // namespace

void PrepareUnit() {
  for (const auto start : kAreas) start();
}
