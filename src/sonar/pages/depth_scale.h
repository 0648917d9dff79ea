#pragma once

#include <cmath>

#include "core/text/string.h"
#include "userdata/settings/sonar_chart.h"

/** The depths that a page shows, as the user reads them: in his unit and with the keel offset. */
struct tDepthScale {
  double factor = 1;  // from feet
  double keel = 0;    // feet
  double top = 0;
  double span = 1;

  /** With the unit and the calibration of now. */
  static tDepthScale Of(const tSonarRange& range);

  double Bottom() const { return top + span; }
  /** From feet below the transducer, and back. */
  double Shown(double feet) const { return (feet + keel) * factor; }
  double Feet(double shown) const { return shown / factor - keel; }
};

/** Round distances for the marks of a scale. */
struct tTicks {
  double major;  // with a number
  double minor;

  /** The closest whose numbers lie at least so far apart. */
  static tTicks Apart(double least);

  /** Calls `mark(depth, isMajor)` for those between two depths, but for any too near an end. */
  void ForEach(double top, double bottom, const auto& mark) const {
    const auto perMajor = std::llround(major / minor);
    const double slack = minor / 20;
    for (auto i = std::llround(std::ceil((top - slack) / minor)) + 1;
         static_cast<double>(i + 1) * minor <= bottom + slack; ++i) {
      mark(static_cast<double>(i) * minor, i % perMajor == 0);
    }
  }
  tString Label(double depth) const;
};

/** Of an end of a scale: with a decimal only where it tells something. */
tString LimitText(double depth);
