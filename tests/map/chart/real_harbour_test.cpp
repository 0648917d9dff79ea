#include <gtest/gtest.h>

#include <filesystem>
#include <map>

#include "make_chart/make_chart.h"
#include "map/chart_engine/catalogue/catalogue.h"
#include "map/chart_engine/hand_chart.h"
#include "map/chart_engine/legacy/paint_tile.h"
#include "map/chart_engine/legacy/tile.h"
#include "map/chart_engine/query/object_query.h"
#include "map/chart_engine/query/picker.h"
#include "map/chart_engine/surface/area_mask.h"
#include "map/chart_engine/surface/lettering.h"
#include "map/chart_engine/symbols/aid.h"

using namespace chart;

namespace {

tPoint Metres(chartmaker::tPoint p) { return {p.x, p.y}; }

/** A survey's own data, against what the engine makes of the files that are written from it. */
class RealHarbour : public testing::Test {
 protected:
  static constexpr const char* kCell = SHARED_DATA "/charts/US5MD1MC.geojsonl.gz";

  void SetUp() override {
    if (!std::filesystem::exists(kCell)) GTEST_SKIP() << "no " << kCell;
  }
  static const chartmaker::tChart& Source() {
    static const chartmaker::tChart source = chartmaker::ReadChart({kCell});
    return source;
  }
  static const chartmaker::tMap& Cell() { return Source().maps.at(0); }
  static const std::vector<uint8_t>& Bytes(tFormat format) {
    static const auto nv2 = chartmaker::Nv2File(Source()),
                      legacy = chartmaker::LegacyFile(Source());
    return format == tFormat::Nv2 ? nv2 : legacy;
  }
  static tLens LensOn(const tChartFile& file, int zoom, tPoint centre, tPoint size,
                      double rotation = 0) {
    const tChartView view(file.Maps().at(0), zoom, centre, size);
    return {view, tViewport::At(view, centre, size, rotation)};
  }
  /** Sees the whole map with all its detail. */
  static tLens WholeMap(const tChartFile& file) {
    return LensOn(file, 11, file.Maps().at(0).bounds.low, {200'000, 200'000});
  }

