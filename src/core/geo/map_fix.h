#pragma once

#include <cstdint>
#include <optional>

#include "core/geo/mercator.h"
#include "core/geo/projection.h"

/** A paper chart and a point that the user has marked on it, from which he measures by ruler. */
struct tMapFixChart {
  tMercatorPoint origin;
  /** 1 : so many. */
  int32_t scale = 0;

  bool IsSet() const;
};

/** Metres on the paper. Nothing while the chart isn't set. */
std::optional<tPlaneMetres> MapFixForward(const tMapFixChart& chart, const tMercatorPoint& point);
std::optional<tMercatorPoint> MapFixInverse(const tMapFixChart& chart, const tPlaneMetres& offset);
