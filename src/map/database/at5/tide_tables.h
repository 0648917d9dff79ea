#pragma once

#include <cstdint>
#include <optional>

class tCurrentPredictor;
class tTidePredictor;

/** A tide or current station of a map file. Reading it needs no lock: when its card is gone, or its
 *  records are damaged, there is no predictor. For a year that the map has no table for, the predictor
 *  predicts nothing. */
struct tAT5StationSource {
  std::int32_t fileId = -1;
  /** Position of the map's tides and currents. */
  std::int64_t section = 0;
  int index = 0;

  std::optional<tTidePredictor> ReadTidePredictor(int year) const;
  std::optional<tCurrentPredictor> ReadCurrentPredictor(int year) const;
};