  /** Land, and water that is less than a metre deep in places, straight from the source. */
  static tSurface Truth(const tLens& lens) {
    tSurface truth(lens.Viewport().size);
    tAreaMask mask(truth);
    for (const chartmaker::tFeature& area : Cell().features) {
      const bool isShoal = area.kind == "DEPARE" && area.attributes.Number("DRVAL1") == 0;
      if (area.shape != tShape::Area || !(isShoal || area.kind == "LNDARE")) continue;
      for (const chartmaker::tPath& ring : area.paths) {
        std::vector<tPoint> pixels;
        for (const auto& point : ring) pixels.push_back(lens.FromMetres(Metres(point)));
        mask.Add(pixels);
      }
      const tFill fill{isShoal ? kShallow : kLand};
      mask.Paint({&fill, 1});
    }
    return truth;
  }
};

/** The part of what is shown, inside a margin, where `isWrong(truth, drawn)`. */
double WrongPart(const tSurface& truth, const tSurface& drawn, int margin, auto isWrong) {
  int wrong = 0;
  const tPoint size = truth.Size();
  for (int y = margin; y < size.y - margin; ++y) {
    for (int x = margin; x < size.x - margin; ++x)
      wrong += isWrong(truth.Row(y)[x], drawn.Row(y)[x]);
  }
  return wrong / double(size.x - 2 * margin) / (size.y - 2 * margin);
}

TEST_F(RealHarbour, HasItsLandAndItsShoalsAtEveryRangeAndAngle) {
  const tOptions options{.aids = false, .texts = false, .soundings = false};
  for (const tFormat format : {tFormat::Nv2, tFormat::Legacy}) {
    const auto file = hand_chart::Open(Bytes(format), format);
    const int whole = file->Maps().at(0).wholeZoom;
    for (int i = 0; i < 30; ++i) {
      const int zoom =
          format == tFormat::Nv2 ? whole - i % 6 : std::max(whole - i % 6, tMap::kNativeZoom);
      const tPoint centre = *ToMetres({38.96 + i % 5 * 0.008, -76.49 + i / 5 * 0.007});
      const tLens lens = LensOn(*file, zoom, centre, {1056, 856}, i % 2 * i * 13);
      tSurface drawn(lens.Viewport().size, kTileWhite);
      tPace pace(file->Bytes().Size());
      const tPainting painting{*file, lens, options, drawn, pace};
      if (format == tFormat::Nv2) {
        PaintMap(painting);
      } else {
        PaintTileWater(painting, kTileWater);
        PaintTileLand(painting);
      }
      const auto isWrong = [&](uint8_t truth, uint8_t pixel) {
        if (format == tFormat::Legacy) return pixel == (truth == kLand ? kTileWater : kTileLand);
        return truth == kLand ? pixel == kWhite || pixel == kShallow
                              : pixel == kLand || (truth == kShallow && pixel == kWhite);
      };
      EXPECT_LT(WrongPart(Truth(lens), drawn, kTileMargin, isWrong), 0.004)
          << int(format) << ' ' << i;
    }
  }
}

TEST_F(RealHarbour, HasEverySoundingAndNoOtherWhenTheCardIsPulled) {
  struct tCard : tMemorySource {
    using tMemorySource::tMemorySource;
    bool Read(uint32_t position, std::span<uint8_t> out) override {
      return --reads >= 0 && tMemorySource::Read(position, out);
    }
    int reads = INT32_MAX;
  };
  std::multimap<std::pair<int32_t, int32_t>, double> surveyed;
  for (const auto& [place, metres] : Cell().soundings)
    surveyed.insert({{Metres(place).x, Metres(place).y}, metres});

  for (const int pages : {0, 1, 2, 3, 4, INT32_MAX}) {
    auto source = std::make_unique<tCard>(Bytes(tFormat::Nv2));
    tCard& card = *source;
    const auto file = tChartFile::Open(std::move(source), tFormat::Nv2);
    card.reads = pages;
    const tLens lens = WholeMap(*file);
    tPace pace(file->Bytes().Size());
    tPicker picker(file->Bytes(), lens, pace);
    const auto picks = picker.Pick(tShape::Point, lens.Viewport().centre, {.otherPoints = false});
    for (const tPick& pick : picks) {
      const auto sounding = surveyed.find({pick.feature.place.x, pick.feature.place.y});
      ASSERT_NE(sounding, surveyed.end());
      EXPECT_EQ(SplitSounding(*pick.feature.depth, pick.layer->unit, tUnit::Metres),
                SplitSounding(sounding->second, tUnit::Metres, tUnit::Metres));
    }
    EXPECT_TRUE(pages < INT32_MAX || picks.size() == surveyed.size());
  }
}

TEST_F(RealHarbour, HasTheSurveysSoundingsInALegacyFileToo) {
  const auto file = hand_chart::Open(Bytes(tFormat::Legacy), tFormat::Legacy);
  const tLens lens = WholeMap(*file);
  tPace pace(file->Bytes().Size());
  size_t found = 0;
  const auto isLeastDepth = [](const chartmaker::tFeature& area, const tSounding& sounding) {
    const auto metres =
        area.attributes.Number(area.kind == "DRGARE" ? "DRVAL1" : "VALSOU").value_or(-99);
    return area.shape == tShape::Area &&
           SplitSounding(metres, tUnit::Metres, tUnit::Metres) == sounding;
  };
  for (const tTileLabel& label : tTile(file->Bytes(), lens, pace).Labels(tTile::kTexts)) {
    const auto sounding = ParseSounding(label.text, tUnit::Metres);
    if (!sounding) continue;
    ++found;
    const auto isThere = [&](const chartmaker::tSounding& surveyed) {
      const tPoint away = lens.FromMetres(Metres(surveyed.place)) - label.at;
      return std::hypot(away.x, away.y) < 4 &&
             SplitSounding(surveyed.metres, tUnit::Metres, tUnit::Metres) == sounding;
    };
    const auto isLeast = [&](const auto& area) { return isLeastDepth(area, *sounding); };
    EXPECT_TRUE(std::ranges::any_of(Cell().soundings, isThere) ||
                std::ranges::any_of(Cell().features, isLeast))
        << label.text;
  }
  EXPECT_GT(found, Cell().soundings.size() * 9 / 10);
}

TEST_F(RealHarbour, ShowsAndNamesEveryBuoyBeaconAndLight) {
  constexpr tPoint kSize{64, 64}, kMiddle{32, 32};
  const auto file = hand_chart::Open(Bytes(tFormat::Nv2), tFormat::Nv2);
  const tOptions options{.texts = false};
  int aids = 0;
  for (const chartmaker::tFeature& source : Cell().features) {
    tAid aid{.objectClass = source.Class(),
             .buoyShape = static_cast<int>(source.attributes.Number("BOYSHP").value_or(0)),
             .beaconShape = static_cast<int>(source.attributes.Number("BCNSHP").value_or(0))};
    const bool isLight = aid.objectClass == tClass::Light;
    if (!aid.IsBuoy() && !aid.IsBeacon() && !isLight) continue;
    ++aids;
    const tPoint place = Metres(source.Place());
    const tLens lens = LensOn(*file, 12, place, kSize);
    const std::string name = source.attributes.Text("OBJNAM");
    EXPECT_TRUE(
        std::ranges::any_of(QueryObjects(*file, lens, {.metres = place}),
                            [&](const tFeatureInfo& info) {
                              return info.objectClass == aid.objectClass &&
                                     std::ranges::any_of(info.lines, [&](const tInfoLine& line) {
                                       return isLight ? line.attribute == tAttribute::Abbreviation
                                                      : name.empty() || line.text == name;
                                     });
                            }))
        << source.kind << ' ' << name;
    if (isLight) continue;

    for (const double colour : source.attributes.List("COLOUR"))
      aid.colours += "?WBRG?YAO??O??"[static_cast<int>(colour)];
    tSurface drawn(kSize), alone(kSize, kLightGrey);
    tPace pace(file->Bytes().Size());
    PaintMap({*file, lens, options, drawn, pace});
    DrawSymbol(alone, kMiddle, AidSymbol(aid, {}).value());
    // A daymark and a light's flare may lie over part of it.
    const auto share = [&](auto which) { return WrongPart(alone, drawn, 0, which); };
    EXPECT_GT(share([](int a, int b) { return a != kLightGrey && a == b; }),
              0.7 * share([](int a, int) { return a != kLightGrey; }))
        << source.kind << ' ' << name;
  }
  EXPECT_EQ(aids, 96);
}

}  // namespace
