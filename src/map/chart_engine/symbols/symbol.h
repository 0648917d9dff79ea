#pragma once

#include <cstdint>

namespace chart {

/** The folders of assets/chart. */
enum tSymbolFontNumber : uint8_t {
  kNearAids = 20,
  kGeneral = 22,
  kFarDangers = 23,
  kLights = 24,
  kNearDangers = 25,
  kTraffic = 26,
  kFarAids = 27,
};

/** One drawing of assets/chart. */
struct tSymbol {
  uint8_t font;
  uint8_t code;

  constexpr tSymbol(int font, int code) : font(uint8_t(font)), code(uint8_t(code)) {}
  bool operator==(const tSymbol&) const = default;
};

/** What the choice of a symbol depends on, other than the feature. */
struct tSymbolStyle {
  /** Buoys and beacons by their shapes, as on international charts; else by their meaning, as on
   *  those of the United States. */
  bool shapes = true;
  /** Large symbols. */
  bool near = true;
  /** For a dark ground. */
  bool night = false;
};

}  // namespace chart
