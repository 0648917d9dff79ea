#include "kernel/subscriber_list.h"

#include <algorithm>

bool tSubscriberList::Add(std::int32_t key, const tMailAddress& address, tRef<tObject> data) {
  if (Count() >= capacity) return false;
  entries.push_back({key, address, std::move(data)});
  return true;
}

bool tSubscriberList::Remove(std::int32_t key, const tMailAddress& address) {
  const auto found = std::ranges::find_if(
      entries, [&](const auto& entry) { return entry.key == key && entry.address == address; });
  if (found == entries.end()) return false;
  *found = entries.back();
  entries.pop_back();
  return true;
}
