#pragma once

#include <cstdint>
#include <span>

/** One icon, drawn when the program is built from assets/icons/<set>-<name>/<number>-<name>.svg. */
struct tIconPicture {
  int16_t set;
  int16_t number;  // user symbols have the numbers 10000 to 10082 of set 0
  int16_t width;
  int16_t height;
  int16_t hotX;  // the pixel that lies on the place the icon marks
  int16_t hotY;
  uint32_t firstPixel;

  /** A pixel of this value shows the ground. No drawn colour has it, nor the two values below it.
   */
  static constexpr uint16_t kClear = 255;

  /** The fish of the sonar chart: numbers 0 to 5, growing. */
  static constexpr int kFishSet = 3;

  /** All icons, sorted by set and number. */
  static std::span<const tIconPicture> All();
  /** Null when there is no such icon. */
  static const tIconPicture* Find(int set, int number);

  /** RGB555, width x height, the top row first. */
  std::span<const uint16_t> Pixels() const;
};
