#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "core/date_time.h"
#include "core/news.h"
#include "kernel/message.h"
#include "nav/nmea0183/classifier.h"
#include "nav/nmea0183/waypoint_sentences.h"
#include "userdata/store_result.h"

/** What another display of the boat tells on the NMEA 2000 network. */
struct tSharedWaypointMail : tMessageOf<tComponent::Gps, 23> {
  explicit tSharedWaypointMail(tWaypoint waypoint) : waypoint(std::move(waypoint)) {}
  tWaypoint waypoint;
};

/** Keeps what plotters, radios and other displays send: their waypoints, and the places from which
 *  vessels have called, most of them in distress. Who calls again is moved, and whoever goes to her is
 *  led on. */
class tReceivedWaypoints {
 public:
  /** Other kinds than Wpl, Dsc and Dse are none of its business. */
  void Take(tSentenceKind kind, std::string_view sentence, const tDateTime& now);
  /** A call has the symbol of one, and the number of the vessel for a name. */
  void Take(const tWaypoint& waypoint);

  /** Every second: an expansion that has not come by now is lost. A vessel for which there was no room
   *  gets a place when the user has made some, as the alarm asks of him. */
  void Look();

  /** For the other displays of the boat: complete calls, and a repeated one only when it says something
   *  new. */
  tNews<const tWaypoint&> calls;

 private:
  void OnCall(std::string_view sentence, const tDateTime& now);
  void OnExpansion(std::string_view sentence);
  void OnSharedCall(tWaypoint call);
  /** What is known of the vessel, also of one for whom there was no room. */
  std::optional<tWaypoint> EarlierCall(const tWaypoint& call) const;
  void KeepCall(tWaypoint call, bool isExact);
  void Warn(const tWaypoint& call, tStoreResult why);
  void TellAsItIs();
  void Tell(const tWaypoint& call, bool isExact);

  std::optional<tDscCall> expandedCall;  // more about it is to follow
  std::optional<std::int64_t> patienceEndsMs;
  std::optional<tWaypoint> left;    // the call from where a vessel is no more
  std::vector<tWaypoint> told;      // the last call of each vessel
  std::vector<tWaypoint> unstored;  // for which there was no room
};
