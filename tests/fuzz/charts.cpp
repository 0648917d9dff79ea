// links: map_chart_engine
#include "fuzz/fuzz.h"
#include "map/chart_engine/hand_chart.h"
#include "map/chart_engine/legacy/paint_tile.h"
#include "map/chart_engine/query/object_query.h"
#include "map/chart_engine/view/fit_view.h"

using namespace chart;

namespace {

/** Most of an nv2 file's head is spare or under a checksum: only what follows it is mutated. */
constexpr size_t kNv2Head = 2066;

void AskTables(const tObjectTables& tables) {
  tables.Objects();
  tables.Block(0);
  for (const tChartObject& object : tables.ObjectsIn({{0, 0}, {4096, 4096}})) {
    tables.Services(object.number);
    const auto record = tables.FindStation(object.number, tObjectTables::tStations::Tides);
    tables.Station(tObjectTables::tStations::Tides, record.value_or(0));
  }
}

bool UseChart(std::span<const uint8_t> bytes, tFormat format) {
  const auto file = hand_chart::Open(bytes, format);
  if (!file) return true;
  if (file->Tables()) AskTables(*file->Tables());
  constexpr tPoint kCentre{1200, 1200}, kSize{240, 200};
  for (const double range : {0.13, 0.55, 1.1}) {
    const auto view = FitView(*file, {.range = range}, kCentre);
    if (!view) continue;
    const tLens lens(*view, tViewport::At(*view, kCentre, kSize, 30));
    tSurface surface(kSize);
    tPace pace(file->Bytes().Size());
    const tOptions options;
    const tPainting painting{*file, lens, options, surface, pace};
    if (format == tFormat::Nv2) {
      PaintMap(painting);
      if (QueryObjects(*file, lens, {.metres = {2000, 2000}}).size() > 1000) return false;
    } else {
      PaintTileWater(painting, kTileWater);
      PaintTileLand(painting);
      PaintTileContours(painting);
      PaintTileTexts(painting);
    }
    for (int y = 0; y < kSize.y; ++y) {
      if (std::ranges::max(surface.Row(y)) > kPierLine) return false;
    }
  }
  return true;
}

bool FuzzNv2Chart(std::span<const uint8_t> body) {
  static const hand_chart::tBytes sound = hand_chart::Nv2();
  std::vector<uint8_t> file(kNv2Head + body.size());
  std::ranges::copy(body, std::copy_n(sound.begin(), kNv2Head, file.begin()));
  return UseChart(file, tFormat::Nv2);
}

bool FuzzLegacyChart(std::span<const uint8_t> bytes) { return UseChart(bytes, tFormat::Legacy); }

std::string From(const hand_chart::tBytes& bytes, size_t start) {
  return {bytes.begin() + start, bytes.end()};
}

}  // namespace

FUZZ(FuzzNv2Chart, {From(hand_chart::Nv2(), kNv2Head)})
FUZZ(FuzzLegacyChart, {From(hand_chart::Legacy(), 0)})
