#pragma once

#include <map>
#include <string>
#include <vector>

#include "make_map/writer/bytes.h"
#include "make_map/writer/map.h"

namespace mapmaker {

/** A record that the searches are to find, and where it was written. */
struct tListed {
  size_t offset;
  int definition;
  const tRecord* record;
};

/** The tables that records refer to by number, and those that lead the searches to the records.
 *  Numbers are asked for while the records are written, the tables afterwards. */
class tNameTables {
 public:
  explicit tNameTables(const tMap& map);

  int StringId(const std::string& text);
  /** A string for each word, which the unit joins with blanks. */
  std::vector<int> WordIds(const std::string& text);
  int PlaceIndex(const tPlace& place);
  /** From 1; 0 for a name that no listed road or exit has. */
  int StreetNumber(const std::string& name) const;

  /** Their offsets count from the base of the file. */
  void SetListed(std::vector<tListed> records) { listed = std::move(records); }

  tBytes Strings() const;
  tBytes Localities();
  tBytes Places() const;
  tBytes PostalCodes() const;
  /** After Localities(), as is Places(). `at` is the table's own offset from the base. */
  tBytes Streets(size_t at) const;
  tBytes Highways() const;
  tBytes Categories() const;

 private:
  /** Numbers values in the order in which they come. */
  template <class T>
  struct tNumbered {
    std::vector<T> values;
    std::map<T, int> numbers;

    int Number(const T& value) {
      const auto [entry, isNew] = numbers.emplace(value, values.size());
      if (isNew) values.push_back(value);
      return entry->second;
    }
  };
  struct tStreet {
    std::string name;
    int number = 0;
  };
  struct tLocalityEntry {
    int index;
    size_t offset;
  };

  void CollectStreets(const tGrid& grid);
  void WriteSegment(tBytes& out, const tListed& segment) const;
  tBytes CategoryList(std::vector<tListed> entries) const;

  const tMap& map;
  tNumbered<std::string> strings, postalCodes;
  tNumbered<tPlace> places;
  std::map<std::u16string, tStreet> streets;  // by sort key
  std::map<tPlace, tLocalityEntry> localityOf;
  std::vector<tListed> listed;
};

}  // namespace mapmaker
