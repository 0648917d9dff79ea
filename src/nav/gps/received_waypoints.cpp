#include "nav/gps/received_waypoints.h"

#include "core/trace.h"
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

/** What the unit has stored of an earlier call of the same vessel in the same need. */
int FindCall(const tWaypoint& call) {
  constexpr int kNeed = 8;  // characters that tell one need from another
  return FindWaypoint([&](const tWaypoint& stored) {
    return stored.name == call.name && stored.comment.ComparePrefix(call.comment, kNeed, true) == 0;
  });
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
  const tDecoded decoded = DecodeDscCall(call, sentence, now);
  if (decoded == tDecoded::Nothing) return;
  // Kept at once: what is to follow may get lost.
  if (decoded == tDecoded::MoreFollows) {
    expandedCall = call;
    Keep(call, FindCall(call));
  } else {
    Keep(call);
  }
  calls.Tell(call);
}

void tReceivedWaypoints::OnExpansion(std::string_view sentence) {
  if (!expandedCall) return;
  if (DecodeDscExpansion(*expandedCall, sentence) != tDecoded::Complete) return;
  Keep(*expandedCall, FindCall(*expandedCall));
  expandedCall.reset();
}
