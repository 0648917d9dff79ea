#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "nav/gps/cable_turn.h"
#include "nav/gps/position_report.h"
#include "nav/nmea0183/classifier.h"
#include "nav/nmea0183/sentences.h"

/** Puts together what a receiver says in single sentences. Each counts for 6 s, so that it may tell
 *  some things less often than its position. A position that somebody makes up to practise is none. */
class tNmeaReceiver {
 public:
  /** Takes the kinds from Rmc to Mxe. An RMC completes a report, unless it is of another receiver on the
   *  cable, or says nothing new. All receivers send it. */
  std::optional<tPositionReport> Hear(tSentenceKind kind, std::string_view sentence,
                                      std::int64_t nowMs);

 private:
  template <class T>
  struct tHeard {
    T said;
    std::int64_t untilMs = 0;
  };
  /** Newer receivers follow the satellites of several systems, and tell of each under its own
   *  letters, once for each band. */
  struct tSystem {
    std::string letters;
    int band = 0;
    std::array<std::optional<tHeard<tGsv>>, 4> messages;  // more than the unit shows
  };

  void HearOfSatellites(std::string_view sentence, std::int64_t untilMs);
  void Forget(std::int64_t nowMs);
  tPositionReport Report() const;
  tSatelliteStatus Satellites(bool isDifferential) const;
  std::vector<tSatelliteInView> InView() const;
  std::vector<std::int16_t> Used(bool isDifferential) const;

  tCableTurn turn;
  tRmc rmc;
  std::optional<tHeard<tGga>> gga;
  std::optional<tHeard<tMxe>> mxe;
  std::vector<tSystem> systems;
  std::vector<tHeard<tGsa>> solutions;  // one for each system, too
  bool solutionsAreReported = false;
  bool tellsSeconds = false;  // some tell the minute alone

  double altitudeFt = 0;
  std::string text;
};
