#include "instruments/overlays/shown_overlays.h"

#include "core/kernel_lock.h"

namespace {

std::weak_ptr<tShownOverlays> active;

}  // namespace

std::shared_ptr<tShownOverlays> ActiveOverlays() {
  const tKernelLock lock;
  return active.lock();
}

void SetActiveOverlays(const std::shared_ptr<tShownOverlays>& overlays) {
  const tKernelLock lock;
  active = overlays;
}
