#pragma once

#include <cstdint>
#include <vector>

/** Warns of a value that crosses its limit, and again when it has become much worse. Waves and a swinging
 *  boat cross both again and again, and are no news each time: what was told counts until all has been
 *  better for a minute. */
class tLimitAlarm {
 public:
  /** A tAlarmId, and how many times the danger of which it has told is worth another word. */
  explicit tLimitAlarm(int id, double muchWorse = 2) : id(id), muchWorse(muchWorse) {}

  /** For every value. `danger` is 0 inside the limit; beyond it twice as much is twice as bad, or always
   *  the same where there is no worse. `isWellBack` is true from a margin on. With `isQuiet` nobody is
   *  told. */
  void Check(bool& isRaised, double danger, bool isWellBack, bool isQuiet = false);
  void End(bool& isRaised) const;

 private:
  struct tValue {
    std::int64_t ms;  // host::Clock
    double danger;
  };

  int id;
  double muchWorse;
  double told = 0;
  std::vector<tValue> lastMinute;  // the worst, the worst after that, and so on
};

/** The user has switched a watch off, or given it another limit: what was said of the old one is over. */
template <class tSettings, class tLimit>
bool IsWatchOver(const tSettings& before, const tSettings& now, bool tSettings::*on,
                 tLimit tSettings::*limit) {
  return before.*on && (!(now.*on) || now.*limit != before.*limit);
}
