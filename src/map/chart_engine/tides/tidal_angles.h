#pragma once

#include <array>

#include "map/chart_engine/tides/moment.h"

namespace chart {

enum tMainConstituent { kM2, kS2, kK1, kO1, kMainConstituents };

/** A main constituent together with its lesser neighbours, as tide tables list it for each day. */
struct tTidalAngle {
  /** 0 to 360; it falls as time goes on. */
  double degrees;
  double factor;
};
using tTidalAngles = std::array<tTidalAngle, kMainConstituents>;

/** At the midnight with which a day begins. */
tTidalAngles TidalAnglesOn(const tDate& date);

}  // namespace chart
