#pragma once

#include "make_chart/source/chart.h"
#include "make_chart/writer/bytes.h"

/** The framing of an nv2 file. */
namespace chartmaker {

enum class tRecordType : uint16_t {
  Link = 0,
  Maps = 4,
  Languages = 5,
  Containers = 6,
  Information = 16,
  MapHeader = 17,
  Layer = 18,
  IndexBox = 19,
  Area = 24,
  Line = 32,
  Point = 40,
  Soundings = 45,
  Texts = 48,
};

/** Bits of a record's head. */
constexpr uint16_t kInMetres = 1 << 8;
constexpr uint16_t kMoreAtThisPlace = 1 << 14;

/** With the narrowest length that holds it, if not narrower than `width` bytes. */
tBytes Record(tRecordType type, const tBytes& body, uint16_t flags = 0, int width = 1);
tBytes EndRecord();
/** As wide as the length of its record. */
tBytes& AddCount(tBytes& bytes, int64_t count, int width);

/** Records that belong together, and what they cover. */
struct tBoxed {
  tBox box;
  tBytes records;
};

/** Appends them under nested index boxes; the order of neighbours is lost. */
void AppendIndexed(tBytes& file, std::span<tBoxed> items, bool isInMetres);
tBytes& AddUnitBox(tBytes& bytes, const tBox& box);

/** Parts the items into a western and an eastern half, or a southern and a northern one. */
template <class T>
std::pair<std::span<T>, std::span<T>> Halved(std::span<T> items, const tBox& all, auto placeOf) {
  const auto axis = all.Width() > all.Height() ? &tPoint::x : &tPoint::y;
  std::ranges::stable_sort(items, {}, [&](const T& item) { return placeOf(item).*axis; });
  return {items.first(items.size() / 2), items.subspan(items.size() / 2)};
}

/** The texts of all maps, each once. */
class tTextPool {
 public:
  uint16_t CodeOf(std::string_view utf8);
  tBytes Records() const;

 private:
  std::map<std::string, uint16_t> codes;
  std::vector<std::string> texts;
};

}  // namespace chartmaker
