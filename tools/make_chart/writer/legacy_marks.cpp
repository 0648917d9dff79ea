#include "make_chart/writer/legacy_marks.h"

#include <bit>

#include "make_chart/shapes/areas.h"
#include "make_chart/shapes/dangers.h"
#include "make_chart/shapes/lettering.h"
#include "make_map/shapes/plane.h"

namespace chartmaker {
namespace {

/** Of what is no aid; empty if there is no icon for it. */
std::string MarkText(const tFeature& feature) {
  constexpr int kMooringBuoy = 7;
  if (feature.kind == "SILTNK") return "TANK";
  if (feature.attributes.Number("CATMOR") == kMooringBuoy) return "MB";
  const tDanger* danger = DangerOf(feature);
  return danger ? danger->LegacyText(feature) : "";
}

/** Chooses the levels at which a mark shows. */
class tThinning {
 public:
  /** From afar, one pile of a row stands for all: they must not hide the buoys among them. */
  uint8_t LevelsOf(tPoint at, bool isStanding, int highestLevel) {
    constexpr int kPixels = 16;
    uint8_t levels = 0;
    for (int level = 0; level <= highestLevel; ++level) {
      const auto isNear = [&](tPoint other) {
        return mapmaker::Distance(at, other) < (kPixels << level);
      };
      if (level > 0 && isStanding && std::ranges::any_of(shown[level], isNear)) continue;
      shown[level].push_back(at);
      levels |= 1 << level;
    }
    return levels;
  }

 private:
  std::map<int, tPath> shown;
};

}  // namespace

/** What stands on land is no danger, and what an aid stands on is told by that. */
std::optional<tPoint> tLegacyMarks::PlaceOf(const tFeature& feature) const {
  const tDanger* danger = DangerOf(feature);
  const bool isPoint = feature.shape == tShape::Point;
  if (!danger) return raster.ToUnits(isPoint ? feature.Place() : Heart(feature.paths).first);
  if (isPoint && danger->edge == tDanger::Dashed) return raster.ToUnits(feature.Place());
  const auto isThere = [&](const tAid& aid) {
    return isPoint && aid.Place() == feature.Place() && !aid.LegacyText().empty();
  };
  if (std::ranges::any_of(aids, isThere)) return {};
  return land.PlaceInWater(feature, raster);
}

/** Other units show only the first hundred of a view. So aids and dangers take turns, in rounds over the
 *  map: from afar some of both show everywhere, and no part of it looks free of them. */
tBytes tLegacyMarks::Section() const {
  constexpr int kPartsAcross = 8;
  const int last = raster.Size() - 1;
  std::map<std::pair<bool, tPoint>, unsigned> counts;
  std::map<std::pair<int, bool>, std::vector<tLegacyLabel>> rounds;
  const auto add = [&](bool isDanger, tPoint at, const std::string& text, uint8_t levels) {
    const tPoint part{at.x * kPartsAcross / raster.Size(), at.y * kPartsAcross / raster.Size()};
    const int round = std::bit_width(counts[{isDanger, part}]++);
    rounds[{round, isDanger}].push_back({at, text, levels});
  };
  const auto onTile = [&](tPoint at) {
    return tPoint{std::clamp(at.x, 0, last), std::clamp(at.y, 0, last)};
  };

  for (const tAid& aid : aids) {
    const std::string text = aid.LegacyText();
    const auto levels = static_cast<uint8_t>((2 << raster.HighestLevel(aid.parts[0])) - 1);
    if (!text.empty()) add(false, onTile(raster.ToUnits(aid.Place())), text, levels);
  }
  tThinning thinning;
  for (const tFeature& feature : map.features) {
    const std::string text = MarkText(feature);
    const auto place = text.empty() ? std::nullopt : PlaceOf(feature);
    if (!place || !tBox{0, 0, raster.Size(), raster.Size()}.Contains(*place)) continue;
    const tDanger* danger = DangerOf(feature);
    const bool isStanding = danger && danger->edge == tDanger::Solid;
    add(true, onTile(*place), text,
        thinning.LevelsOf(*place, isStanding, raster.HighestLevel(feature)));
  }
  tBytes blocks;
  for (const auto& [round, labels] : rounds) blocks.Append(LabelBlocks(labels));
  return blocks.U16(0);
}

std::set<std::string> tLegacyMarks::LeftOut() const {
  // The coast, the contours and the soundings tell of these.
  constexpr std::string_view kDrawn[] = {"COALNE", "LNDARE", "DEPARE",
                                         "DEPCNT", "DRGARE", "UNSARE"};
  std::set<std::string> kinds;
  for (const tFeature& feature : map.features) {
    const bool isAid = feature.Group() == chart::tGroup::Aids && feature.shape == tShape::Point;
    const tDanger* danger = DangerOf(feature);
    const bool isDrawn =
        std::ranges::count(kDrawn, feature.kind) || (danger && feature.shape != tShape::Point);
    if (isAid || isDrawn || IsNamed(feature)) continue;
    if (MarkText(feature).empty() || (danger && !land.PlaceInWater(feature, raster)))
      kinds.insert(feature.kind);
  }
  for (const tAid& aid : aids) {
    if (!aid.LegacyText().empty()) continue;
    for (const tFeature& part : aid.parts) kinds.insert(part.kind);
  }
  return kinds;
}

}  // namespace chartmaker
