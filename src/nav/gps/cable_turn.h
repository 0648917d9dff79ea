#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "nav/nmea0183/sentences.h"

/** Whom the unit listens to on a cable that several receivers share, or on which displays say again what
 *  they have heard. Whoever tells a position has the turn as long as his time goes on. One alone always
 *  has it, also without a time. `letters` are the two that a sentence begins with. */
class tCableTurn {
 public:
  /** Whether he says this; of an RMC also, whether it is news. `last` is the GGA that still counts, if any. */
  bool IsHis(const tRmc& said, std::string_view letters, std::int64_t nowMs);
  bool IsHis(const tGga& said, const tGga* last, std::string_view letters,
             std::int64_t nowMs) const;
  bool IsHis(const tGsa& said, std::int64_t nowMs) const;

  /** For an RMC of his, and whether the unit has a position by it. */
  void Keep(const tRmc& said, std::string_view letters, bool hasFix, std::int64_t nowMs);

 private:
  std::string hand;            // his letters, and how he writes the time
  std::optional<double> time;  // that he has told last
  std::optional<tLatLon> place;
  bool hasFix = false;
  std::int64_t endsMs = 0;
  /** One alone may change his letters, so only who tells an old moment is another. A gateway alone does
   *  that now and then, too: its last GGA counts for longer than this. */
  std::int64_t othersUntilMs = 0;
  std::int64_t lostUntilMs = 0;  // somebody has no position
};
