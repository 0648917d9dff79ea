#pragma once

#include <algorithm>
#include <array>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "core/text/string.h"
#include "userdata/store_result.h"

/** Items with a `name`, each under a number (its id) that it keeps. Lists show them by position: by
 *  name, numbers within names by value, and equal names by id. */
template <class T, int kLimit>
class tNumberedList {
 public:
  int Count() const { return static_cast<int>(order.size()); }
  /** The id at a position; kNoItem behind the end. */
  int At(int position) const {
    return position >= 0 && position < Count() ? order[position] : kNoItem;
  }
  int PositionOf(int id) const {
    const auto found = std::ranges::find(order, id);
    return found == order.end() ? kNoItem : static_cast<int>(found - order.begin());
  }
  /** Null when there is none. */
  T* Find(int id) { return IsNumber(id) && items[id] ? &*items[id] : nullptr; }
  const T* Find(int id) const { return const_cast<tNumberedList*>(this)->Find(id); }
  /** The ids in the order of the list. */
  const std::vector<int>& Ids() const { return order; }

  /** The lowest id that is neither in use nor kept back; kNoItem when there is none. */
  int FreeId(const auto& isKeptBack) const {
    for (int id = 0; id < kLimit; ++id) {
      if (!items[id] && !isKeptBack(id)) return id;
    }
    return kNoItem;
  }
  int FreeId() const {
    return FreeId([](int) { return false; });
  }

  static bool IsNumber(int id) { return id >= 0 && id < kLimit; }
  /** Under a number in range, new or in place of the item that had it. */
  void Put(int id, T item) {
    Erase(id);
    const auto comesBefore = [&](int listed) {
      const int difference = items[listed]->name.CompareNatural(item.name);
      return difference < 0 || (difference == 0 && listed < id);
    };
    order.insert(std::ranges::partition_point(order, comesBefore), id);
    items[id] = std::move(item);
  }
  void Erase(int id) {
    if (!Find(id)) return;
    std::erase(order, id);
    items[id].reset();
  }
  void Clear() {
    items.fill({});
    order.clear();
  }

  /** The lowest number from 1 on that `nameOf` makes into a name nobody has. */
  tString FreeName(const auto& nameOf) const {
    for (int number = 1;; ++number) {
      tString name = nameOf(number);
      const auto hasIt = [&](int id) { return items[id]->name == name; };
      if (std::ranges::none_of(order, hasIt)) return name;
    }
  }

 private:
  std::array<std::optional<T>, kLimit> items;
  std::vector<int> order;
};
