#pragma once

#include <cstddef>
#include <map>
#include <set>

/** Gives out runs of neighbouring pages, each from the smallest gap that holds it. Gaps that touch
 *  become one, so large blocks of changing sizes never use the memory up. Numbers are pages. */
class tPageRuns {
 public:
  explicit tPageRuns(std::size_t pages) { AddGap(0, pages); }

  static constexpr std::size_t kNone = ~std::size_t{0};
  /** The first page, or kNone. */
  std::size_t Take(std::size_t pages);
  void GiveBack(std::size_t first, std::size_t pages);
  /** Length of the gap that Take would use; 0 if none. */
  std::size_t GapFor(std::size_t pages) const;

 private:
  struct tGap {
    std::size_t pages, first;
    auto operator<=>(const tGap&) const = default;
  };
  void AddGap(std::size_t first, std::size_t pages);
  void RemoveGap(std::map<std::size_t, std::size_t>::iterator gap);

  std::map<std::size_t, std::size_t> byPlace;  // first page: length
  std::set<tGap> bySize;
};
