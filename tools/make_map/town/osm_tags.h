#pragma once

#include <map>
#include <string>

#include "make_map/town/town.h"

namespace mapmaker {

/** The tags of a node, way or relation of OpenStreetMap, and what they mean to a town's map. */
class tOsmTags {
 public:
  void Add(const char* key, const char* value);
  bool IsEmpty() const { return tags.empty(); }
  bool HasOnly(std::string_view key) const { return tags.size() == 1 && tags.contains(key); }
  /** Empty without that key. */
  std::string operator[](const std::string& key) const;

  template <class tKind>
  const tKind* KindAmong(std::span<const tKind> kinds) const {
    const auto kind = std::ranges::find_if(kinds, [&](const tKind& k) { return Fit(k.tags); });
    return kind == kinds.end() ? nullptr : &*kind;
  }

  /** In letters that the unit has, if there is such a name. */
  std::string Name() const;
  /** The first number on a highway's signs. */
  std::string Route() const;
  tPlace Place() const;
  /** The number that the house number begins with; 0 for none. */
  int HouseNumber() const;
  /** Of a town or a village, at least roughly; 0 for everything else. */
  int People() const;
  /** With the street's name as it is to be shown. */
  std::string AddressLine(const std::string& street, bool numberFirst) const;
  std::string Phone() const;
  /** What the signs say, which stands on the exit or on its ramp. */
  std::string ExitLeadsTo() const;
  std::vector<std::string> Amenities() const;

 private:
  bool Fit(std::string_view pattern) const;
  /** A key with the values that it may have. */
  bool HasOneOf(std::string_view values) const;
  /** That the value begins with; 0 for none. */
  int Number(const std::string& key) const;

  std::map<std::string, std::string, std::less<>> tags;
};

}  // namespace mapmaker
