#pragma once

#include "make_chart/source/chart.h"

namespace chartmaker {

/** What a boat can hit. */
struct tDanger {
  enum tEdge {
    Shore,  // drawn as the coast is; an outline that needs no more words
    Solid,
    Dashed,  // of what cannot be seen from afar: it lies in the water, or hangs over it
  };
  std::string_view kind, word;
  tEdge edge;
  /** Of features with this value alone; 0 for all. */
  std::string_view acronym = {};
  int value = 0;

  /** "! CABLE, CLEARANCE 10.4m", as a legacy chart says it. */
  std::string LegacyText(const tFeature& feature) const;
};

/** Null for what is none. */
const tDanger* DangerOf(const tFeature& feature);

}  // namespace chartmaker
