#include "core/page_runs.h"

#include <iterator>

std::size_t tPageRuns::Take(std::size_t pages) {
  const auto found = bySize.lower_bound({pages, 0});
  if (found == bySize.end()) return kNone;
  const tGap gap = *found;
  RemoveGap(byPlace.find(gap.first));
  if (gap.pages > pages) AddGap(gap.first + pages, gap.pages - pages);
  return gap.first;
}

void tPageRuns::GiveBack(std::size_t first, std::size_t pages) {
  const auto after = byPlace.lower_bound(first);
  if (after != byPlace.begin()) {
    const auto before = std::prev(after);
    if (before->first + before->second == first) {
      first = before->first;
      pages += before->second;
      RemoveGap(before);
    }
  }
  if (after != byPlace.end() && after->first == first + pages) {
    pages += after->second;
    RemoveGap(after);
  }
  AddGap(first, pages);
}

std::size_t tPageRuns::GapFor(std::size_t pages) const {
  const auto found = bySize.lower_bound({pages, 0});
  return found == bySize.end() ? 0 : found->pages;
}

void tPageRuns::AddGap(std::size_t first, std::size_t pages) {
  byPlace[first] = pages;
  bySize.insert({pages, first});
}

void tPageRuns::RemoveGap(std::map<std::size_t, std::size_t>::iterator gap) {
  bySize.erase({gap->second, gap->first});
  byPlace.erase(gap);
}
