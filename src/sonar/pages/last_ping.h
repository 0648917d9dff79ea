#pragma once

#include <optional>
#include <tuple>

#include "graphics/display.h"
#include "services/sensors/sonar_events.h"
#include "sonar/chart/colour_map.h"
#include "sonar/engine/echoes.h"

/** The newest ping of a channel with the colours to show it in, for scopes and flashers. */
class tLastPing {
 public:
  /** Takes it as it is now, and installs the colours. False while there is none of this range, as
   *  just after a change, or while the chart is stopped. */
  bool Fetch(tFrequency frequency, tDisplayKind kind, const tSonarRange& range);

  tSonarPing ping;
  tSonarColourMap colours;
  int threshold = 0;  // of the kind of display

 private:
  std::optional<std::tuple<int, tFrequency, tDisplayKind, tDisplayMode>> coloursOf;
};
