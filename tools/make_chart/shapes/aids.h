#pragma once

#include "make_chart/source/chart.h"

namespace chartmaker {

/** All that stands at one place: the buoy or beacon first, then its marks, then its lights. */
struct tAid {
  std::vector<tFeature> parts;

  tPoint Place() const { return parts.at(0).Place(); }
  /** What the chart says beside it: G "9" Fl G 4s. */
  std::string Label() const;
  /** What a legacy chart chooses its icon from; empty if it has none for it. */
  std::string LegacyText() const;
};

/** Lights get their `abrchr`. */
std::vector<tAid> AidsOf(const tMap& map);

/** "Fl(2) G 6s 4.5m 4M" */
std::string LightCharacter(const tAttributes& light);

}  // namespace chartmaker
