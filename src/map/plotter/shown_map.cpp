#include "map/plotter/shown_map.h"

#include "core/kernel_lock.h"

namespace {
constinit tShownMap shown;
}  // namespace

tShownMap ShownMap() {
  tKernelLock lock;
  return shown;
}

void SetShownMap(const tShownMap& map) {
  tKernelLock lock;
  shown = map;
}

void LeaveShownMap(int window) {
  tKernelLock lock;
  if (shown.window == window) shown.cursorShown = false;
}
