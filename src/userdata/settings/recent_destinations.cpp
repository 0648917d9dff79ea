#include "userdata/settings/recent_destinations.h"

void tRecentDestinations::Add(const tRecentFind& find) {
  Remove(find);
  finds.insert(finds.begin(), find);
  if (finds.size() > kMost) finds.pop_back();
}

void tRecentDestinations::Remove(const tRecentFind& find) {
  const auto place = std::ranges::find(finds, find);
  if (place != finds.end()) finds.erase(place);
}

bool tRecentDestinations::Replace(const tRecentFind& old, const tRecentFind& changed) {
  if (std::ranges::find(finds, old) == finds.end()) return false;
  Remove(changed);
  *std::ranges::find(finds, old) = changed;
  return true;
}
