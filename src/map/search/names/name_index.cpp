#include "map/search/names/name_index.h"

#include <algorithm>

#include "core/text/name_entry.h"
#include "map/search/names/name_tables.h"

namespace {

const tString& NameOf(const tMapSearchKey& key) { return key.name; }
const tString& NameOf(const tLocality& locality) { return locality.city; }

template <class tKey>
tKey KeyNamed(const tString& name) {
  if constexpr (std::is_same_v<tKey, tLocality>) {
    return {name, {}, {}, {}};
  } else {
    return {name};
  }
}

/** The tables of one kind, for the length of a call. */
template <class tKey>
struct tTables {
  using tTable = tNameTable<tKey>;
  using tRow = tNameRow<tKey>;

  explicit tTables(tNameTableKind kind) : kind(kind), all(NameTables<tKey>(maps, kind)) {}

  std::optional<tKey> Read(const tNamePosition& position) {
    tOpenMap* map = maps.Find(position.map);
    if (!map) return std::nullopt;
    const tTable table(*map, kind);
    if (position.entry < 0 || position.entry >= table.count) return std::nullopt;
    return table.At(position.entry);
  }

  /** Each table offers an entry, or one that it does not have. Of equal ones the first wins. */
  std::optional<tRow> Best(auto offer, auto isBetter) const {
    std::optional<tRow> best;
    for (const tTable& table : all) {
      const int entry = offer(table);
      if (entry < 0 || entry >= table.count) continue;
      tKey key = table.At(entry);
      if (!best || isBetter(key, best->key)) best = tRow{std::move(key), table.Position(entry)};
    }
    return best;
  }

  std::optional<tRow> AtOrAfter(const tKey& key) const {
    return Best([&](const tTable& table) { return LowerBound(table, key); },
                [&](const tKey& a, const tKey& b) { return maps.Order(a, b) < 0; });
  }

  std::optional<tRow> Last() const {
    return Best([](const tTable& table) { return table.count - 1; },
                [&](const tKey& a, const tKey& b) { return maps.Order(a, b) > 0; });
  }

  /** The first entry of a table that does not sort before the one that was reached. */
  int PlaceOf(const tTable& table, const tKey& key, const tNamePosition& reached) const {
    const bool isFirstOfName =
        table.map->number == reached.map &&
        (reached.entry == 0 || table.map->order(table.At(reached.entry - 1), key) < 0);
    return isFirstOfName ? reached.entry : LowerBound(table, key);
  }

  tLoadedMaps maps;
  const tNameTableKind kind;
  const std::vector<tTable> all;
};

template <class tKey>
std::optional<tNamePosition> PositionOf(const std::optional<tNameRow<tKey>>& row) {
  return row ? std::optional(row->position) : std::nullopt;
}

/** Until there are so many rows, or the names end. */
template <class tKey>
void Fill(std::vector<tNameRow<tKey>>& rows, int wanted, tMergedWalk<tNameTable<tKey>>& walk) {
  while (std::ssize(rows) < wanted) {
    auto name = walk.Next();
    if (!name) return;
    const auto& run = name->runs.front();
    rows.push_back({std::move(name->key), run.table->Position(run.first), name->Count()});
  }
}

}  // namespace

template <class tKey>
int tNameIndex<tKey>::Count() const {
  tLoadedMaps maps;
  // The localities of the background maps count too, though they are never listed.
  const auto use = kind == tNameTableKind::Streets    ? maps.kStreets
                   : kind == tNameTableKind::Highways ? maps.kHighways
                                                      : maps.kObjects;
  int count = 0;
  for (tOpenMap* map : maps.For(use)) count += tNameTable<tKey>(*map, kind).count;
  return count;
}

template <class tKey>
int tNameIndex<tKey>::GetMergedPosition(const tNamePosition& position) const {
  tTables<tKey> tables(kind);
  const std::optional<tKey> key = tables.Read(position);
  if (!key) return 0;
  int before = position.entry;
  for (const auto& table : tables.all) {
    if (table.map->number == position.map) continue;
    // Equal names stand in the order of their maps.
    const int limit = table.map->number.index < position.map.index ? 1 : 0;
    before += Bisect(0, table.count,
                     [&](int entry) { return table.map->order(table.At(entry), *key) < limit; });
  }
  return before;
}

template <class tKey>
std::optional<tKey> tNameIndex<tKey>::Read(const tNamePosition& position) const {
  return tTables<tKey>(kind).Read(position);
}

