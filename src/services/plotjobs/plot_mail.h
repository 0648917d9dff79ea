#pragma once

#include <cstdint>

#include "kernel/message.h"

/** What the `Plotter` says of a drawing job, to the reply address of the job. */
template <int code>
struct tPlotNotice : tMessageOf<tComponent::Plotter, code> {
  tPlotNotice(int job, int window, std::uint8_t flags = 0, int steps = 0)
      : job(job), window(window), flags(flags), steps(steps) {}
  int job;
  int window;  // number of the map window that asked
  std::uint8_t flags;
  int steps;
};

using tPlotDone = tPlotNotice<6>;
/** A part can be shown already. */
using tPlotPart = tPlotNotice<7>;
/** Cancelled, before it was done. */
using tPlotCancelled = tPlotNotice<8>;
