#include "dialogs/nav/common/boxes.h"

#include "ui/toolkit/notices.h"

bool CheckAsked(tWindow& owner, bool isAsked) {
  if (!isAsked) ShowError(owner, Tr("The search could not be started."));
  return isAsked;
}

bool CheckStored(tWindow& owner, tStoreResult result, tStoredItem item) {
  if (result != kStored) ShowError(owner, StoreErrorText(result, item));
  return result == kStored;
}
