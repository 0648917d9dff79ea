#include "make_map/shapes/labels.h"

#include <cmath>
#include <numbers>
#include <unordered_map>

#include "make_map/shapes/plane.h"
#include "make_map/writer/text.h"

namespace mapmaker {
namespace {

constexpr int kHighestPriority = 34;
constexpr int kFinestThinned = 1;  // priority 0 shows whatever covers it
/** The steps lie just beyond the ranges of 1, 2, 4... miles, statute or nautical. */
constexpr double kScaleOfPriority0 = 0.3;
constexpr double kRepeatPixels = 320;
/** The unit draws stations itself. */
constexpr double kStationPixels = 24;

/** Pixels at some scale, y upward. */
struct tPatch {
  double x0, y0, x1, y1;

  bool Touches(const tPatch& o) const { return x0 < o.x1 && o.x0 < x1 && y0 < o.y1 && o.y0 < y1; }
};

tPatch Around(double x, double y, double width, double height) {
  return {x - width / 2, y - height / 2, x + width / 2, y + height / 2};
}

double LetterPixels(const tPointStyle& style) {
  return style.textSize >= 19 ? 16 : style.textSize >= 15 ? 13 : style.textSize >= 13 ? 12 : 11;
}

double TextPixels(const std::string& text, const tPointStyle& style) {
  constexpr double kUsualWidth = 0.57;  // of the size of the font
  return style.labelFlags ? MarkupText(text).size() * kUsualWidth * LetterPixels(style) : 0;
}

/** What a label covers, from its point. A slanting text is a row of squares. */
std::vector<tPatch> Footprint(const tLabel& label, const tMap& map) {
  const tDefinition& definition = map.definitions[label.definition];
  const tPointStyle& style = definition.pointBands.front().style;
  std::vector<tPatch> patches;
  if (definition.fields & (kPointTideStation | kPointCurrentStation)) {
    patches.push_back(Around(0, 0, kStationPixels, kStationPixels));
  } else if (style.symbol != kNoSymbol) {
    const tSymbol& symbol = map.symbols[style.symbol];
    patches.push_back(Around(0, 0, symbol.width, symbol.height));
  }
  const double length = TextPixels(label.point.name, style), height = LetterPixels(style) + 2;
  if (length == 0) return patches;
  if (label.point.angleDegrees == 0) {
    const double x = style.labelOffset.x + (style.labelFlags & kLabelCentred ? 0 : length / 2);
    patches.push_back(Around(x, -style.labelOffset.y, length, height));
    return patches;
  }
  const double angle = label.point.angleDegrees * std::numbers::pi / 180;
  const int squares = static_cast<int>(std::ceil(length / height));
  for (int i = 0; i < squares; ++i) {
    const double along = (i + 0.5) * length / squares - length / 2;
    patches.push_back(Around(along * std::cos(angle), along * std::sin(angle), height, height));
  }
  return patches;
}

/** What is taken on a screen as large as the map. */
class tTaken {
 public:
  bool Touches(const tPatch& patch) {
    bool touches = false;
    ForCells(patch, [&](int64_t key) {
      const auto cell = cells.find(key);
      if (cell == cells.end()) return;
      for (const tPatch& other : cell->second) touches |= patch.Touches(other);
    });
    return touches;
  }
  void Take(const tPatch& patch) {
    ForCells(patch, [&](int64_t key) { cells[key].push_back(patch); });
  }

 private:
  static void ForCells(const tPatch& patch, auto visit) {
    const auto cell = [](double pixel) { return static_cast<int64_t>(std::floor(pixel / 256)); };
    for (int64_t y = cell(patch.y0); y <= cell(patch.y1); ++y) {
      for (int64_t x = cell(patch.x0); x <= cell(patch.x1); ++x) visit((y << 32) + x);
    }
  }

  std::unordered_map<int64_t, std::vector<tPatch>> cells;
};

class tScreenAtScale {
 public:
  tScreenAtScale(double scale, int gapPixels) : scale(scale), gap(gapPixels) {}

  bool HasRoom(const tLabel& label, const std::vector<tPatch>& footprint) {
    const tPatch apart = Around(0, 0, 2 * kRepeatPixels, 2 * kRepeatPixels);
    if (label.isRepeated && byName[label.point.name].Touches(Placed(apart, label, 0))) return false;
    return std::ranges::none_of(
        footprint, [&](const tPatch& patch) { return all.Touches(Placed(patch, label, gap)); });
  }
  void Take(const tLabel& label, const std::vector<tPatch>& footprint) {
    for (const tPatch& patch : footprint) all.Take(Placed(patch, label, 0));
    if (label.isRepeated) byName[label.point.name].Take(Placed({}, label, 1));
  }

 private:
  tPatch Placed(const tPatch& patch, const tLabel& label, double margin) const {
    // The scale holds in the middle of the view, which may lie nearer to the pole than the label.
    constexpr double kOffCentrePixels = 200, kFarthest = 2e7;
    const tPoint at = label.point.at[0];
    const double middle = std::abs(at.y) + kOffCentrePixels * scale;
    const double size = StretchAt({0, static_cast<int32_t>(std::min(middle, kFarthest))});
    const double x = at.x / scale, y = at.y / scale;
    return {x + size * (patch.x0 - margin), y + size * (patch.y0 - margin),
            x + size * (patch.x1 + margin), y + size * (patch.y1 + margin)};
  }

  double scale, gap;
  tTaken all;
  std::unordered_map<std::string, tTaken> byName;
};

}  // namespace

double ScaleOfPriority(int priority) { return kScaleOfPriority0 * std::exp2(priority / 2.0); }

std::vector<tBand<tPointStyle>> ThinnedBands(tPointStyle style, double largest) {
  std::vector<tBand<tPointStyle>> bands;
  for (int priority = kHighestPriority; priority >= 0; --priority) {
    if (priority > 0 && ScaleOfPriority(priority - 1) >= largest) continue;
    style.leastPriority = priority;
    bands.push_back({style, priority > 0 ? ScaleOfPriority(priority - 1) : 0});
  }
  return bands;
}

void ThinLabels(std::vector<tLabel>& labels, const tMap& map, int gapPixels) {
  std::ranges::stable_sort(labels, {}, &tLabel::rank);
  std::vector<std::vector<tPatch>> footprints;
  std::vector<double> widest;
  for (tLabel& label : labels) {
    const tDefinition& definition = map.definitions[label.definition];
    const double length = TextPixels(label.point.name, definition.pointBands.front().style);
    label.point.priority = 0;
    footprints.push_back(Footprint(label, map));
    widest.push_back(std::min(
        {definition.largest, label.roomMetres / StretchAt(label.point.at[0]) / (length + 1)}));
  }
  for (int priority = kHighestPriority; priority >= kFinestThinned; --priority) {
    const double scale = ScaleOfPriority(priority);
    tScreenAtScale screen(scale, gapPixels);
    for (size_t i = 0; i < labels.size(); ++i) {
      if (labels[i].point.priority > 0) screen.Take(labels[i], footprints[i]);
    }
    for (size_t i = 0; i < labels.size(); ++i) {
      tLabel& label = labels[i];
      if (label.point.priority > 0 || scale > widest[i]) continue;
      const bool hasRoom = screen.HasRoom(label, footprints[i]);
      if (hasRoom) label.point.priority = priority;
      if (hasRoom || label.keepsItsPlace) screen.Take(label, footprints[i]);
    }
  }
  std::erase_if(labels, [](const tLabel& l) { return l.isRepeated && l.point.priority == 0; });
}

}  // namespace mapmaker
