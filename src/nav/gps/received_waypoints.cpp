#include "nav/gps/received_waypoints.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/trace.h"
#include "host/clock.h"
#include "nav/nmea0183/waypoint_sentences.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "userdata/data_storage_proxy.h"

namespace {

template <class tMatch>
int FindWaypoint(tMatch matches) {
  const tDataStorageProxy store;
  for (int i = 0; i < store->GetWaypointCount(); ++i) {
    const int id = store->GetWaypointAt(i);
    const auto waypoint = store->GetWaypoint(id);
    if (waypoint && matches(*waypoint)) return id;
  }
  return kNoItem;
}

/** In the place of a stored one, or as a new one for kNoItem. */
void Keep(const tWaypoint& waypoint, int id = kNoItem) {
  const tDataStorageProxy store;
  const int result =
      id == kNoItem ? store->AddWaypoint(waypoint, id) : store->SetWaypoint(id, waypoint);
  if (result != kStored) DbgPrintf("No room for a received waypoint: %i", result);
  System().PostEvent(kUserDataEvent);
}

/** The same vessel in the same need. */
bool IsSameCall(const tWaypoint& call, const tWaypoint& earlier) {
  constexpr int kNeed = 8;  // characters that tell one need from another
  return earlier.name == call.name && earlier.comment.ComparePrefix(call.comment, kNeed, true) == 0;
}

int FindCall(const tWaypoint& call) {
  return FindWaypoint([&](const tWaypoint& stored) { return IsSameCall(call, stored); });
}

/** A call tells whole minutes; the rest is cut off. */
bool IsInMinuteOf(const tMercatorPoint& point, const tMercatorPoint& call) {
  constexpr double kMinute = kRadiansPerDegree / 60;
  const auto isPart = [](double exact, double whole) {
    constexpr double kRounding = 0.0005;
    const double minutes = (std::abs(exact) - std::abs(whole)) / kMinute;
    return minutes > -kRounding && minutes < 1 - kRounding;
  };
  const tLatLon place(point), corner(call);
  return isPart(place.lat, corner.lat) && isPart(place.lon, corner.lon);
}

}  // namespace

void tReceivedWaypoints::Take(tSentenceKind kind, std::string_view sentence, const tDateTime& now) {
  if (kind == tSentenceKind::Dsc) return OnCall(sentence, now);
  if (kind == tSentenceKind::Dse) return OnExpansion(sentence);
  tWaypoint waypoint;
  if (kind != tSentenceKind::Wpl || !DecodeWplSentence(waypoint, sentence, now)) return;
  // Plotters repeat their route every few seconds.
  const int known = FindWaypoint([&](const tWaypoint& stored) {
    return stored.name == waypoint.name && stored.position == waypoint.position;
  });
  if (known == kNoItem) Keep(waypoint);
}

void tReceivedWaypoints::OnCall(std::string_view sentence, const tDateTime& now) {
  tWaypoint call;
  const tDscResult decoded = DecodeDscCall(call, sentence, now);
  if (decoded == tDscResult::Nothing) return;
  TellAsItIs();
  const int known = FindCall(call);  // a radio repeats its calls
  if (decoded == tDscResult::Complete) {
    Keep(call, known);
    return Tell(call, false);
  }
  constexpr int kPatienceMs = 5000;
  expandedCall = call;
  patienceEndsMs = host::TheClock().Milliseconds() + kPatienceMs;
  // Kept at once: what is to follow may get lost. But the exact place may be known from before.
  const auto stored = tDataStorageProxy()->GetWaypoint(known);
  if (!stored || !IsInMinuteOf(stored->position, call.position)) Keep(call, known);
}

void tReceivedWaypoints::OnExpansion(std::string_view sentence) {
  if (!expandedCall) return;
  if (DecodeDscExpansion(*expandedCall, sentence) != tDscResult::Complete) return;
  Keep(*expandedCall, FindCall(*expandedCall));
  Tell(*expandedCall, true);
  expandedCall.reset();
  patienceEndsMs.reset();
}

void tReceivedWaypoints::Look() {
  if (patienceEndsMs && host::TheClock().Milliseconds() >= *patienceEndsMs) TellAsItIs();
}

void tReceivedWaypoints::TellAsItIs() {
  if (std::exchange(patienceEndsMs, std::nullopt)) Tell(*expandedCall, false);
}

void tReceivedWaypoints::Tell(const tWaypoint& call, bool isExact) {
  constexpr std::size_t kMostVessels = 50;
  const auto earlier =
      std::ranges::find_if(told, [&](const tWaypoint& other) { return IsSameCall(call, other); });
  if (earlier != told.end()) {
    const bool isKnown = isExact ? call.position == earlier->position
                                 : IsInMinuteOf(earlier->position, call.position);
    if (isKnown) return;
    told.erase(earlier);
  }
  if (told.size() == kMostVessels) told.erase(told.begin());
  told.push_back(call);
  calls.Tell(call);
}
