#include "instrument/start_up.h"

#include "instrument/windows_to_come.h"
#include "services/services.h"
#include "ui/shell/shell.h"
#include "userdata/storage_tasks.h"

namespace {

constexpr void (*kAreas[])() = {
    StartUserData,
    StartServices,
    AddWindowsToCome,  // first: the owners' own rows take their place
    StartShell,
};

}  // namespace

void PrepareUnit() {
  for (const auto start : kAreas) start();
}
