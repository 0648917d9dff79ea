#include "made_chart.h"
#include "make_chart/shapes/aids.h"
#include "make_chart/shapes/areas.h"
#include "make_chart/shapes/lettering.h"
#include "make_map/shapes/plane.h"
#include "map/chart_engine/legacy/paint_tile.h"
#include "map/chart_engine/legacy/tile.h"
#include "map/chart_engine/query/object_query.h"
#include "map/chart_engine/surface/lettering.h"
#include "map/chart_engine/symbols/paints.h"

using namespace chart;

namespace {

/** A map of the real cells or of the island. */
class MadeMap : public testing::TestWithParam<std::string> {
 protected:
  void SetUp() override {
    made = GetParam().starts_with("Island") ? &tMadeChart::Island() : tMadeChart::Real();
    if (!made) GTEST_SKIP() << "the real charts are missing";
    index = GetParam() == "Bay" || GetParam() == "IslandHarbour";
    ASSERT_TRUE(made->nv2 && made->legacy);
  }

  const chartmaker::tMap& Source() const { return made->source.maps.at(index); }
  int TopLevel() const { return made->nv2->Maps().at(index).HighestZoom() - tMap::kNativeZoom; }
  chartmaker::tPoint At(double east, double north) const {
    const auto& box = Source().bounds;
    return {box.x0 + int(box.Width() * east), box.y0 + int(box.Height() * north)};
  }

  /** Of those of a grid of pixels that are clear of the coast. */
  struct tCount {
    int land = 0, flooded = 0, unfilled = 0;
  };
  void CompareLand(const tPicture& picture, uint8_t landColour, int margin, tCount& count) const {
    const tLens lens = picture.Lens();
    const double clear = 3 * picture.viewport.metresPerPixelY;
    std::vector<std::pair<chartmaker::tBox, const chartmaker::tPaths*>> lands;
    for (const auto& feature : Source().features) {
      if (feature.kind == "LNDARE" && feature.shape == tShape::Area) {
        lands.push_back({chartmaker::BoxOf(feature.paths).Widened(int(clear)), &feature.paths});
      }
    }
    for (int y = margin; y < picture.surface.Size().y - margin; y += 29) {
      for (int x = margin; x < picture.surface.Size().x - margin; x += 29) {
        const chartmaker::tPoint place{lens.ToMetres({x, y}).x, lens.ToMetres({x, y}).y};
        const auto any = [&](auto test) {
          return std::ranges::any_of(lands, [&](const auto& land) {
            return land.first.Contains(place) && test(*land.second);
          });
        };
        const bool isLand =
            any([&](const auto& rings) { return chartmaker::Covers(rings, place); });
        count.land += isLand;
        if (isLand == (picture.surface.At({x, y}) == landColour)) continue;
        const auto isNear = [&](const auto& ring) {
          return mapmaker::Nearest(ring, place).distance < clear;
        };
        if (any([&](const auto& rings) { return std::ranges::any_of(rings, isNear); })) continue;
        if (Source().bounds.Contains(place)) ++(isLand ? count.unfilled : count.flooded);
      }
    }
  }

