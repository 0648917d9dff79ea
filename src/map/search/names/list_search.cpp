#include "map/search/names/list_search.h"

#include <algorithm>

#include "core/text/translator.h"
#include "map/database/info_record.h"
#include "map/database/map_database.h"
#include "map/search/names/sorted_tables.h"

namespace {

/** The entries that were picked on the way to a list. */
struct tIndexEntry {
  int scan = 0;
  std::uint32_t flags = 0;
  /** Positions of the lists below them. */
  std::uint32_t subList = 0, pairList = 0;
};

struct tIndexEntryObject : tSharedObject, tIndexEntry {
  explicit tIndexEntryObject(const tIndexEntry& entry) : tIndexEntry(entry) {}
};

int Order(const tString& a, const tString& b, int length = tString::kMaxLength) {
  return a.ComparePrefix(b, length, true);
}

/** One list of the file. Empty without the file, and below an entry from before the last scan. */
class tIndexList {
 public:
  tIndexList(tListQuery::tLevel level, const tSharedHandle& context) : level(level) {
    constexpr int kEntryBytes[] = {44, 16, 24};
    const tAtlasCatalogue& catalogue = MapDatabase().Catalogue();
    if (!catalogue.searchIndex) return;
    above.scan = catalogue.scan;
    table = catalogue.searchIndex->position;
    if (level != tListQuery::Top) {
      const auto* picked = InfoOf<tIndexEntryObject>(context);
      if (!picked || picked->scan != catalogue.scan) return;
      above = *picked;
      table = level == tListQuery::Sub ? above.subList : above.pairList;
    }
    if (table == 0 || !in.Open(catalogue.searchIndex->fileId)) return;
    in.SeekTo(table);
    count = in.Checked(in.Int32(), kEntryBytes[level]);
  }

  tString At(int i) {
    if (level == tListQuery::Top) return FullName(tAT5KeyedTriple::Read(in, table, i).keyed[0]);
    if (level == tListQuery::Sub) return FullName(tAT5KeyedEntry::Read(in, table, i).keyed[0]);
    return FullName(tAT5KeyPair::Read(in, table, i).keyed[0]);
  }

  std::optional<int> Find(const tString& name) {
    const int i = Bisect(0, count, [&](int n) { return Order(At(n), name) < 0; });
    return i < count && Order(At(i), name) == 0 ? std::optional(i) : std::nullopt;
  }

  tNameMatch MatchAt(int i) {
    tNameMatch match;
    match.name = match.text2 = At(i);
    tIndexEntry entry = above;
    if (level == tListQuery::Top) {
      const auto top = tAT5KeyedTriple::Read(in, table, i);
      entry.flags = top.values[0];
      entry.subList = top.values[1];
      match.text3 = ShortName(top.keyed[1]);
    } else if (level == tListQuery::Sub) {
      entry.pairList = tAT5KeyedEntry::Read(in, table, i).values[0];
    } else {
      match.text2 = FullName(tAT5KeyPair::Read(in, table, i).keyed[1]);
    }
    match.flagA = entry.flags & 1;
    match.flagB = entry.flags & 2;
    match.object = tSharedHandle(MakeRef<tIndexEntryObject>(entry));
    return match;
  }

  std::uint32_t FlagsAt(int i) { return tAT5KeyedTriple::Read(in, table, i).values[0]; }

  int count = 0;

 private:
  static tString ShortName(const tAT5KeyedValue& name) {
    return tString::FromMarkupText(name.key.data());
  }
  /** An entry holds eight letters, and where the whole of a longer name lies. */
  tString FullName(const tAT5KeyedValue& name) {
    if (name.value == 0) return ShortName(name);
    in.SeekTo(name.value);
    return in.Text();
  }

