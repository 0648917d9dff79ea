#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "core/date_time.h"
#include "core/news.h"
#include "nav/nmea0183/classifier.h"
#include "userdata/waypoint.h"

/** Keeps what plotters and radios on the serial ports send: their waypoints, and the places from
 *  which others have called, most of them in distress. */
class tReceivedWaypoints {
 public:
  /** Other kinds than Wpl, Dsc and Dse are none of its business. */
  void Take(tSentenceKind kind, std::string_view sentence, const tDateTime& now);

  /** Every second: an expansion that has not come by now is lost. */
  void Look();

  /** For the other displays of the boat: complete calls, and a repeated one only when it says something
   *  new. */
  tNews<const tWaypoint&> calls;

 private:
  void OnCall(std::string_view sentence, const tDateTime& now);
  void OnExpansion(std::string_view sentence);
  void TellAsItIs();
  void Tell(const tWaypoint& call, bool isExact);

  std::optional<tWaypoint> expandedCall;  // more about it is to follow
  std::optional<std::int64_t> patienceEndsMs;
  std::vector<tWaypoint> told;  // the last call of each vessel
};
