#pragma once

#include <array>
#include <deque>
#include <vector>

#include "map/database/atlas_catalogue.h"
#include "map/database/map_read_lock.h"
#include "map/search/records.h"

/** In which names are sorted: older maps set letters with accents apart from those without. */
struct tNameOrder {
  /** By the first `length` letters. */
  int operator()(const tString& a, const tString& b, int length = tString::kMaxLength) const {
    return a.ComparePrefix(b, length, isModern);
  }
  int operator()(const tMapSearchKey& a, const tMapSearchKey& b) const;
  /** The county takes no part. */
  int operator()(const tLocality& a, const tLocality& b) const;

  bool isModern;
};

/** A map for the length of one search. Its file is opened when it is first read. */
class tOpenMap {
 public:
  tOpenMap(const tAT5Library& library, int scan) : library(library), number{library.index, scan} {}

  /** An index lies far from the records that it leads to: with a reader for each, neither loses its
   *  place. */
  tAT5Reader& In() { return Opened(records); }
  tAT5Reader& Index() { return Opened(index); }
  /** Puts In() at a record of a table; false when there is none of this number. */
  bool Seek(const tAT5OffsetTable& table, int record);
  /** By its number, from 1. Leaves In() at the street's pieces. Empty when there is none. */
  tMapSearchKey ReadStreetKey(int street);

  const tAT5Library& library;
  const tMapNumber number;
  /** Of its own tables. */
  const tNameOrder order{library.version >= kModernMapVersion};

 private:
  tAT5Reader& Opened(std::optional<tAT5Reader>& reader) const;

  std::optional<tAT5Reader> records, index;
  /** The offsets around the last that was sought: names are mostly read one after the other. */
  static constexpr int kWordBytes = 4, kWordsAtOnce = 32;
  std::array<std::uint8_t, kWordsAtOnce * kWordBytes> words;
  std::int64_t wordsPosition = -1;
};

/** The maps as they are now. Holds the read lock as long as it lives, so that they stay so. */
class tLoadedMaps {
 public:
  enum tUse { kObjects, kStreets, kHighways };

  tLoadedMaps();

  /** Null for a number that is none, or is from before the last scan. */
  tOpenMap* Find(const tMapNumber& number);
  /** Those that are searched for a kind of things, the best first. */
  std::vector<tOpenMap*> For(tUse use);

  /** In the order of what is merged from all maps. See tNameOrder. */
  int Order(const auto&... names) const { return tNameOrder{catalogue.hasModernMaps}(names...); }

  const tAtlasCatalogue& catalogue;

 private:
  bool IsSearched(const tAT5Library& library, tUse use) const;

  const tMapReadGuard guard;
  std::deque<tOpenMap> maps;
};
