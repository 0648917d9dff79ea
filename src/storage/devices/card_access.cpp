#include "storage/devices/card_access.h"

#include <atomic>

namespace {
constexpr int kNone = -1;
std::atomic<int> noted = kNone;  // position * 100 + icon
}  // namespace

void ShowCardAccess(int position, tCardAccessIcon icon) {
  noted.store(position * 100 + icon, std::memory_order_relaxed);
}

std::optional<tCardAccess> TakeCardAccess() {
  const int access = noted.exchange(kNone);
  if (access == kNone) return std::nullopt;
  return tCardAccess{access / 100, static_cast<tCardAccessIcon>(access % 100)};
}
