#pragma once

#include <array>
#include <vector>

#include "map/database/at5/reader.h"

/** The small records of the lists that things are found by. Each is read where the reader stands, in
 *  the layout of the reader's version. */

struct tAT5Locality {
  tString city, county, state, country;
  bool operator==(const tAT5Locality&) const = default;
};
tAT5Locality ReadIndexRecord(tAT5Reader& in);

/** Where a house or a street lies. */
struct tAT5Place : tAT5Locality {
  tString postalCode;
};

/** An object in the sorted list of a category. */
struct tAT5CategoryEntry {
  int feature = 0;
  /** From the map's base. */
  std::uint32_t offset = 0;
  /** From version 8, and where it is short. */
  tString name;
};
tAT5CategoryEntry ReadCategoryEntry(tAT5Reader& in);

/** A piece of a street. */
struct tAT5NameReference {
  int feature = 0;
  /** Of its road, from the map's base. */
  std::int32_t offset = 0;
  /** From the pool of the localities; -1 for none. */
  std::int32_t leftLocality = -1, rightLocality = -1;
};
tAT5NameReference ReadNameReference(tAT5Reader& in);

/** A record of the street index begins with this. */
struct tAT5StreetName {
  tString name;
  /** Before version 8: "St", "Ave", and the numbers of the words before and behind. */
  tString type;
  int prefix = 0, suffix = 0;

  /** "N Main St W". */
  tString Composed() const;
};
tAT5StreetName ReadStreetName(tAT5Reader& in);
/** And goes on with these. */
std::vector<tAT5NameReference> ReadNameReferences(tAT5Reader& in);

/** An exit in the record of its highway. */
struct tAT5ExitReference {
  /** From the map's base. */
  std::uint32_t offset = 0;
  int order = 0;
  int feature = 0;
};
tAT5ExitReference ReadExitReference(tAT5Reader& in);

// ---- the file of the search index. Its tables begin with a word, then come entries of one size.

struct tAT5KeyedValue {
  std::array<char, 9> key = {};  // eight of any kind, and a zero
  std::uint32_t value = 0;
};

template <int keys, int words>
struct tAT5KeyedRecord {
  std::array<tAT5KeyedValue, keys> keyed;
  std::array<std::uint32_t, words> values = {};

  static tAT5KeyedRecord Read(tAT5Reader& in, std::int64_t table, int index) {
    in.SeekTo(table + 4 + std::int64_t{index} * (12 * keys + 4 * words));
    tAT5KeyedRecord record;
    for (tAT5KeyedValue& one : record.keyed) {
      in.ReadBytes({reinterpret_cast<std::uint8_t*>(one.key.data()), one.key.size() - 1});
      one.value = in.UInt32();
    }
    for (std::uint32_t& value : record.values) value = in.UInt32();
    return record;
  }
};
using tAT5KeyPair = tAT5KeyedRecord<2, 0>;
using tAT5KeyedEntry = tAT5KeyedRecord<1, 1>;
using tAT5KeyedTriple = tAT5KeyedRecord<3, 2>;
