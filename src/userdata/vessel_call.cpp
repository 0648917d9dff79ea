#include "userdata/vessel_call.h"

#include "core/text/translate.h"

namespace {

bool IsTold(const tString& need) { return !need.IsEmpty() && need != Tr(kUntoldNeed); }

}  // namespace

tString NeedOf(const tWaypoint& call) {
  tString need = call.comment;
  const int end = need.FindString("\n");
  if (end >= 0) need.Truncate(end);
  return need;
}

bool IsSameCall(const tWaypoint& call, const tWaypoint& earlier) {
  // Some are stored with the 0 that radios send behind the number.
  if (earlier.name != call.name && earlier.name != call.name + "0") return false;
  // Who only tells where she is takes no call for help back.
  const bool wasDistress = earlier.symbol == tWaypoint::kDistressSymbol;
  if (wasDistress && call.symbol == tWaypoint::kCallSymbol) return false;
  const tString need = NeedOf(call), before = NeedOf(earlier);
  return need == before || !IsTold(before) || (!IsTold(need) && call.symbol == earlier.symbol);
}

bool TellsLess(const tWaypoint& call, const tWaypoint& earlier) {
  const tString need = NeedOf(call), before = NeedOf(earlier);
  return need != before && !IsTold(need) && !before.IsEmpty();
}

std::optional<tWaypoint> LatestCall(const tWaypoint& stored, const tWaypoint& added) {
  const bool isNews = added.time > stored.time;
  const tWaypoint &latest = isNews ? added : stored, &earlier = isNews ? stored : added;
  if (!stored.IsCall() || !added.IsCall() || !IsSameCall(latest, earlier)) return std::nullopt;
  tWaypoint joined = latest;
  if (TellsLess(latest, earlier)) joined.comment = earlier.comment;
  return joined;
}
