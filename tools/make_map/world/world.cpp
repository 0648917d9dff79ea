#include "make_map/world/world.h"

#include "make_map/shapes/tiling.h"

namespace mapmaker {
namespace {

/** What shows from afar lies in large blocks, so that a wide view needs few of them. */
void AddPoints(tMap& map, std::vector<tLabel> labels) {
  constexpr double kNearScale = 3500;
  const auto add = [&](int blocksAcross, tScales scales) {
    const int size = kSectionWidth / blocksAcross;
    tTiling tiling(kWorld, {size, size});
    for (const tLabel& label : labels) {
      const double largest = map.definitions[label.definition].largest;
      if (largest > scales.smallest && largest <= scales.largest) {
        tiling.AddPoint(label.definition, label.point);
      }
    }
    tiling.MoveInto(map, {.drawn = {scales.largest, 0}}, {blocksAcross, blocksAcross});
  };
  add(15, {kNearScale, 0});
  add(5, {kWidestScale, kNearScale});
}

}  // namespace

tMap WorldMap() {
  constexpr int kLabelGapPixels = 9;
  constexpr int kBelowAllCards = 100;
  tMap map{.name = "BakRom1", .source = "Natural Earth, NASA, NOAA", .priority = kBelowAllCards};
  // The find screens offer the groups that definitions name.
  map.Define({.group = "Search All", .searchFlags = kOffered});
  AddWaterAndLines(map);
  AddSatellitePicture(map);
  std::vector<tLabel> labels = DefineCities(map);
  for (tLabel& station : DefineStations(map)) labels.push_back(std::move(station));
  ThinLabels(labels, map, kLabelGapPixels);
  AddPoints(map, std::move(labels));
  return map;
}

}  // namespace mapmaker
