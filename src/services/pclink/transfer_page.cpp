#include "services/pclink/transfer_page.h"

#include "core/kernel_lock.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shown_group.h"

namespace {

tShownGroup before;  // under the kernel lock

}  // namespace

void ShowTransferPage() {
  const tShownGroup shown = ShownGroup();
  if (!shown.Is(tPages::SoftwareUpdate)) {
    tKernelLock lock;
    before = shown;
  }
  tGroupManagerProxy().SelectModeGroup(tPages::SoftwareUpdate);
}

void ShowPagesBeforeTransfer() {
  const tShownGroup pages = [] {
    tKernelLock lock;
    return before;
  }();
  tGroupManagerProxy().SelectModeGroup(pages.mode, pages.group);
}
