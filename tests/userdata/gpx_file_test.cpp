#include "userdata/gpx_file.h"

#include <gmock/gmock.h>

#include <cmath>
#include <fstream>
#include <iterator>

#include "bench/project_file.h"

namespace {

using testing::ElementsAre;

struct tImport {
  tLoadResult result;
  tUserData data;
  tUserDataCount leftOut;
};

tImport Import(std::string document) {
  tImport import;
  const auto read = [&document](std::span<std::uint8_t> bytes) {
    const std::size_t count = document.copy(reinterpret_cast<char*>(bytes.data()), bytes.size());
    document.erase(0, count);
    return static_cast<int>(count);
  };
  const auto size = static_cast<std::int64_t>(document.size());
  import.result = ReadGpxFile(read, size, import.data, import.leftOut);
  return import;
}

std::string Fixture(const std::string& name) {
  std::ifstream file(bench::ProjectFile("tests/userdata/fixtures/") + name, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

/** Name, place in thousandths of a degree, comment, symbol. */
std::string Described(const tWaypoint& waypoint) {
  const tLatLon position(waypoint.position);
  const auto degrees = [](double radians) {
    return std::to_string(std::lround(radians / kRadiansPerDegree * 1000));
  };
  return waypoint.name.ToUtf8() + " " + degrees(position.lat) + " " + degrees(position.lon) + " " +
         waypoint.comment.ToUtf8() + " " + std::to_string(waypoint.symbol);
}

std::vector<std::string> Waypoints(const tImport& import) {
  std::vector<std::string> described;
  for (const tWaypoint& waypoint : import.data.waypoints) described.push_back(Described(waypoint));
  return described;
}

TEST(GpxFile, TakesWaypointsAsManyProgramsWriteThem) {
  const tImport website = Import(Fixture("website.gpx"));
  EXPECT_EQ(website.result, kLoaded);
  EXPECT_THAT(Waypoints(website),
              ElementsAre("Kiel Düsternbrook 54323 10139 Ring 1 & 2 10035", "002 54660 9932  10000",
                          "Marstal 54850 10400  10000", "Turn 54500 10200  10000"));
  const tWaypoint& kiel = website.data.waypoints[0];
  EXPECT_EQ(kiel.altitude, 11);
  EXPECT_NEAR(kiel.depth, 13.78, 0.01);
  EXPECT_EQ(kiel.time, 266848200);

  EXPECT_THAT(Waypoints(Import(Fixture("latin1.gpx"))),
              ElementsAre("Göteborg 57700 11900 förår 10000"));
  EXPECT_THAT(Waypoints(Import(Fixture("caches.loc"))),
              ElementsAre("Old Lighthouse by Anna & Ben 47606 -122332  10000",
                          "Pier 7 47610 -122340  10000"));

  const tImport script = Import(Fixture("script.gpx"));
  EXPECT_THAT(Waypoints(script),
              ElementsAre("Point Bonita 37800 -122500  10000", "Lau -19000 -178500  10000"));
  EXPECT_EQ(script.leftOut, (tUserDataCount{.waypoints = 1})) << "it has no such longitude";
  EXPECT_EQ(script.data.waypoints[0].time, 266846400) << "noon in Greenwich";
}

TEST(GpxFile, ARouteSharesTheWaypointsThatStandInTheFileToo) {
  const tImport website = Import(Fixture("website.gpx"));
  ASSERT_EQ(website.data.routes.size(), 1U);
  EXPECT_EQ(website.data.routes[0].name, "To Marstal");
  EXPECT_THAT(website.data.routes[0].points, ElementsAre(0, 3, 2));
  EXPECT_EQ(website.data.waypoints[3].kind, tWaypointKind::RoutePoint);
}

TEST(GpxFile, RoutePointsWithoutNamesAreNumberedLikeTheUnitsOwn) {
  const tImport bare = Import(
      "<gpx><rte><rtept lat='1' lon='2'/><rtept lat='3' lon='4'><sym>Anchor</sym></rtept>"
      "<rtept lat='1' lon='2'/></rte></gpx>");
  EXPECT_THAT(Waypoints(bare),
              ElementsAre("(1) 1000 2000  10043", "(2) 3000 4000  10035", "(3) 1000 2000  10043"));
}

TEST(GpxFile, TracksBecomeTrailsWithTheirGaps) {
  const tImport logger = Import(Fixture("logger.gpx"));
  ASSERT_EQ(logger.data.trails.size(), 1U);
  EXPECT_EQ(logger.data.trails[0].name, "Day 1 <noon>");
  EXPECT_EQ(logger.data.trails[0].track.connected,
            (std::vector<bool>{false, true, true, false, true}));
}

TEST(GpxFile, CommasInNumbersAndTracksWithoutNamesDoNoHarm) {
  const tImport phone = Import(Fixture("phone.gpx"));
  EXPECT_THAT(Waypoints(phone), ElementsAre("Kiel 54323 10139  10000"));
  EXPECT_EQ(phone.leftOut, (tUserDataCount{.waypoints = 1}));
  ASSERT_EQ(phone.data.trails.size(), 1U);
  EXPECT_EQ(phone.data.trails[0].name, "Trail 1");
}

TEST(GpxFile, ALongTrackGoesOnInFurtherTrails) {
  std::string document = "<?xml version=\"1.0\"?><gpx><trk><trkseg>";
  for (int i = 0; i < 25000; ++i) {
    document += "<trkpt lat='" + std::to_string(i * 0.001) + "' lon='10'/>";
  }
  const tImport import = Import(document + "</trkseg><name>Long</name></trk></gpx>");
  std::vector<std::string> trails;
  for (const auto& trail : import.data.trails) {
    trails.push_back(trail.name.ToUtf8() + ": " + std::to_string(trail.track.Count()));
  }
  EXPECT_THAT(trails, ElementsAre("Long: 10000", "Long 2: 10000", "Long 3: 5000"));
  EXPECT_TRUE(import.data.trails[1].track.IsConnected(0));
}

TEST(GpxFile, ALongRouteIsCutAndOneThatIsRefusedTakesNoRoom) {
  std::string document = "<gpx>";
  for (const int points : {1200, 3, 120}) {
    document += "<rte><name>R" + std::to_string(points) + "</name>";
    for (int i = 0; i < points; ++i) {
      document += "<rtept lat='" + std::to_string(points % 50) + "' lon='" +
                  std::to_string(i / 10.0) + "'/>";
    }
    document += "</rte>";
  }
  const tImport import = Import(document + "</gpx>");
  EXPECT_EQ(import.leftOut.routes, 1);
  EXPECT_EQ(import.data.waypoints.size(), 123u);
  const auto& routes = import.data.routes;
  ASSERT_EQ(routes.size(), 3u);
  EXPECT_EQ(routes[1].points.size(), 100u);
  EXPECT_EQ(routes[2].name, "R120 2");
  EXPECT_EQ(routes[2].points.front(), routes[1].points.back());
  EXPECT_EQ(routes[2].points.back(), 122);
}

TEST(GpxFile, TextsComeAsTheUnitCanKeepThem) {
  const std::pair<std::string, std::string> cases[] = {
      {"  ", ""},
      {"O’Neil – “Reef”", "O'Neil - \"Reef\""},
      {"O\x92Neil \x96 \x8Aibenik", "O'Neil - Šibenik"},
      {std::string(2000, 'x'), std::string(1024, 'x')}};
  for (const auto& [written, kept] : cases) {
    const tImport import =
        Import("<gpx><wpt lat='1' lon='1'><cmt>" + written + "</cmt></wpt></gpx>");
    EXPECT_EQ(import.data.waypoints.at(0).comment.ToUtf8(), kept);
  }
}

TEST(GpxFile, LettersAreThoseOfTheEncodingThatTheFileNames) {
  const std::tuple<std::string, std::string, std::string> cases[] = {
      {"windows-1251", "\xCF\xF0\xE8\xF7\xE0\xEB", "Причал"},
      {"Windows-1250", "P\xF8\xEDstav", "Přístav"},
      {"windows-1253", "\xD0\xFC\xF1\xEF\xF2", "Poros"},
      {"UTF-8", "Причал", "Причал"},
      {"windows-1252", "K\xF8ge", "Køge"}};
  for (const auto& [encoding, bytes, name] : cases) {
    std::string document = "<?xml version='1.0' encoding='" + encoding + "'?><gpx>";
    for (int i = 0; i < 1000; ++i) {
      document += "<wpt lat='1' lon='1'><name>" + bytes + "</name></wpt>";
    }
    const tImport import = Import(document + "</gpx>");
    ASSERT_EQ(import.data.waypoints.size(), 1000u) << encoding;
    for (const tWaypoint& waypoint : import.data.waypoints) ASSERT_EQ(waypoint.name, tString(name));
  }
}

TEST(GpxFile, WhatIsDamagedGivesNothing) {
  const std::string whole = Fixture("website.gpx");
  const std::size_t middle = whole.find("<wpt lat=\"54.6603\"");
  const std::string cases[] = {
      "",
      "PK\x03\x04",
      whole.substr(0, middle),
      whole.substr(0, whole.size() - 3),
      whole.substr(0, middle - 20) + whole.substr(middle + 60),
      "<?xml version=\"1.0\"?><kml><Placemark/></kml>",
  };
  for (const std::string& document : cases) {
    const tImport import = Import(document);
    EXPECT_EQ(import.result, kFileDamaged) << document.substr(0, 60);
    EXPECT_EQ(import.data, tUserData());
  }
}

}  // namespace
