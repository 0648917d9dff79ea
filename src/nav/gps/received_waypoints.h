#pragma once

#include <functional>
#include <optional>
#include <string_view>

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

  /** For the other displays of the boat. */
  tNews<const tWaypoint&> calls;

 private:
  void OnCall(std::string_view sentence, const tDateTime& now);
  void OnExpansion(std::string_view sentence);

  std::optional<tWaypoint> expandedCall;  // more about it is to follow
};
