#include "ui/toolkit/popup.h"

#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_manager.h"

bool OpenPopup(const tRef<tWindow>& window) {
  const tWindowHandle handle = tWindowManager::Register(window);
  if (!handle) return false;
  Shell().OpenPopup(handle);
  return true;
}
