#pragma once

#include "map/chart_engine/tides/moment.h"

/** The principal phases of the moon, good to a few minutes. Times are UTC. */
namespace chart {

struct tMoonPhase {
  enum class tKind { New, FirstQuarter, Full, LastQuarter };

  tKind kind;
  tMoment time;

  /** Neap tides follow these, and spring tides the others. */
  bool IsQuarter() const { return kind == tKind::FirstQuarter || kind == tKind::LastQuarter; }
};

/** Neither finds a phase that falls on the moment itself. */
tMoonPhase NextMoonPhase(tMoment after);
tMoonPhase PreviousMoonPhase(tMoment before);

}  // namespace chart
