#pragma once

#include <algorithm>
#include <cstdint>

/** How the screen looks. */
struct tScreenOptions {
  static constexpr int kRecord = 1;

  std::int16_t contrast = 5;       // 0 to 10
  std::int16_t brightness = 10;    // 0 to 10
  std::int32_t transparency = 10;  // of framed data boxes and dialogs, 0 to 64 sixty-fourths
  std::int32_t displayMode = 0;    // tDisplayMode
  std::int32_t unused = 30;

  bool operator==(const tScreenOptions&) const = default;

  void Fields(auto& record) {
    record.Int16(contrast, brightness).Int32(transparency, displayMode, unused);
  }
  void Mend() {
    contrast = std::clamp<std::int16_t>(contrast, 0, 10);
    brightness = std::clamp<std::int16_t>(brightness, 0, 10);
    transparency = std::clamp(transparency, 0, 64);
    if (displayMode < 0 || displayMode > 3) displayMode = 0;
  }
};
