#pragma once

#include <cstdint>

/** Settings record 1: how the screen looks. */
struct tScreenOptions {
  std::int16_t contrast = 5;       // 0 to 10
  std::int16_t brightness = 10;    // 0 to 10
  std::int32_t transparency = 10;  // of framed data boxes and dialogs, 0 to 64 sixty-fourths
  std::int32_t displayMode = 0;    // tDisplayMode
  std::int32_t reserved = 30;

  bool operator==(const tScreenOptions&) const = default;
};
