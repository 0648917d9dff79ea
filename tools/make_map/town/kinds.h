#pragma once

#include <span>
#include <string_view>

#include "make_map/writer/definition.h"

/** What there is in a town, and how it looks. The word of a kind is what an island's text calls it.
 *  Its tags are those of OpenStreetMap, as "key=value,value key=*", where & joins two that
 *  must both fit; the first kind that fits holds.
 *  What `driesAtSea` lies in the tide beyond the coastline, and is a shoal there.
 *  `largest` is the widest scale that shows it. */
namespace mapmaker {

struct tAreaKind {
  std::string_view word;
  const char *group, *name;
  int layer;
  double largest;
  int fill, edge;  // kNoFill: none
  std::string_view tags{};
  bool driesAtSea = false;
};

enum class tWayUse {
  Line,     // has at most a name
  Contour,  // has a height
  Unseen,   // leads a street on to where it meets others, for the searches
  Street,   // has houses, and the searches know it
  Highway,  // a street with exits
};

struct tWayKind {
  std::string_view word;
  const char *group, *name;
  tWayUse use;
  int layer;
  double largest;
  /** Roads with an edge are as wide as on the ground, but no thinner than `leastPixels`. */
  tLineStyle line;
  int edge;
  int level;  // 1 to 3: which of two crossing roads lies on top, and is named first
  std::string_view tags{};
};

struct tPointKind {
  std::string_view word;
  const char *group, *name;
  std::string_view picture;  // none: just the name, in the middle
  int colour;
  double largest;
  std::string_view tags{};
  int textSize = 11;
  bool servesTravellers = false;
  std::string_view nameless{};  // what one is called that has no name; none: it is left out
};

std::span<const tAreaKind> AreaKinds();
std::span<const tWayKind> WayKinds();
std::span<const tPointKind> PointKinds();

/** Null when there is none. */
template <class tKind>
const tKind* KindOf(std::span<const tKind> kinds, std::string_view word) {
  const auto found = std::ranges::find(kinds, word, &tKind::word);
  return found == kinds.end() ? nullptr : &*found;
}

}  // namespace mapmaker
