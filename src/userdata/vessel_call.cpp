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
