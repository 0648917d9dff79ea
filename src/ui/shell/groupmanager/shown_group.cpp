#include "ui/shell/groupmanager/shown_group.h"

#include "core/kernel_lock.h"

namespace {
tShownGroup shown;
}

tShownGroup ShownGroup() {
  tKernelLock lock;
  return shown;
}

void SetShownGroup(const tShownGroup& now) {
  tKernelLock lock;
  shown = now;
}
