#include <cmath>
#include <stdexcept>

#include "make_chart/make_chart.h"
#include "make_chart/shapes/areas.h"
#include "make_chart/shapes/lettering.h"
#include "make_chart/writer/container.h"
#include "make_chart/writer/legacy_land.h"
#include "make_chart/writer/legacy_marks.h"
#include "make_chart/writer/legacy_sections.h"
#include "make_map/shapes/plane.h"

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

/** The least depth of a dredged or foul area. */
std::optional<double> LeastDepth(const tFeature& feature) {
  if (feature.shape != tShape::Area) return {};
  if (feature.kind == "DRGARE") return feature.attributes.Number("DRVAL1");
  const bool isFoul = feature.kind == "OBSTRN" || feature.kind == "WRECKS";
  return isFoul ? feature.attributes.Number("VALSOU") : std::nullopt;
}

/** With the least depths written in such areas, again and again along a channel: few soundings there are as
 *  shallow, and the format has no colours for depths. */
tMap WithLeastDepths(tMap map) {
  constexpr int kPixelsBetween = 160, kPixelsOfOne = 24;
  const double pixel = tRaster(map).MetresPerPixel(0);
  const int most = static_cast<int>(kPixelsBetween * pixel);
  std::vector<tSounding> depths;
  for (const tFeature& feature : map.features) {
    const auto metres = LeastDepth(feature);
    if (!metres) continue;
    const tBox all = BoxOf(feature.paths);
    const int width = all.Width() / (all.Width() / most + 1) + 1;
    const int height = all.Height() / (all.Height() / most + 1) + 1;
    for (int y = all.y0; y < all.y1; y += height) {
      for (int x = all.x0; x < all.x1; x += width) {
        const tPaths part = Inside(feature.paths, {x, y, x + width, y + height});
        const auto tells = [&](const tSounding& s) {
          return s.metres <= *metres && Covers(part, s.place);
        };
        if (part.empty() || std::ranges::any_of(map.soundings, tells)) continue;
        const tPoint heart = Heart(part).first;
        // A deeper one would lie over it, and neither could be read.
        std::erase_if(map.soundings, [&](const tSounding& s) {
          return mapmaker::Distance(s.place, heart) < kPixelsOfOne * pixel && Covers(part, s.place);
        });
        depths.push_back({heart, *metres});
      }
    }
  }
  map.soundings.insert(map.soundings.end(), depths.begin(), depths.end());
  return map;
}

class tTile {
 public:
  explicit tTile(const tMap& from)
      : map(WithLeastDepths(from)),
        raster(map),
        aids(AidsOf(map)),
        land(LandOf(map, raster)),
        marks{map, raster, aids, land} {}

  const tLegacyMarks& Marks() const { return marks; }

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
    std::map<tSection, tBytes> sections{{kCoast, Lines(land.coast)},
                                        {kSeeds, SeedSection(land.seeds)},
                                        {kNames, Names()},
                                        {kMarks, marks.Section()}};
    std::map<tSection, tPaths> contours;
    for (const tFeature& feature : map.features) {
      // The outline of a dredged area is dashed.
      const bool isDredged = feature.kind == "DRGARE";
      if (feature.kind != "DEPCNT" && !isDredged) continue;
      const double metres = isDredged ? INFINITY : feature.attributes.Number("VALDCO").value_or(0);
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
        labels.push_back(
            {UnitsOf(place), MetresText(metres), uint8_t((2 << level) - 1), false, {-4, -4}});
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

  const tMap map;
  const tRaster raster;
  const std::vector<tAid> aids;
  const tLegacyLand land;
  const tLegacyMarks marks;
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

std::set<std::string> LeftOutOfLegacy(const tMap& map) { return tTile(map).Marks().LeftOut(); }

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
