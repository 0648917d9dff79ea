#include "nav/gps/received_waypoints.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

#include "core/geo/position_format.h"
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

bool IsStored(const tWaypoint& waypoint) {
  const tDataStorageProxy store;
  for (int i = 0; i < store->GetWaypointCount(); ++i) {
    const auto stored = store->GetWaypoint(store->GetWaypointAt(i));
    if (stored && stored->name == waypoint.name && stored->position == waypoint.position) {
      return true;
    }
  }
  return false;
}

/** A call tells whole minutes; the rest is cut off. An exact one has no such minute. */
bool IsInMinuteOf(const tMercatorPoint& point, const tMercatorPoint& call) {
  if (point == call) return true;
  constexpr double kMinute = kRadiansPerDegree / 60;
  const auto isPart = [](double exact, double whole) {
    constexpr double kRounding = 0.0005;
    if (std::abs(std::remainder(whole / kMinute, 1)) > kRounding) return false;
    const double minutes = (std::abs(exact) - std::abs(whole)) / kMinute;
    return minutes > -kRounding && minutes < 1 - kRounding;
  };
  const tLatLon place(point), corner(call);
  return isPart(place.lat, corner.lat) && isPart(place.lon, corner.lon);
}

constexpr int kLeewaySeconds = 120;  // a call tells whole minutes, or no time at all

/** Others still pass it on, but she has called again since. */
bool IsOlder(const tWaypoint& call, const tWaypoint& latest) {
  // Without a need it was another display that told of this call, and the time is that of hearing it.
  const bool isSameCall = NeedOf(latest).IsEmpty() && IsInMinuteOf(latest.position, call.position);
  return !isSameCall && call.time + kLeewaySeconds < latest.time;
}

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
  if (IsInMinuteOf(earlier.position, call.position)) call.position = earlier.position;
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

/** Another display tells neither need nor time: from elsewhere it was later than the call before. It may
 *  have heard only the old call that others pass on. */
void tReceivedWaypoints::OnSharedCall(tWaypoint call) {
  if (const auto latest = LastCallOf(call)) {
    const bool isOld =
        oldCall && IsSameVessel(call, *oldCall) && IsInMinuteOf(call.position, oldCall->position);
    if (isOld) call.position = latest->position;
    const bool isThere = IsInMinuteOf(latest->position, call.position);
    call.time = latest->time + (isThere ? 0 : kLeewaySeconds + 1);
  }
  KeepCall(call, false);
}

void tReceivedWaypoints::OnCall(std::string_view sentence, const tDateTime& now) {
  tDscCall call;
  const tDscResult decoded = DecodeDscCall(call, sentence, now);
  if (decoded == tDscResult::Nothing) return;
  TellAsItIs();
  tWaypoint& vessel = call.waypoint;
  const auto latest = LastCallOf(vessel);
  // Her own calls always count: the clocks of radios are often wrong.
  const bool isOld = latest && call.sender != vessel.name && IsOlder(vessel, *latest);
  const bool isElsewhere = latest && !IsInMinuteOf(latest->position, vessel.position);
  if (isElsewhere) oldCall = isOld ? vessel : *latest;
  if (isOld) {
    // It tells what she needs, but no more where she is.
    vessel.position = latest->position;
    vessel.time = latest->time;
    expandedCall.reset();
  }
  KeepCall(vessel, false);  // at once: what is to follow may get lost
  if (isOld || decoded == tDscResult::Complete) return Tell(vessel, isOld);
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

std::vector<tReceivedWaypoints::tKnownCall> tReceivedWaypoints::CallsOf(
    const tWaypoint& vessel) const {
  std::vector<tKnownCall> calls;
  const auto look = [&](int id, const tWaypoint& call) {
    if (IsSameVessel(vessel, call)) calls.push_back({id, call});
  };
  for (const tWaypoint& call : unstored) look(kNoItem, call);
  const tDataStorageProxy store;
  for (int i = 0; i < store->GetWaypointCount(); ++i) {
    const int id = store->GetWaypointAt(i);
    if (const auto stored = store->GetWaypoint(id)) look(id, *stored);
  }
  return calls;
}

/** Best a mark of the same kind, as she may also have told merely where she is; then the one that names
 *  the same need, and of several the newest. */
std::optional<tReceivedWaypoints::tKnownCall> tReceivedWaypoints::EarlierCall(
    const tWaypoint& call) const {
  std::vector<tKnownCall> calls = CallsOf(call);
  std::erase_if(calls, [&](const auto& known) { return !IsSameCall(call, known.call); });
  const auto best = std::ranges::max_element(calls, {}, [&](const tKnownCall& known) {
    const tWaypoint& earlier = known.call;
    return std::tuple(earlier.symbol == call.symbol, NeedOf(earlier) == NeedOf(call), earlier.time);
  });
  return best == calls.end() ? std::nullopt : std::optional(*best);
}

std::optional<tWaypoint> tReceivedWaypoints::LastCallOf(const tWaypoint& vessel) const {
  std::optional<tWaypoint> latest;
  for (const auto& [id, call] : CallsOf(vessel)) {
    if (call.IsCall() && (!latest || call.time > latest->time)) latest = call;
  }
  return latest;
}

void tReceivedWaypoints::KeepCall(tWaypoint call, bool isExact) {
  const auto earlier = EarlierCall(call);
  if (earlier) {
    Complete(call, earlier->call, isExact);
    std::erase(unstored, earlier->call);
  }
  const tStoreResult result = Keep(call, earlier ? earlier->id : kNoItem);
  if (result != kStored) Warn(call, result);
  // Nor is she any more where she had another need, or has merely told her place.
  for (auto& [id, other] : CallsOf(call)) {
    if (id == kNoItem || !other.IsCall() || IsInMinuteOf(other.position, call.position)) continue;
    other.position = call.position;
    Keep(other, id);
  }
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
                                 : IsInMinuteOf(earlier->position, call.position);
    if (isKnown) return;
    told.erase(earlier);
  }
  if (told.size() == kMostVessels) told.erase(told.begin());
  told.push_back(call);
  calls.Tell(call);
}
