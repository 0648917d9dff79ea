#include "userdata/vessel_call.h"

tString NeedOf(const tWaypoint& call) {
  tString need = call.comment;
  const int end = need.FindString("\n");
  if (end >= 0) need.Truncate(end);
  return need;
}

bool IsSameCall(const tWaypoint& call, const tWaypoint& earlier) {
  // Some are stored with the 0 that radios send behind the number.
  if (earlier.name != call.name && earlier.name != call.name + "0") return false;
  const tString need = NeedOf(call), before = NeedOf(earlier);
  return need == before || before.IsEmpty() || (need.IsEmpty() && call.symbol == earlier.symbol);
}

std::optional<tWaypoint> LatestCall(const tWaypoint& stored, const tWaypoint& added) {
  const bool isNews = added.time > stored.time;
  const tWaypoint &latest = isNews ? added : stored, &earlier = isNews ? stored : added;
  if (!stored.IsCall() || !added.IsCall() || !IsSameCall(latest, earlier)) return std::nullopt;
  tWaypoint joined = latest;
  if (NeedOf(latest).IsEmpty()) joined.comment = earlier.comment;
  return joined;
}
