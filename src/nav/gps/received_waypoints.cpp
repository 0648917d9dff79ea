#include "nav/gps/received_waypoints.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

#include "core/geo/great_circle.h"
#include "core/geo/position_format.h"
#include "core/lengths.h"
#include "core/text/translate.h"
#include "host/clock.h"
#include "nav/change_waypoint.h"
#include "nav/store_error.h"
#include "services/alarms/alarm_id.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/vessel_call.h"

namespace {

/** In the place of a stored one, or as a new one for kNoItem. */
tStoreResult Keep(const tWaypoint& waypoint, int id = kNoItem) {
  const tStoreResult result =
      id == kNoItem ? tDataStorageProxy()->AddWaypoint(waypoint, id) : ChangeWaypoint(id, waypoint);
  if (result == kStored) System().PostEvent(kUserDataEvent);
  return result;
}

/** Maybe with other decimals: plotters write more of them on a card than on a cable. */
bool IsStored(const tWaypoint& waypoint) {
  constexpr double kSameMark = 10 / kMetresPerNauticalMile;
  const tDataStorageProxy store;
  for (int i = 0; i < store->GetWaypointCount(); ++i) {
    const auto stored = store->GetWaypoint(store->GetWaypointAt(i));
    if (!stored || stored->name != waypoint.name) continue;
    const double apart = RhumbDistanceNm(tLatLon(stored->position), tLatLon(waypoint.position));
    if (apart < kSameMark) return true;
  }
  return false;
}

/** Best a mark of the same kind, as she may also have told merely where she is; then the one that names
 *  the same need, and of several the newest. */
int FindCall(const tWaypoint& call) {
  const tDataStorageProxy store;
  int found = kNoItem;
  std::tuple<bool, bool, std::int32_t> best;
  for (int i = 0; i < store->GetWaypointCount(); ++i) {
    const int id = store->GetWaypointAt(i);
    const auto stored = store->GetWaypoint(id);
    if (!stored || !IsSameCall(call, *stored)) continue;
    const std::tuple likeness(stored->symbol == call.symbol, NeedOf(*stored) == NeedOf(call),
                              stored->time);
    if (found != kNoItem && likeness <= best) continue;
    found = id;
    best = likeness;
  }
  return found;
}

constexpr double kMinute = kRadiansPerDegree / 60;
constexpr double kRounding = 0.0005;  // of a minute

/** A call tells whole minutes; the rest is cut off. */
bool IsInSameMinute(const tMercatorPoint& call, const tMercatorPoint& other) {
  const auto minutes = [](double angle) {
    return std::floor(std::abs(angle) / kMinute + kRounding);
  };
  const tLatLon one(call), two(other);
  return minutes(one.lat) == minutes(two.lat) && minutes(one.lon) == minutes(two.lon);
}

bool IsWholeMinute(const tMercatorPoint& call) {
  const auto rest = [](double angle) { return std::abs(std::remainder(angle / kMinute, 1)); };
  const tLatLon place(call);
  return std::max(rest(place.lat), rest(place.lon)) <= kRounding;
}

constexpr int kLeewaySeconds = 120;  // a call tells whole minutes, or no time at all

/** What radios that repeat a call leave out, and others that speak of it, is known from before. An exact
 *  call tells its place and all about it anew. */
void Complete(tWaypoint& call, const tWaypoint& earlier, bool isExact) {
  const tString need = NeedOf(earlier);
  if (TellsLess(call, earlier)) {
    call.comment.Delete(0, NeedOf(call).Length() - 1);
    call.comment.Insert(0, need);
  }
  if (isExact) return;
  if (NeedOf(call) == need) call.comment = earlier.comment;
  if (IsWholeMinute(call.position) && IsInSameMinute(call.position, earlier.position)) {
    call.position = earlier.position;
  }
}

}  // namespace

void tReceivedWaypoints::Take(tSentenceKind kind, std::string_view sentence, const tDateTime& now) {
  if (kind == tSentenceKind::Dsc) return OnCall(sentence, now);
  if (kind == tSentenceKind::Dse) return OnExpansion(sentence);
  tWaypoint waypoint;
  if (kind == tSentenceKind::Wpl && DecodeWplSentence(waypoint, sentence, now)) Take(waypoint);
}

void tReceivedWaypoints::Take(const tWaypoint& waypoint) {
  if (waypoint.IsCall()) return OnSharedCall(waypoint);
  // Plotters repeat their route every few seconds.
  if (!IsStored(waypoint)) Keep(waypoint);
}

/** Another display tells no time: from elsewhere it was later than the call before, unless she is known
 *  to have left that place. */
void tReceivedWaypoints::OnSharedCall(tWaypoint call) {
  if (const auto earlier = EarlierCall(call)) {
    const bool isOld =
        left && IsSameCall(call, *left) && IsInSameMinute(call.position, left->position);
    if (isOld) call.position = earlier->position;
    const bool isThere = IsInSameMinute(call.position, earlier->position);
    call.time = earlier->time + (isThere ? 0 : kLeewaySeconds + 1);
  }
  KeepCall(call, false);
}

