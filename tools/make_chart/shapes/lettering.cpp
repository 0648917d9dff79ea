#include "make_chart/shapes/lettering.h"

#include <cmath>
#include <utility>

#include "make_chart/shapes/areas.h"
#include "make_chart/writer/bytes.h"

namespace chartmaker {
namespace {

using tSpot = tLabel::tSpot;

// In pixels from the place.
constexpr tBox kAidBox{-8, -6, 11, 14};
constexpr tBox kSymbolBox{-7, -6, 7, 6};
constexpr tBox kSoundingBox{-6, -6, 16, 10};
constexpr int kBetweenSoundings = 12;
constexpr int kBetweenLikeNames = 200;

constexpr tSpot kBeside[] = {{tSpot::Left, {13, 0}},    {tSpot::Right, {-10, 0}},
                             {tSpot::Left, {4, -14}},   {tSpot::Right, {-4, -14}},
                             {tSpot::Middle, {0, -14}}, {tSpot::Middle, {0, 22}},
                             {tSpot::Left, {13, 10}},   {tSpot::Right, {-10, 10}},
                             {tSpot::Left, {4, 22}},    {tSpot::Right, {-4, 22}}};
constexpr tSpot kUpon[] = {{tSpot::Middle, {0, 0}},
                           {tSpot::Middle, {0, -15}},
                           {tSpot::Middle, {0, 15}},
                           {tSpot::Middle, {0, -28}},
                           {tSpot::Middle, {0, 28}}};

/** The classes whose names are written, the most important first. */
constexpr std::string_view kNamed[] = {"BUAARE", "LNDARE", "SEAARE", "LNDRGN", "LNDELV",
                                       "LNDMRK", "HRBFAC", "ACHARE", "LAKARE"};
constexpr size_t kLongestName = 32;

struct tWish {
  tLabel label;
  int highestLevel;
  /** Of the area that it names; 0 for a point. */
  int widthMetres = 0;
};

/** What is taken of the picture of one level. */
class tSheet {
 public:
  explicit tSheet(double metresPerPixel) : metresPerPixel(metresPerPixel) {}

  bool IsFree(tPoint place, const tBox& around) const {
    const tBox box = At(place, around);
    for (const tPoint square : Squares(box)) {
      const auto [first, last] = taken.equal_range(square);
      for (auto it = first; it != last; ++it) {
        const tBox& b = it->second;
        if (b.x0 <= box.x1 && box.x0 <= b.x1 && b.y0 <= box.y1 && box.y0 <= b.y1) return false;
      }
    }
    return true;
  }

  void Take(tPoint place, const tBox& around) {
    const tBox box = At(place, around);
    for (const tPoint square : Squares(box)) taken.emplace(square, box);
  }

 private:
  tBox At(tPoint place, const tBox& around) const {
    const int x = static_cast<int>(std::floor(place.x / metresPerPixel));
    const int y = static_cast<int>(std::floor(place.y / metresPerPixel));
    return {x + around.x0, y + around.y0, x + around.x1, y + around.y1};
  }

  static tPath Squares(const tBox& box) {
    constexpr int kShift = 6;
    tPath squares;
    for (int y = box.y0 >> kShift; y <= box.y1 >> kShift; ++y) {
      for (int x = box.x0 >> kShift; x <= box.x1 >> kShift; ++x) squares.push_back({x, y});
    }
    return squares;
  }

