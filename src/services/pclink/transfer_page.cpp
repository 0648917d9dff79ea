#include "services/pclink/transfer_page.h"

#include "core/kernel_lock.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shown_group.h"

namespace {

constexpr int kTransferMode = 7;
tShownGroup before;  // under the kernel lock

}  // namespace

void ShowTransferPage() {
  const tShownGroup shown = ShownGroup();
  if (shown.mode != kTransferMode) {
    tKernelLock lock;
    before = shown;
  }
  tGroupManagerProxy().SelectModeGroup(kTransferMode, 0);
}

void ShowPagesBeforeTransfer() {
  const tShownGroup pages = [] {
    tKernelLock lock;
    return before;
  }();
  tGroupManagerProxy().SelectModeGroup(pages.mode, pages.group);
}
