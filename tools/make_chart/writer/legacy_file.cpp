#include <bit>
#include <cmath>
#include <stdexcept>

#include "make_chart/make_chart.h"
#include "make_chart/shapes/areas.h"
#include "make_chart/shapes/lettering.h"
#include "make_chart/writer/container.h"
#include "make_chart/writer/legacy_land.h"
#include "make_chart/writer/legacy_sections.h"

namespace chartmaker {
namespace {

enum tSection {
  kCoast = 1,
  kNames = 2,
  kMarks = 3,
  kSeeds = 4,
  kShallowContours = 17,
  kMiddleContours = 18,
  kDeepContours = 19,
  kNoMore = 255,
};
constexpr double kShallowMetres = 5.5, kMiddleMetres = 20;

uint8_t LevelsUpTo(int highest) { return (2 << highest) - 1; }

std::string DepthText(double metres) {
  const int64_t tenths = std::abs(TenthsOf(metres));
  return (TenthsOf(metres) < 0 ? "-" : "") + std::to_string(tenths / 10) + "." +
         std::to_string(tenths % 10);
}

/** Of what is no aid; empty if there is no icon for it. */
std::string MarkText(const tFeature& feature) {
  constexpr int kMooringBuoy = 7;
  if (feature.kind == "WRECKS") return "! WRECK";
  if (feature.kind == "UWTROC") return "! ROCK";
  if (feature.kind == "OBSTRN") return "! OBSTRUCTION";
  if (feature.shape != tShape::Point) return "";
  if (feature.kind == "LNDARE") return "! ISLET";
  if (feature.kind == "SILTNK") return "TANK";
  return feature.attributes.Number("CATMOR") == kMooringBuoy ? "MB" : "";
}

/** Slanting lines over what nobody surveyed: the format has no such areas, and they must not pass for
 *  open water. */
tPaths Hatched(tPaths area, int size) {
  const int spacing = std::clamp(size / 128, 16, 128);
  for (tPath& ring : area) {
    for (tPoint& point : ring) point.y -= point.x;
  }
  tPaths lines;
  for (int row = -size; row < size; row += spacing) {
    const std::vector<int> ends = Crossings(area, row);
    for (size_t i = 1; i < ends.size(); i += 2) {
      lines.push_back({{ends[i - 1], row + ends[i - 1]}, {ends[i], row + ends[i]}});
    }
  }
  return lines;
}

class tTile {
 public:
  explicit tTile(const tMap& map) : map(map), raster(map), aids(AidsOf(map)) {}

  /** Appends it to the cell, and gives the position of its record. */
  size_t AppendTo(tBytes& cell) const {
    constexpr int32_t kBias = 0x2000000;
    tBytes directory;
    for (const auto& [id, section] : Sections()) {
      directory.U24(cell.Size()).U8(id);
      cell.Append(section);
    }
    const size_t base = cell.Size();
    const size_t record = cell.U32(0).Append(directory).U24(0).U8(kNoMore).Size();
    AddBounds(cell.FillTo(record + 6), map.bounds, kBias).U16(0).U16(raster.Size()).U24(base);
    return record;
  }

 private:
  tPoint OnTile(tPoint units) const {
    return {std::clamp(units.x, 0, raster.Size() - 1), std::clamp(units.y, 0, raster.Size() - 1)};
  }
  tPoint UnitsOf(tPoint metres) const { return OnTile(raster.ToUnits(metres)); }

  tBytes Lines(tPaths lines) const {
    for (tPath& line : lines) {
      for (tPoint& point : line) point = OnTile(point);
    }
    return LineSection(lines);
  }

  std::map<tSection, tBytes> Sections() const {
    const tLegacyLand land = LandOf(map, raster);
    std::map<tSection, tBytes> sections{{kCoast, Lines(land.coast)},
                                        {kSeeds, SeedSection(land.seeds)},
                                        {kNames, Names()},
                                        {kMarks, Marks()}};
    std::map<tSection, tPaths> contours;
    for (const tFeature& feature : map.features) {
      if (feature.kind == "UNSARE") {
        for (tPath& line : Hatched(raster.ToUnits(feature), raster.Size()))
          contours[kDeepContours].push_back(std::move(line));
      }
      if (feature.kind != "DEPCNT") continue;
      const double metres = feature.attributes.Number("VALDCO").value_or(0);
      tPaths& lines = contours[metres <= kShallowMetres  ? kShallowContours
                               : metres <= kMiddleMetres ? kMiddleContours
                                                         : kDeepContours];
      for (tPath& line : raster.ToUnits(feature)) lines.push_back(std::move(line));
    }
    for (const auto& [id, lines] : contours) sections[id].U16(0).Append(Lines(lines));
    return sections;
  }

