#include <gtest/gtest.h>

#include <cmath>
#include <fstream>
#include <random>
#include <set>

#include "core/date_time.h"
#include "graphics/display.h"
#include "make_map/shapes/layers.h"
#include "make_map/shapes/plane.h"
#include "make_map/unit_with_maps.h"
#include "make_map/world/shape_file.h"
#include "map/database/at5/tide_tables.h"
#include "tides/current_predictor.h"
#include "tides/tide_predictor.h"

namespace mapmaker {
namespace {

constexpr const char* kWorld = "BakRom1";

/** The land of the source, asked in the plainest way. */
class tSourceLand {
 public:
  explicit tSourceLand(const std::string& scale) {
    for (const tShape& shape : NaturalEarth(scale, "land")) {
      for (const auto& part : shape.parts) {
        tPoint last = Projected(part[0].latitude, part[0].longitude);
        for (tDegrees degrees : part) {
          const tPoint next = Projected(degrees.latitude, degrees.longitude);
          for (int band = Band(std::min(last.y, next.y)); band <= Band(std::max(last.y, next.y));) {
            edgesByBand[band++].push_back({last, next, &shape});
          }
          last = next;
        }
      }
    }
  }

  bool IsLand(tPoint at) {
    std::map<const void*, bool> inside;
    for (const auto& [a, b, shape] : edgesByBand[Band(at.y)]) {
      if ((a.y > at.y) == (b.y > at.y)) continue;
      inside[shape] ^= at.x < a.x + double(b.x - a.x) * (at.y - a.y) / (b.y - a.y);
    }
    return std::ranges::any_of(inside, [](const auto& row) { return row.second; });
  }

  bool IsNearShore(tPoint at, int metres) {
    for (int band = Band(at.y - metres); band <= Band(at.y + metres); ++band) {
      for (const auto& [a, b, shape] : edgesByBand[band]) {
        if (std::min(a.x, b.x) > at.x + metres || std::max(a.x, b.x) < at.x - metres) continue;
        if (Nearest({a, b}, at).distance < metres) return true;
      }
    }
    return false;
  }

 private:
  struct tEdge {
    tPoint a, b;
    const void* shape;
  };
  static int Band(int y) { return y >> 15; }