  const tMadeChart* made = nullptr;
  size_t index = 0;
};

INSTANTIATE_TEST_SUITE_P(, MadeMap,
                         testing::Values("Harbour", "Bay", "IslandApproach", "IslandHarbour"),
                         [](const auto& info) { return info.param; });

TEST_P(MadeMap, HasItsLandWhereTheSourceHasItAtEveryLevel) {
  tCount nv2, legacy;
  for (int level = 0; level <= TopLevel(); ++level) {
    for (const auto& [centre, rotation] : {std::pair{At(0.2, 0.62), 0}, {At(0.55, 0.5), 35}}) {
      tPicture picture(*made->nv2, index, level, centre, {800, 600}, rotation);
      picture.ShowOnly({tGroup::Depths, tGroup::Land}, tShape::Area);
      picture.Paint(PaintMap);
      CompareLand(picture, kLand, 0, nv2);

      tPicture tile(*made->legacy, index, level, centre,
                    {800 + 2 * kTileMargin, 600 + 2 * kTileMargin}, rotation);
      tile.Paint(PaintTileLand);
      CompareLand(tile, kTileLand, kTileMargin, legacy);
    }
  }
  EXPECT_GT(nv2.land, 10);
  EXPECT_EQ(nv2.flooded + nv2.unfilled, 0);
  EXPECT_EQ(legacy.flooded, 0);
  EXPECT_EQ(legacy.unfilled, 0);
}

TEST_P(MadeMap, LacksNoArea) {
  chartmaker::tPaths unsurveyed;
  for (const auto& feature : Source().features) {
    if (feature.kind == "UNSARE") unsurveyed = mapmaker::United(unsurveyed, feature.paths);
  }
  for (int level = -2; level <= TopLevel(); ++level) {
    tPicture picture(*made->nv2, index, level, At(0.4, 0.6), {800, 600}, 20 * level);
    picture.ShowOnly({tGroup::Depths, tGroup::Land, tGroup::Harbour}, tShape::Area);
    // Deep water is white by day and outlines are by night; only a gap is white in both.
    picture.Paint(PaintMap);
    const tSurface byDay = picture.surface;
    picture.options.night = true;
    picture.Paint(PaintMap);
    const tLens lens = picture.Lens();
    const auto inside = Source().bounds.Widened(-int(2 * picture.viewport.metresPerPixelY));
    const auto blank = mapmaker::Widened(unsurveyed, 2 * picture.viewport.metresPerPixelY);
    int bare = 0;
    for (int y = 0; y < 600; ++y) {
      for (int x = 0; x < 800; ++x) {
        if (picture.surface.At({x, y}) != kWhite || byDay.At({x, y}) != kWhite) continue;
        const chartmaker::tPoint place{lens.ToMetres({x, y}).x, lens.ToMetres({x, y}).y};
        bare += inside.Contains(place) && !chartmaker::Covers(blank, place);
      }
    }
    // Single pixels, where rounding to units made a real shore cross itself.
    EXPECT_LE(bare, GetParam().starts_with("Island") ? 0 : 10) << level;
  }
}

tSounding Figures(double metres, tUnit unit) {
  const double perMetre = unit == tUnit::Feet      ? 3.280839895
                          : unit == tUnit::Fathoms ? 0.54701999
                                                   : 1;
  const int parts = unit == tUnit::Fathoms ? 6 : 10;
  const double size = std::abs(metres) * perMetre * parts;
  // A depth is cut off, and the height of what dries rounded up.
  const int all = int(metres < 0 ? std::ceil(size - 0.005) : size + 0.005);
  return {all / parts, metres > 30 ? 0 : all % parts, metres < 0};
}

TEST_P(MadeMap, ShowsEverySoundingInEachUnit) {
  ASSERT_GT(Source().soundings.size(), 300u);
  for (const tUnit unit : {tUnit::Metres, tUnit::Feet, tUnit::Fathoms}) {
    // At its finest level, with the whole of it in sight.
    tPicture picture(*made->nv2, index, 0, At(0.5, 0.5), {1500, 1500});
    picture.viewport.metresPerPixelX = Source().bounds.Width() / 1400.0;
    picture.viewport.metresPerPixelY = Source().bounds.Height() / 1400.0;
    picture.ShowOnly({tGroup::Soundings}, tShape::Point);
    picture.options.depthUnit = unit;
    picture.Paint(PaintMap);
    tSurface expected(picture.surface.Size(), picture.kGround);
    for (const auto& [place, metres] : Source().soundings) {
      DrawSounding(expected, picture.PixelOf(place), Figures(metres, unit), kBlack);
    }
    for (int y = 0; y < 1500; ++y)
      ASSERT_TRUE(std::ranges::equal(expected.Row(y), picture.surface.Row(y))) << y;

    const tLens lens({made->legacy->Maps()[index], tMap::kNativeZoom, {}, {}}, picture.viewport);
    tPace pace(made->legacy->Bytes().Size());
    auto labels = tTile(made->legacy->Bytes(), lens, pace).Labels(tTile::kTexts);
    std::erase_if(labels,
                  [&](const tTileLabel& label) { return !ParseSounding(label.text, unit); });
    EXPECT_GE(labels.size(), Source().soundings.size());
    for (const auto& [place, metres] : Source().soundings) {
      const tPoint at = lens.FromMetres({place.x, place.y});
      ASSERT_TRUE(std::ranges::any_of(labels, [&](const tTileLabel& label) {
        return std::abs(label.at.x - at.x) <= 1 && std::abs(label.at.y - at.y) <= 1 &&
               ParseSounding(label.text, unit) == Figures(metres, unit);
      })) << metres;
    }
  }
}

TEST_P(MadeMap, KeepsTheLabelsOfAidsAsOneComesCloser) {
  const chartmaker::tRaster raster(Source());
  const auto aids = chartmaker::AidsOf(Source());
  for (const auto& label : chartmaker::LetteringOf(Source(), raster, aids).labels) {
    if (!std::ranges::count(aids, label.place, &chartmaker::tAid::Place)) continue;
    EXPECT_TRUE(std::ranges::all_of(label.spots, [](const auto& spot) { return spot.has_value(); }))
        << label.text;
  }
}

/** The large symbol of an international chart, for what the sources have. */
tSymbol SymbolOf(const chartmaker::tFeature& part, bool isCarried) {
  const auto lookUp = [&](std::map<std::string, int> table, const char* acronym, int otherwise) {
    return table.emplace(part.attributes.Text(acronym), otherwise).first->second;
  };
  const auto buoy = [&](tSymbol otherwise, int paint) {
    return tSymbol(lookUp({{"1", kNearConicalBuoy},
                           {"2", kNearCanBuoy},
                           {"3", kNearSphericalBuoy},
                           {"4", kNearPillarBuoy},
                           {"5", kNearSparBuoy},
                           {"6", kNearBarrelBuoy},
                           {"7", kNearSuperBuoy}},
                          "BOYSHP", otherwise) +
                   paint);
  };
  const auto post = [](int paint) { return tSymbol(kNearBeacon + (paint - kPaintRed)); };
  const auto lateral = [&](int otherwise) {
    return lookUp({{"3", kPaintRed},
                   {"4", kPaintGreen},
                   {"3,4,3", kRedGreenRed},
                   {"4,3,4", kGreenRedGreen},
                   {"3,4", kRedGreen},
                   {"4,3", kGreenRed}},
                  "COLOUR", otherwise);
  };
  const auto cardinal = [&](int otherwise) {
    return lookUp({{"1", kNorth}, {"3", kSouth}, {"2", kEast}, {"4", kWest}}, "CATCAM", otherwise);
  };
  const auto special = [&](int otherwise) {
    return lookUp({{"3", kPaintRed},
                   {"4", kPaintGreen},
                   {"6", kPaintYellow},
                   {"2", kPaintBlack},
                   {"8", kPaintOrange},
                   {"11", kPaintOrange},
                   {"7", kPaintGrey}},
                  "COLOUR", otherwise);
  };

  const std::string& kind = part.kind;
  const bool isPlain = !part.attributes.contains("COLOUR");
  if (kind == "LIGHTS") {
    const std::string first = part.attributes.Text("COLOUR").substr(0, 2);
    const int colour = first[0] == '3' ? 1 : first[0] == '4' ? 2 : first[0] == '6' ? 3 : 0;
    return tSymbol((isCarried ? kLightsFlareOther : kLightsLightOther) + colour);
  }
  if (kind.starts_with("BCN") && isPlain) {
    return tSymbol(lookUp(
        {{"1", kNearStake}, {"3", kNearBeaconTower}, {"4", kNearLatticeBeacon}, {"6", kNearCairn}},
        "BCNSHP", post(kPaintBlack)));
  }
  if (kind == "BOYLAT") {
    const int paint = lateral(kPlain);
    return paint || isPlain ? buoy(kNearConicalBuoy, paint) : kNearConicalBuoy;
  }
  if (kind == "BOYSPP") {
    const int paint = special(kPlain);
    return paint || isPlain ? buoy(kNearSparBuoy, paint) : kNearSphericalBuoy;
  }
  if (kind == "BOYCAR") return buoy(kNearPillarBuoy, cardinal(kPlain));
  if (kind == "BOYISD") return buoy(kNearPillarBuoy, kIsolatedDanger);
  if (kind == "BOYSAW") return buoy(kNearPillarBuoy, kSafeWater);
  if (kind == "BCNCAR") return post(cardinal(kPaintBlack));
  if (kind == "BCNLAT") return post(lateral(kPaintBlack));
  if (kind == "BCNSPP") return post(special(kPaintBlack));
  if (kind == "DAYMAR") {
    return tSymbol(lookUp({{"24", kNearDaymarkPointUp}, {"25", kNearDaymarkPointDown}}, "TOPSHP",
                          kNearSquareDaymark));
  }
  if (kind == "TOPMAR") {
    return tSymbol(
        lookUp({{"4", kNearTopmarkSpheres},
                {"7", kNearTopmarkCross},
                {"10", kNearTopmarkConesPointToPoint},
                {"11", kNearTopmarkConesBaseToBase},
                {"13", kNearTopmarkConesUp},
                {"14", kNearTopmarkConesDown}},
               "TOPSHP",
               part.attributes.Text("COLOUR") == "3" ? kNearTopmarkRedSphere : kNearTopmarkSphere));
  }
  const std::map<std::string, tSymbol> others{
      {"BCNISD", post(kIsolatedDanger)},
      {"BCNSAW", post(kSafeWater)},
      {"BOYINB", tSymbol(kNearInstallationSuperBuoy + (kPaintYellow - kPaintRed))},
      {"FOGSIG", kNearFogSignal},
      {"LITFLT", kNearLightFloat},
      {"LITVES", kNearLightVessel},
      {"RADSTA", kNearRadarStation},
      {"RDOSTA", kNearRadioStation},
      {"RTPBCN", kNearRadarTransponder}};
  return others.at(kind);
}

TEST_P(MadeMap, DrawsAndNamesEveryAidAtItsPlace) {
  constexpr int kMagnified = -5, kSide = 64;
  size_t parts = 0;
  for (const chartmaker::tAid& aid : chartmaker::AidsOf(Source())) {
    SCOPED_TRACE(aid.parts[0].kind + " " + aid.parts[0].attributes.Text("OBJNAM"));
    tPicture picture(*made->nv2, index, kMagnified, aid.Place(), {kSide, kSide});
    picture.ShowOnly({tGroup::Aids}, tShape::Point);
    picture.Paint(PaintMap);
    tSurface expected({kSide, kSide}, picture.kGround);
    const auto found =
        QueryObjects(*made->nv2, picture.Lens(), {.metres = {aid.Place().x, aid.Place().y}});
    const bool isCarried =
        aid.parts[0].kind.starts_with("BOY") || aid.parts[0].kind.starts_with("BCN");
    bool hasSectors = false;
    for (const chartmaker::tFeature& part : aid.parts) {
      ++parts;
      hasSectors |= part.attributes.contains("SECTR1");
      DrawSymbol(expected, picture.PixelOf(aid.Place()), SymbolOf(part, isCarried));
      const bool isLight = part.kind == "LIGHTS";
      const tInfoLine line{isLight ? tAttribute::Abbreviation : tAttribute::Name,
                           part.attributes.Text(isLight ? "abrchr" : "OBJNAM").substr(0, 63)};
      EXPECT_TRUE(std::ranges::any_of(found,
                                      [&](const tFeatureInfo& info) {
                                        return info.objectClass == part.Class() &&
                                               (line.text.empty() ||
                                                std::ranges::count(info.lines, line));
                                      }))
          << part.kind << ' ' << line.text;
    }
    int wrong = 0;
    for (int y = 0; y < kSide; ++y) {
      for (int x = 0; x < kSide; ++x) {
        const auto drawn = picture.surface.At({x, y});
        wrong += drawn != expected.At({x, y}) && !(hasSectors && drawn == kGrey);
      }
    }
    EXPECT_EQ(wrong, 0);
  }
  const std::map<std::string, size_t> inCell{{"Harbour", 125}, {"Bay", 686}};
  EXPECT_GE(parts, inCell.contains(GetParam()) ? inCell.at(GetParam()) : 20);
}

}  // namespace