  const tMapReadGuard guard;
  const tListQuery::tLevel level;
  tIndexEntry above;
  std::int64_t table = 0;
  tAT5Reader in;
};

/** Sorted names, of which not all need stand for an entry. */
struct tSource {
  int count;
  std::function<tString(int)> nameAt;
  std::function<std::optional<tNameMatch>(int)> matchAt;
};

std::vector<tSource> SourcesOf(tIndexList& list, tListQuery::tLevel level) {
  std::vector<tSource> sources{{list.count, [&](int i) { return list.At(i); },
                                [&](int i) { return std::optional(list.MatchAt(i)); }}};
  if (level == tListQuery::Pairs || list.count == 0) return sources;
  const std::shared_ptr<const tTranslations> rows = Translator().NamesByText();
  const auto matchAt = [&list, rows](int i) -> std::optional<tNameMatch> {
    const std::optional<int> entry = list.Find((*rows)[i].key);
    if (!entry) return std::nullopt;
    tNameMatch match = list.MatchAt(*entry);
    match.name = (*rows)[i].text;
    match.text2 = (*rows)[i].key;
    return match;
  };
  sources.push_back({int(rows->size()), [rows](int i) { return (*rows)[i].text; }, matchAt});
  return sources;
}

using tMatches = std::vector<tNameMatch>;

void Insert(tMatches& matches, const tSource& source, int i) {
  KernelSafePoint();
  std::optional<tNameMatch> match = source.matchAt(i);
  if (!match || match->name.IsEmpty()) return;
  if (std::ranges::find(matches, match->name, &tNameMatch::name) != matches.end()) return;
  const auto place = std::ranges::partition_point(
      matches, [&](const tNameMatch& other) { return Order(other.name, match->name) < 0; });
  matches.insert(place, std::move(*match));
}

void AddByPrefix(tMatches& matches, const tSource& source, const tString& prefix, int most) {
  int i = Bisect(0, source.count, [&](int n) { return Order(source.nameAt(n), prefix) < 0; });
  for (; i < source.count && std::ssize(matches) < most; ++i) {
    if (Order(source.nameAt(i), prefix, prefix.Length()) != 0) return;
    Insert(matches, source, i);
  }
}

/** From the text on, up or down. Of more than `most`, those furthest that way go. */
void AddFrom(tMatches& matches, const tSource& source, const tString& text, int step, int most) {
  const int limit = step > 0 ? 0 : 1;
  const auto isBefore = [&](int n) { return Order(source.nameAt(n), text) < limit; };
  for (int i = Bisect(0, source.count, isBefore) - limit; i >= 0 && i < source.count; i += step) {
    const auto furthest = [&] { return step > 0 ? matches.end() - 1 : matches.begin(); };
    if (std::ssize(matches) == most && Order(source.nameAt(i), furthest()->name) * step > 0) return;
    Insert(matches, source, i);
    if (std::ssize(matches) > most) matches.erase(furthest());
  }
}

}  // namespace

tNameMatches SearchNameList(const tListQuery& query) {
  const int most = query.pageSize;
  if (most < 1) return {};
  tIndexList list(query.level, query.context);
  const std::vector<tSource> sources = SourcesOf(list, query.level);
  tMatches matches;
  if (query.way == tListQuery::Prefix) {
    for (const tSource& source : sources) AddByPrefix(matches, source, query.text, most + 1);
    for (tNameMatch& match : matches) match.text3.Clear();
    return {matches, std::ssize(matches) > most};
  }
  const int step = query.way == tListQuery::Forward ? 1 : -1;
  for (const tSource& source : sources) AddFrom(matches, source, query.text, step, most);
  // At an end of the list the page is filled up from the other side.
  if (std::ssize(matches) < most) {
    for (const tSource& source : sources) AddFrom(matches, source, query.text, -step, most);
  }
  return {matches};
}

std::uint32_t LookupIndexFlags(const tString& name) {
  if (name.IsEmpty()) return 0;
  tIndexList list(tListQuery::Top, {});
  const std::optional<int> entry = list.Find(name);
  return entry ? list.FlagsAt(*entry) : 0;
}
