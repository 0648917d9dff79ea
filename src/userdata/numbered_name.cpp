#include "userdata/numbered_name.h"

#include "core/text/number_text.h"

namespace {

constexpr int kLongestBeforeNumber = 24;

}  // namespace

tString Numbered(tString name, int number) {
  name.Truncate(kLongestBeforeNumber);
  name.TrimRight();
  return name + " " + IntText(number);
}

tString WithoutNumber(tString name) {
  for (;;) {
    name.TrimRight();
    const int blank = name.ReverseFindChar(' ');
    const tString last = name.Mid(blank + 1, name.Length() - 1);
    const int number = last.ToInt();
    if (blank >= 0 && number >= 2 && last == IntText(number)) {
      name.Truncate(blank);
    } else if (name.Length() > kLongestBeforeNumber) {
      name.Truncate(kLongestBeforeNumber);
    } else {
      return name;
    }
  }
}

bool IsNumbered(const tWaypoint& point) {
  constexpr int kLongest = 5;  // "(100)"
  const tString& name = point.name;
  const int length = name.Length();
  return point.kind == tWaypointKind::RoutePoint &&
         (length == 0 || (length <= kLongest && name[0] == '(' && name[length - 1] == ')'));
}