void tReceivedWaypoints::OnCall(std::string_view sentence, const tDateTime& now) {
  tDscCall call;
  const tDscResult decoded = DecodeDscCall(call, sentence, now);
  if (decoded == tDscResult::Nothing) return;
  TellAsItIs();
  tWaypoint& vessel = call.waypoint;
  tWaypoint inAnyNeed = vessel;
  inAnyNeed.comment.Clear();
  const auto earlier = EarlierCall(inAnyNeed);
  const bool hasMoved = earlier && !IsInSameMinute(vessel.position, earlier->position);
  // Others still pass on what she has said before. Her own calls always count: the clocks of radios are
  // often wrong. Without a need it was another display that told of her, at a time of its own.
  const bool isOld = earlier && call.sender != vessel.name &&
                     vessel.time + kLeewaySeconds < earlier->time &&
                     (hasMoved || !NeedOf(*earlier).IsEmpty());
  if (hasMoved) left = isOld ? vessel : *earlier;
  if (isOld) {
    // It tells what she needs, but no more where she is.
    vessel.position = earlier->position;
    vessel.time = earlier->time;
    expandedCall.reset();
  }
  KeepCall(vessel, false);  // at once: what is to follow may get lost
  if (isOld || decoded == tDscResult::Complete) return Tell(vessel, false);
  constexpr int kPatienceMs = 5000;
  expandedCall = call;
  patienceEndsMs = host::TheClock().Milliseconds() + kPatienceMs;
}

void tReceivedWaypoints::OnExpansion(std::string_view sentence) {
  if (!expandedCall) return;
  if (DecodeDscExpansion(*expandedCall, sentence) != tDscResult::Complete) return;
  KeepCall(expandedCall->waypoint, true);
  Tell(expandedCall->waypoint, true);
  expandedCall.reset();
  patienceEndsMs.reset();
}

std::optional<tWaypoint> tReceivedWaypoints::EarlierCall(const tWaypoint& call) const {
  const auto waiting = std::ranges::find_if(
      unstored, [&](const tWaypoint& other) { return IsSameCall(call, other); });
  if (waiting != unstored.end()) return *waiting;
  return tDataStorageProxy()->GetWaypoint(FindCall(call));
}

void tReceivedWaypoints::KeepCall(tWaypoint call, bool isExact) {
  const int stored = FindCall(call);
  if (const auto earlier = EarlierCall(call)) {
    Complete(call, *earlier, isExact);
    std::erase(unstored, *earlier);
  }
  const tStoreResult result = Keep(call, stored);
  if (result != kStored) Warn(call, result);
}

/** It stands nowhere else, so the last vessels stay in the alarm together. */
void tReceivedWaypoints::Warn(const tWaypoint& call, tStoreResult why) {
  constexpr std::size_t kMostVessels = 4;
  if (unstored.size() == kMostVessels) unstored.pop_back();
  unstored.insert(unstored.begin(), call);
  tString text;
  for (const tWaypoint& vessel : unstored) {
    const tString need = NeedOf(vessel);
    const auto place =
        tPositionFormat(kPositionSettings.Load()).FormatPositionTwoLines(tLatLon(vessel.position));
    text += need.IsEmpty() ? vessel.name : Tr("%s: %s", {vessel.name, need});
    text += "\n" + place[0] + "\n" + place[1] + "\n\n";
  }
  System().RaiseAlarm(kUnstoredCallAlarm, text + StoreErrorText(why, tStoredItem::Waypoint));
}

void tReceivedWaypoints::Look() {
  if (patienceEndsMs && host::TheClock().Milliseconds() >= *patienceEndsMs) TellAsItIs();
  const tDataStorageProxy store;
  if (unstored.empty() || store->GetWaypointCount() >= store->GetWaypointLimit()) return;
  if (Keep(unstored.front()) == kStored) unstored.erase(unstored.begin());
}

void tReceivedWaypoints::TellAsItIs() {
  if (std::exchange(patienceEndsMs, std::nullopt)) Tell(expandedCall->waypoint, false);
}

void tReceivedWaypoints::Tell(const tWaypoint& call, bool isExact) {
  constexpr std::size_t kMostVessels = 50;
  // They hear whether she needs help, but not why.
  const auto earlier = std::ranges::find_if(told, [&](const tWaypoint& other) {
    return other.name == call.name && other.symbol == call.symbol;
  });
  if (earlier != told.end()) {
    const bool isKnown = isExact ? call.position == earlier->position
                                 : IsInSameMinute(call.position, earlier->position);
    if (isKnown) return;
    told.erase(earlier);
  }
  if (told.size() == kMostVessels) told.erase(told.begin());
  told.push_back(call);
  calls.Tell(call);
}
