#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "nav/gps/position_report.h"
#include "nav/nmea0183/classifier.h"
#include "nav/nmea0183/sentences.h"

/** Puts together what a receiver says in single sentences. Each counts for 6 s, so that it may tell
 *  some things less often than its position. */
class tNmeaReceiver {
 public:
  /** Takes the kinds from Rmc to Mxe. Every RMC completes a report; all receivers send it. One that
   *  has been heard before is none: two instruments that tell each other where they are would keep
   *  a position alive for ever. */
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
  bool IsEcho(const tGpsFix& fix);
  tPositionReport Report() const;
  tSatelliteStatus Satellites(bool isDifferential) const;
  std::vector<tSatelliteInView> InView() const;
  std::vector<std::int16_t> Used(bool isDifferential) const;

  tRmc rmc;
  std::optional<tHeard<tGga>> gga;
  std::optional<tHeard<tMxe>> mxe;
  std::vector<tSystem> systems;
  std::vector<tHeard<tGsa>> solutions;  // one for each system, too
  bool solutionsAreReported = false;
  /** When the boat was where, the last times. */
  std::array<std::pair<std::int32_t, tLatLon>, 8> told{};
  std::size_t nextTold = 0;
  bool tellsSeconds = false;  // some tell the minute alone

  double altitudeFt = 0;
  std::string text;
};
