#pragma once

#include <optional>

#include "map/search/records.h"

enum class tNameTableKind { Streets, Highways, Localities };

/** One kind of names of all maps as one sorted list, to be entered letter by letter. No such list is
 *  ever built: each call looks into the tables of the maps, on the caller's task, and is quick.
 *
 *      auto at = kStreetIndex.FindNearest("Harb");
 *      if (at) at = kStreetIndex.Spin(true, *at, 2);
 *      if (at) Show(kStreetIndex.GetWindow(*at, 9, 4));
 *
 *  A position from before a change of cards gives nothing, 0 and no rows. */
template <class tKey>
class tNameIndex {
 public:
  constexpr explicit tNameIndex(tNameTableKind kind) : kind(kind) {}

  /** Names that several maps have count for each. */
  int Count() const;
  /** Entries before this one, counted the same way: for a scroll bar. */
  int GetMergedPosition(const tNamePosition& position) const;
  std::optional<tKey> Read(const tNamePosition& position) const;

  std::optional<tNamePosition> FindFirst() const;
  /** Of a street or highway: exactly this one. Of a locality: this city, else the next. */
  std::optional<tNamePosition> Find(const tKey& key) const;
  /** The name or city that was typed, else the next; the last, when there is no next. */
  std::optional<tNamePosition> FindNearest(const tString& typed) const;
  /** Where the list stands when the letter at `cursor` is turned. */
  std::optional<tNamePosition> Spin(bool up, const tNamePosition& position, int cursor) const;

  /** At most so many rows, each name once, with `reached` at `row` as far as the list's ends allow. At
   *  the list's end there is one row less. */
  tPage<tNameRow<tKey>> GetWindow(const tNamePosition& reached, int rows, int row) const;

 private:
  tNameTableKind kind;
};

inline constexpr tNameIndex<tMapSearchKey> kStreetIndex{tNameTableKind::Streets};
inline constexpr tNameIndex<tMapSearchKey> kHighwayIndex{tNameTableKind::Highways};
inline constexpr tNameIndex<tLocality> kLocalityIndex{tNameTableKind::Localities};
