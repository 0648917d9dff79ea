#include "ui/toolkit/window_manager.h"

#include <atomic>

#include "ui/toolkit/window.h"

namespace {
std::atomic<bool> gResizing;
}

tWindowHandle tWindowManager::Register(const tRef<tWindow>& window) {
  if (!window || !window->IsRegistrable()) return {};
  return tWindowHandle(window);
}

bool tWindowManager::IsResizing() { return gResizing; }
void tWindowManager::SetResizing(bool on) { gResizing = on; }