template <class tKey>
std::optional<tNamePosition> tNameIndex<tKey>::FindFirst() const {
  return PositionOf(tTables<tKey>(kind).AtOrAfter({}));
}

template <class tKey>
std::optional<tNamePosition> tNameIndex<tKey>::Find(const tKey& key) const {
  const tTables<tKey> tables(kind);
  const auto row = tables.AtOrAfter(key);
  if (row && tables.maps.Order(row->key, key) == 0) return row->position;
  if (kind != tNameTableKind::Localities) return std::nullopt;
  const bool isThatCity = row && tables.maps.Order(NameOf(row->key), NameOf(key)) == 0;
  return isThatCity ? row->position : FindNearest(NameOf(key));
}

template <class tKey>
std::optional<tNamePosition> tNameIndex<tKey>::FindNearest(const tString& typed) const {
  const tTables<tKey> tables(kind);
  if (const tString marked = MarkOrdinalSuffix(typed); marked != typed) {
    const auto row = tables.AtOrAfter(KeyNamed<tKey>(marked));
    if (row && tables.maps.Order(NameOf(row->key), marked, marked.Length()) == 0) {
      return row->position;
    }
  }
  const auto row = tables.AtOrAfter(KeyNamed<tKey>(typed));
  return row ? row->position : PositionOf(tables.Last());
}

template <class tKey>
std::optional<tNamePosition> tNameIndex<tKey>::Spin(bool up, const tNamePosition& position,
                                                    int cursor) const {
  tTables<tKey> tables(kind);
  const std::optional<tKey> shown = tables.Read(position);
  if (!shown) return std::nullopt;
  const tString& name = NameOf(*shown);
  cursor = std::clamp(cursor, 0, name.Length());

  const auto offer = [&](const tNameTable<tKey>& table) {
    const auto nameAt = [&](int entry) { return NameOf(table.At(entry)); };
    return SpinNameCharacter(up, name, cursor, {table.count, nameAt, table.map->order.isModern},
                             table.map->number == position.map ? position.entry : -1);
  };
  const auto byLetter = [&](const tKey& a, const tKey& b) {
    return tables.maps.Order(NameOf(a), NameOf(b), cursor + 1) * (up ? 1 : -1);
  };
  // A letter that lies ahead, else one that is reached round the end, else the same again.
  const auto turnOf = [&](const tKey& key) {
    const int order = byLetter(key, *shown);
    return order > 0 ? 0 : order < 0 ? 1 : 2;
  };
  const auto best = tables.Best(offer, [&](const tKey& a, const tKey& b) {
    if (turnOf(a) != turnOf(b)) return turnOf(a) < turnOf(b);
    return byLetter(a, b) != 0 ? byLetter(a, b) < 0 : tables.maps.Order(a, b) < 0;
  });
  return best ? best->position : position;
}

template <class tKey>
tPage<tNameRow<tKey>> tNameIndex<tKey>::GetWindow(const tNamePosition& reached, int rows,
                                                  int row) const {
  tTables<tKey> tables(kind);
  std::optional<tKey> key = tables.Read(reached);
  if (!key || rows < 1) return {};
  tMergedWalk<tNameTable<tKey>> back(tables.maps, -1), forth(tables.maps, 1);
  for (const auto& table : tables.all) {
    const int place = tables.PlaceOf(table, *key, reached);
    back.Start(table, place - 1);
    forth.Start(table, place);
  }
  const bool isListed = forth.Peek() && tables.maps.Order(*forth.Peek(), *key) == 0;
  const int duplicates = isListed ? forth.Next()->Count() : 0;

  std::vector<tNameRow<tKey>> before, after;
  after.reserve(std::min(rows, 100));
  Fill(before, std::clamp(row, 0, rows - 1), back);
  Fill(after, rows - 1 - std::ssize(before), forth);
  Fill(before, rows - 2 - std::ssize(after), back);

  tPage<tNameRow<tKey>> page{{}, static_cast<int>(before.size())};
  page.rows.reserve(before.size() + 1 + after.size());
  std::move(before.rbegin(), before.rend(), std::back_inserter(page.rows));
  page.rows.push_back({std::move(*key), reached, duplicates});
  std::ranges::move(after, std::back_inserter(page.rows));
  return page;
}

template class tNameIndex<tMapSearchKey>;
template class tNameIndex<tLocality>;
