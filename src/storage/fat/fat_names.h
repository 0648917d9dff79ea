#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/** The name that every entry of a folder has: 8 characters and 3 of the extension, blank-padded. */
using tShortName = std::array<char, 11>;

/** One part of a path, or a search pattern with '*' and '?'. */
struct tFatName {
  std::string text;      // as written, in UTF-8
  tShortName shortName;  // upper case; without a numeric tail
  bool fitsShort;        // the short name says it all but the letter case
};

enum class tWildcards { Refused, Allowed };

/** Nothing when no file can have this name. */
std::optional<tFatName> ParseFatName(std::string_view text, tWildcards wildcards);

/** The short name as people write it, such as "README.TXT". */
std::string ShortNameText(const tShortName& name);

/** Long names lie on cards in UTF-16. What no path can hold comes back as '_'. */
std::u16string ToLongName(std::string_view text);
std::string FromLongName(std::u16string_view units);

/** Whether an entry with this short name and long name (empty when it has none) is the one that
 *  `name` asks for. Letter case doesn't count. */
bool IsNamed(const tFatName& name, const tShortName& shortName, std::string_view longName);

/** The same for a search pattern. */
bool MatchesPattern(const tFatName& pattern, const tShortName& shortName,
                    std::string_view longName);

/** Finds the numeric tail that a new file gets whose name doesn't fit the short form, as in
 *  "README~2.TXT". Wants to see every entry of the folder first. */
class tShortNameChooser {
 public:
  explicit tShortNameChooser(const tFatName& name) : name(name) {}
  void Consider(const tShortName& taken, std::string_view longName);
  tShortName Choose() const;

 private:
  bool IsLike(std::string_view longName) const;

  const tFatName& name;
  std::vector<bool> takenTails;  // by their number
  size_t next = 1;               // one above the tails of names that begin alike
};