  std::map<int, std::vector<tEdge>> edgesByBand;
};

TEST(WorldMap, ShowsLandAndWaterWhereItsSourceHasThem) {
  tSourceLand fine("10m"), coarse("50m");
  const struct {
    const char* what;
    tSourceLand& source;
    double latitude, longitude, scale;
    int rotation;
  } cases[] = {
      {"the widest range", coarse, 5, 100, 8000, 0},
      {"the Baltic", fine, 59, 20, 1300, 0},
      {"the Great Lakes", fine, 44, -82, 800, 0},
      {"west of the date line", fine, 65, 179, 2500, 0},
      {"east of the date line", fine, -16.7, -179.9, 300, 20},
      {"far north", fine, 80, 15, 1000, 0},
      {"far south", fine, -77, 175, 1500, 0},
      {"the Aegean, turned", fine, 37.5, 25, 500, 137},
      {"Newport, close by", fine, 41.48, -71.33, 10, 250},
      {"the open sea, as close as can be", fine, 30, -40, 0.125, 45},
      {"the desert, as close as can be", fine, 23, 10, 0.125, 0},
  };
  bench::WithMap(kWorld, [&](const tAT5Library&, tAT5Reader&) {
    std::mt19937 random(1);
    for (const auto& c : cases) {
      const tViewTransform view =
          bench::ViewOf(Projected(c.latitude, c.longitude), c.scale, c.rotation);
      const auto pixels = bench::DrawMaps(view, kLayerWorldWater + 1);
      int asked = 0, wrong = 0;
      for (int probe = 0; probe < 1000; ++probe) {
        const tScreenPoint pixel(random() % view.screenSize.x, random() % view.screenSize.y);
        const tMercatorPoint world = view.ScreenToWorld(pixel);
        const tPoint at{world.x, world.y};
        if (c.source.IsNearShore(at, 4 * view.metresPerPixel + 30)) continue;
        const int colour = c.source.IsLand(at) ? kColourMapCoverage : kColourMapFill16;
        ++asked;
        wrong += pixels[pixel.y * view.screenSize.x + pixel.x] != tDisplay::LogicalPixel(colour);
      }
      EXPECT_GT(asked, 500) << c.what;
      EXPECT_EQ(wrong, 0) << c.what;
    }
  });
}

const tAT5SearchCategory& Category(const tAT5Library& library, const std::string& name) {
  return *std::ranges::find(library.categories, name,
                            [](const auto& category) { return category.secondName.ToUtf8(); });
}

TEST(WorldMap, ListsAllTownsAndStationsInTheOrderOfTheSearches) {
  bench::WithMap(kWorld, [](const tAT5Library& library, tAT5Reader& in) {
    std::map<std::string, int> counts;
    std::set<std::string> names;
    for (const tAT5SearchCategory& category : library.categories) {
      counts[category.name.ToUtf8()] += category.count;
      tString before;
      for (int i = 0; i < category.count; ++i) {
        const tString name = library.ReadCategoryName(in, category, i);
        ASSERT_LE(before.ComparePrefix(name, 1000, true), 0) << name.ToUtf8();
        names.insert(name.ToUtf8());
        before = name;
      }
    }
    EXPECT_EQ(counts["Cities"], 7321);  // all but the South Pole
    for (const char* name : {"Panevežys", "St. John's"}) EXPECT_TRUE(names.contains(name)) << name;
    EXPECT_EQ(Category(library, "Tide Stations").count, 3570);
    EXPECT_EQ(Category(library, "Current Stations").count, 981);
  });
}

tAT5StationSource Station(const tAT5Library& library, tAT5Reader& in, const std::string& kind,
                          const std::string& nameBegins) {
  const tAT5SearchCategory& category = Category(library, kind);
  for (int i = 0; i < category.count; ++i) {
    if (!library.ReadCategoryName(in, category, i).ToUtf8().starts_with(nameBegins)) continue;
    const tAT5CategoryEntry entry = library.ReadEntry(in, category, i);
    const auto point = library.ReadFeatureAt<tAT5PointFeature>(in, entry.feature, entry.offset);
    return {library.fileId, library.tideSection, point->tideStation + point->currentStation};
  }
  return {};
}

TEST(WorldMap, ItsStationsMeetTheOfficialPredictions) {
  std::ifstream official(SHARED_DATA "/tides/official.csv");
  if (!official) GTEST_SKIP() << "no official predictions here";
  bench::WithMap(kWorld, [&](const tAT5Library& library, tAT5Reader& in) {
    const auto sandyHook = Station(library, in, "Tide Stations", "Sandy Hook, New Jersey");
    // At 115.6 feet. The map shows what was measured higher up.
    const tAT5StationSource turnPoint{library.fileId, library.tideSection, 695};
    int checked = 0;
    for (std::string line; std::getline(official, line);) {
      tDateTime time;
      double value = 0;
      if (std::sscanf(line.c_str(), "%*[^,],%*d,%d-%d-%dT%d:%dZ,%*[^,],%lf", &time.year,
                      &time.month, &time.day, &time.hour, &time.minute, &value) != 6) {
        continue;
      }
      ++checked;
      if (line.ends_with("ft")) {
        const auto tide =
            sandyHook.ReadTidePredictor(time.year).value().GetTideAt(time.ToSeconds());
        EXPECT_NEAR(tide.value().now.metres / 0.3048, value, 0.1) << line;
      } else {
        const auto current =
            turnPoint.ReadCurrentPredictor(time.year).value().GetCurrentAt(time.ToSeconds());
        EXPECT_NEAR(current.value().knots, value, 0.05) << line;
      }
    }
    EXPECT_GT(checked, 30);
  });
}

}  // namespace
}  // namespace mapmaker
