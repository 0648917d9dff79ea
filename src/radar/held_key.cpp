#include "radar/held_key.h"

#include "host/device_key.h"
#include "ui/toolkit/shell.h"

void RepeatArrowsQuickly(const tWindow& window) {
  using enum tDeviceKey;
  constexpr int kRepeatMs = 50;
  for (const tDeviceKey key : {Up, Down, Left, Right}) {
    Shell().SetKeyRepeat(window, static_cast<int>(key), kRepeatMs);
  }
}