  double metresPerPixel;
  std::multimap<tPoint, tBox> taken;
};

/** An anchorage "12" must not be read as a sounding, by the sailor or by the unit. */
std::string AsName(const std::string& name) {
  const bool isNumber = name.find_first_not_of(" -.") == name.find_first_of("0123456789");
  return isNumber ? '"' + name + '"' : name;
}

std::vector<tWish> Wishes(const tMap& map, const tRaster& raster, const std::vector<tAid>& aids) {
  std::vector<tWish> wishes;
  for (const tAid& aid : aids) {
    // Their symbols are enough at the first level that shows them.
    const int level = std::max(raster.HighestLevel(aid.parts[0]) - 1, 0);
    if (!aid.Label().empty()) wishes.push_back({{aid.Label(), aid.Place()}, level});
  }
  for (const std::string_view kind : kNamed) {
    const size_t first = wishes.size();
    for (const tFeature& feature : map.features) {
      if (feature.kind != kind || !IsNamed(feature)) continue;
      tWish wish{{AsName(feature.attributes.Text("OBJNAM")), feature.Place(), kind == "BUAARE"},
                 raster.HighestLevel(feature)};
      if (feature.shape == tShape::Area) {
        std::tie(wish.label.place, wish.widthMetres) = Heart(feature.paths);
        wish.highestLevel = raster.TopLevel();
      }
      if (map.bounds.Contains(wish.label.place)) wishes.push_back(wish);
    }
    std::ranges::stable_sort(wishes.begin() + first, wishes.end(), std::greater(),
                             &tWish::widthMetres);
  }
  for (tWish& wish : wishes) wish.label.spots.resize(raster.TopLevel() + 1);
  return wishes;
}

void PlaceLabels(std::vector<tWish>& wishes, tSheet& sheet, const tRaster& raster, int level) {
  std::map<std::string, tSheet> likeNames;
  for (auto& [label, highestLevel, widthMetres] : wishes) {
    if (level > highestLevel) continue;
    const double metresPerPixel = raster.MetresPerPixel(level);
    const bool isArea = widthMetres > 0;
    const int textPixels = label.BoxAt(kUpon[0]).Width();
    if (isArea && level > 0 && widthMetres / metresPerPixel < textPixels / 2) continue;
    tSheet& others = likeNames.try_emplace(label.text, metresPerPixel).first->second;
    if (isArea && !others.IsFree(label.place, kSymbolBox.Widened(kBetweenLikeNames))) continue;
    const std::span<const tSpot> spots = isArea ? std::span<const tSpot>(kUpon) : kBeside;
    const auto free = std::ranges::find_if(
        spots, [&](const tSpot& spot) { return sheet.IsFree(label.place, label.BoxAt(spot)); });
    if (free != spots.end()) {
      label.spots[level] = *free;
    } else if (!isArea && level < raster.TopLevel()) {
      // What could be read from afar must not vanish as the boat comes closer.
      label.spots[level] = label.spots[level + 1];
    }
    if (!label.spots[level]) continue;
    sheet.Take(label.place, label.BoxAt(*label.spots[level]));
    others.Take(label.place, kSymbolBox);
  }
}

void PlaceSymbols(const tMap& map, tSheet& sheet, const tRaster& raster, int level) {
  using enum chart::tGroup;
  for (const tFeature& feature : map.features) {
    if (raster.SymbolLevel(feature) > level || raster.HighestLevel(feature) < level) continue;
    const chart::tGroup group = feature.Group();
    const tPoint place =
        feature.shape == tShape::Area ? Heart(feature.paths).first : feature.Place();
    if (group != Harbour) sheet.Take(place, group == Aids ? kAidBox : kSymbolBox);
  }
}

}  // namespace

tBox tLabel::BoxAt(const tSpot& spot) const {
  const int width = static_cast<int>(Latin1(text).size()) * (isLarge ? 9 : 6);
  const int halfHeight = isLarge ? 7 : 5;
  const int left = spot.offsetPixels.x - width * spot.end / 2;
  return {left, spot.offsetPixels.y - halfHeight, left + width, spot.offsetPixels.y + halfHeight};
}

bool IsNamed(const tFeature& feature) {
  const size_t length = feature.attributes.Text("OBJNAM").size();
  return length > 0 && length <= kLongestName && feature.shape != tShape::Line &&
         std::ranges::count(kNamed, feature.kind) != 0;
}

tLettering LetteringOf(const tMap& map, const tRaster& raster, const std::vector<tAid>& aids) {
  std::vector<tWish> wishes = Wishes(map, raster, aids);
  std::vector<tSounding> waiting = map.soundings;
  std::erase_if(waiting, [&](const tSounding& s) { return !map.bounds.Contains(s.place); });
  std::ranges::stable_sort(waiting, {}, &tSounding::metres);

  tLettering lettering;
  lettering.soundings.resize(raster.TopLevel() + 1);
  for (int level = raster.TopLevel(); level >= 0; --level) {
    tSheet sheet(raster.MetresPerPixel(level));
    PlaceSymbols(map, sheet, raster, level);
    if (level == 0) lettering.soundings[0] = std::exchange(waiting, {});
    for (const auto& shown : lettering.soundings) {
      for (const tSounding& sounding : shown) sheet.Take(sounding.place, kSoundingBox);
    }
    PlaceLabels(wishes, sheet, raster, level);
    std::erase_if(waiting, [&](const tSounding& sounding) {
      if (!sheet.IsFree(sounding.place, kSoundingBox.Widened(kBetweenSoundings))) return false;
      sheet.Take(sounding.place, kSoundingBox);
      lettering.soundings[level].push_back(sounding);
      return true;
    });
  }
  for (tWish& wish : wishes) {
    auto& spots = wish.label.spots;
    while (!spots.empty() && !spots.back()) spots.pop_back();
    if (!spots.empty()) lettering.labels.push_back(std::move(wish.label));
  }
  return lettering;
}

}  // namespace chartmaker