  tBytes Names() const {
    const tLettering lettering = LetteringOf(map, raster, aids);
    std::vector<tLegacyLabel> labels;
    for (int level = 0; level <= raster.TopLevel(); ++level) {
      for (const auto& [place, metres] : lettering.soundings[level]) {
        labels.push_back({UnitsOf(place), DepthText(metres), LevelsUpTo(level), false, {-4, -4}});
      }
      // A label's own offset, which stays the same when a view is magnified, can be too short to centre a
      // name. So each level gets its own place for what is left.
      for (const tLabel& label : lettering.labels) {
        if (level >= std::ssize(label.spots) || !label.spots[level]) continue;
        const tBox box = label.BoxAt(*label.spots[level]);
        const auto own = [](int pixels) { return std::clamp(pixels / 4, -7, 7) * 4; };
        const tPoint offset{own(box.x0), own(box.y0)};
        const double pixel = raster.MetresPerPixel(level);
        const tPoint anchor{label.place.x + static_cast<int>((box.x0 - offset.x) * pixel),
                            label.place.y + static_cast<int>((box.y0 - offset.y) * pixel)};
        if (!map.bounds.Contains(anchor)) continue;
        labels.push_back({UnitsOf(anchor), label.text, uint8_t(1 << level), label.isLarge, offset});
      }
    }
    return LabelBlocks(labels).U16(0);
  }

  /** Other units show only the first hundred of a view. So aids and dangers take turns, in rounds over the
   *  map: from afar some of both show everywhere, and no part of it looks free of them. */
  tBytes Marks() const {
    constexpr int kPartsAcross = 8;
    std::map<std::pair<bool, tPoint>, unsigned> counts;
    std::map<std::pair<int, bool>, std::vector<tLegacyLabel>> rounds;
    const auto add = [&](bool isDanger, const tFeature& feature, const std::string& text) {
      if (text.empty()) return;
      const tPoint place =
          feature.shape == tShape::Area ? Heart(feature.paths).first : feature.Place();
      if (!map.bounds.Contains(place)) return;
      const tPoint at = UnitsOf(place);
      const tPoint part{at.x * kPartsAcross / raster.Size(), at.y * kPartsAcross / raster.Size()};
      const int round = std::bit_width(counts[{isDanger, part}]++);
      rounds[{round, isDanger}].push_back({at, text, LevelsUpTo(raster.HighestLevel(feature))});
    };
    for (const tAid& aid : aids) add(false, aid.parts[0], aid.LegacyText());
    for (const tFeature& feature : map.features) add(true, feature, MarkText(feature));
    tBytes blocks;
    for (const auto& [round, labels] : rounds) blocks.Append(LabelBlocks(labels));
    return blocks.U16(0);
  }

  const tMap& map;
  const tRaster raster;
  const std::vector<tAid> aids;
};

tBytes CellStart(const std::vector<size_t>& tiles, size_t container) {
  constexpr size_t kHeaderSize = 58;
  constexpr uint8_t kTilesFollow = 0xED;
  tBytes start;
  start.U16(kHeaderSize).U16(0).U16(0x9753).U16(0x8642).FillTo(kHeaderSize - 4).U32(container);
  start.U24(0).U8(kTilesFollow);
  for (const size_t tile : tiles) start.U24(tile).U8(0);
  return start.U24(0).U8(kNoMore);
}

}  // namespace

std::vector<uint8_t> LegacyFile(const tChart& chart) {
  constexpr uint16_t kTitleTag = 0xF00D, kCellTag = 0xF001, kEndTag = 0xFFFF;
  constexpr size_t kCell = 512, kLongestTitle = 80, kMostTiles = 400;
  if (chart.maps.size() > kMostTiles) throw std::runtime_error("too many maps for one chart");

  std::vector<size_t> tiles(chart.maps.size());
  tBytes cell = CellStart(tiles, 0);
  for (size_t i = 0; i < tiles.size(); ++i) tiles[i] = tTile(chart.maps[i]).AppendTo(cell);
  const tBytes start = CellStart(tiles, cell.Size());
  cell.Append(ContainerOf(chart));

  const std::string title = Latin1(chart.title).substr(0, kLongestTitle);
  tBytes file;
  AddCharacters(file.U16(kTitleTag).U16(title.size()), title);
  file.U16(kCellTag).U16(4).U32(kCell).U16(kEndTag).U16(0).FillTo(kCell);
  return file.Append(start).Append(std::span(cell.All()).subspan(start.Size())).All();
}

}  // namespace chartmaker
