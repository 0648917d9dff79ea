#pragma once

#include <optional>
#include <vector>

#include "core/kernel_lock.h"
#include "map/search/loaded_maps.h"

/** Sorted lists that lie in the maps' files and are read an entry at a time. A table is anything with
 *  a `count` and At(entry), and the `map` whose order it has; an entry that cannot be read is empty. */

/** The first entry from `low` up to `high` that is not before what is looked for, or `high`. */
int Bisect(int low, int high, auto isBefore) {
  while (low < high) {
    const int middle = low + (high - low) / 2;
    isBefore(middle) ? low = middle + 1 : high = middle;
  }
  return low;
}

int LowerBound(const auto& table, const auto& key) {
  return Bisect(0, table.count,
                [&](int entry) { return table.map->order(table.At(entry), key) < 0; });
}

/** The first of the entries that equal a key. */
std::optional<int> FindEntry(const auto& table, const auto& key) {
  const int entry = LowerBound(table, key);
  if (entry == table.count || table.map->order(table.At(entry), key) != 0) return std::nullopt;
  return entry;
}

/** Goes through several tables at once, up or down, and gives each name one time. */
template <class tTable>
class tMergedWalk {
 public:
  using tKey = decltype(std::declval<tTable>().At(0));
  /** Entries of one name in one table, from `first` on in the walk's direction. */
  struct tRun {
    const tTable* table;
    int first, count;
  };
  struct tName {
    tKey key;
    /** In the order of the tables. */
    std::vector<tRun> runs;

    int Count() const {
      int count = 0;
      for (const tRun& run : runs) count += run.count;
      return count;
    }
  };

  /** `step` is 1 or -1. */
  tMergedWalk(const tLoadedMaps& maps, int step) : step(step), maps(maps) {}

  /** The entry may lie beyond the table's ends. */
  void Start(const tTable& table, int entry) { cursors.push_back({&table, entry, std::nullopt}); }

  /** What Next() will give; null at the end. */
  const tKey* Peek() {
    const tCursor* lead = Lead();
    return lead ? &*lead->key : nullptr;
  }

  std::optional<tName> Next() {
    KernelSafePoint();
    tCursor* const lead = Lead();
    if (!lead) return std::nullopt;
    tName name{std::move(*lead->key), {}};
    for (tCursor& cursor : cursors) {
      if (&cursor == lead || (cursor.key && maps.Order(*cursor.key, name.key) == 0)) {
        name.runs.push_back(Pass(cursor, &cursor == lead ? name.key : *cursor.key));
      }
    }
    return name;
  }

  const int step;

 private:
  struct tCursor {
    const tTable* table;
    int entry;
    std::optional<tKey> key;  // of that entry, once it is read

    bool Has(int other) const { return other >= 0 && other < table->count; }
    bool Read() {
      if (!key && Has(entry)) key = table->At(entry);
      return key.has_value();
    }
  };

  tCursor* Lead() {
    tCursor* lead = nullptr;
    for (tCursor& cursor : cursors) {
      if (!cursor.Read()) continue;
      if (!lead || maps.Order(*cursor.key, *lead->key) * step < 0) lead = &cursor;
    }
    return lead;
  }

  /** Most names come once. One that fills thousands of entries is passed in doubling strides. The key is
   *  a copy, as the cursor's own goes with its first step. */
  tRun Pass(tCursor& cursor, const tKey key) const {
    const tNameOrder& order = cursor.table->map->order;
    tRun run{cursor.table, cursor.entry, 1};
    cursor = {run.table, run.first + step, std::nullopt};
    if (!cursor.Read() || order(*cursor.key, key) != 0) return run;

    const auto isInRun = [&](int n) {
      const int entry = run.first + n * step;
      return cursor.Has(entry) && order(run.table->At(entry), key) == 0;
    };
    int stride = 2;
    while (isInRun(stride)) stride *= 2;
    run.count = Bisect(stride / 2 + 1, stride, isInRun);
    cursor = {run.table, run.first + run.count * step, std::nullopt};
    return run;
  }

  const tLoadedMaps& maps;
  std::vector<tCursor> cursors;
};
