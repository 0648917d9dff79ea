#pragma once

#include <cstdint>

/** Warns of a value that crosses its limit. Waves and a swinging boat cross it again and again, and are
 *  no news each time; but whoever has stayed just inside for a minute is warned when he leaves. */
class tLimitAlarm {
 public:
  /** A tAlarmId. */
  explicit tLimitAlarm(int id) : id(id) {}

  /** For every value. `isWellBack` is true from a margin on. With `isQuiet` nobody is told. */
  void Check(bool& isRaised, bool isBeyond, bool isWellBack, bool isQuiet = false);
  void End(bool& isRaised) const;

 private:
  int id;
  std::int64_t beyondMs = 0;  // host::Clock
};

/** The user has switched a watch off, or given it another limit: what was said of the old one is over. */
template <class tSettings, class tLimit>
bool IsWatchOver(const tSettings& before, const tSettings& now, bool tSettings::*on,
                 tLimit tSettings::*limit) {
  return before.*on && (!(now.*on) || now.*limit != before.*limit);
}
