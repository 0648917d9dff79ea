
#include <cmath>
#include <cstdlib>
#include <iostream>

#include "core/geo/datum.h"
#include "core/geo/loran.h"
#include "core/geo/national_grid.h"
#include "core/geo/utm.h"
#include "yardstick.h"

namespace {

constexpr double kMetresPerRadian = 6371000;

double Metres(const tLatLon& a, const tLatLon& b) {
  return std::hypot(a.lat - b.lat, std::remainder(a.lon - b.lon, kTwoPi) * std::cos(a.lat)) *
         kMetresPerRadian;
}

std::string Text(double value) {
  char text[40];
  std::snprintf(text, sizeof text, "%.12f ", value);
  return text;
}

/** As the yardsticks want them: degrees, the longitude first. */
std::vector<std::string> LonLat(const std::vector<tLatLon>& places) {
  std::vector<std::string> lines;
  for (const tLatLon& place : places) {
    lines.push_back(Text(place.lon * kDegreesPerRadian) + Text(place.lat * kDegreesPerRadian));
  }
  return lines;
}

std::pair<double, double> TwoNumbers(const std::string& answer) {
  double first = NAN, second = NAN;
  std::sscanf(answer.c_str(), "%lf %lf", &first, &second);
  return {first, second};
}

std::vector<tLatLon> Places(double south, double north, double west, double east, double step) {
  std::vector<tLatLon> places;
  for (double lat = south; lat <= north; lat += step) {
    for (double lon = west; lon <= east; lon += step) places.push_back(tLatLon::Degrees(lat, lon));
  }
  return places;
}

TEST(Datum, ShiftsAgreeWithCs2csAllOverTheGlobe) {
  double largest = 0;
  for (int32_t row : {1, 31, 44, 52, 68, 76, 81, 87, 132, 142, 158, 164, 181}) {
    const tDatum& datum = DatumAt(row);
    const tEllipsoid& figure = EllipsoidOfDatum(row);
    const std::vector<tLatLon> places = Places(-85, 85, -175, 180, 17);
    char command[300];
    std::snprintf(command, sizeof command,
                  "cs2cs -f %%.12f +proj=longlat +datum=WGS84 +to +proj=longlat +a=%.3f +rf=%.9f "
                  "+towgs84=%d,%d,%d +no_defs",
                  figure.semiMajor, figure.inverseFlattening, datum.dx, datum.dy, datum.dz);
    const std::vector<std::string> answers = AskYardstick(command, LonLat(places));
    for (size_t i = 0; i < places.size(); ++i) {
      const auto [lon, lat] = TwoNumbers(answers[i]);
      tLatLon ours = places[i];
      Wgs84ToDatum(row, ours);
      largest = std::max(largest, Metres(ours, tLatLon::Degrees(lat, lon)));
      DatumToWgs84(row, ours);
      ASSERT_LT(Metres(ours, places[i]), 1.5) << datum.name;
    }
  }
  std::cout << "datum shifts, largest difference: " << largest << " m\n";
  EXPECT_LT(largest, 1);
}

TEST(Datum, DamagedRowsStandForWgs84AndPolesStayPut) {
  EXPECT_STREQ(DatumAt(-1).name, "WGS 84 - Default");
  EXPECT_STREQ(DatumAt(192).name, "WGS 84 - Default");
  tLatLon pole(kHalfPi, 1);
  Wgs84ToDatum(52, pole);
  EXPECT_LT(std::abs(pole.lat - kHalfPi) * kMetresPerRadian, 200);
}

struct tGridCase {
  int grid;
  double south, north, west, east;
  const char* projection;
};

const tGridCase kGridCases[] = {
    {kBritishGrid, 50, 60, -7, 1.5,
     "+proj=tmerc +lat_0=49 +lon_0=-2 +k=0.9996012717 +x_0=400000 +y_0=-100000 +a=6377563.396 "
     "+rf=299.3249646 +towgs84=375,-111,431"},
    {kIrishGrid, 51.5, 55, -10, -5.5,
     "+proj=tmerc +lat_0=53.5 +lon_0=-8 +k=1.000035 +x_0=200000 +y_0=250000 +a=6377340.189 "
     "+rf=299.3249646 +towgs84=506,-122,611"},
    {kFinnishGrid, 60, 70, 21, 31, "EPSG:2393"},
    {kGermanGrid, 47.5, 55, 7.6, 10.4,
     "+proj=tmerc +lat_0=0 +lon_0=9 +x_0=3500000 +ellps=bessel +towgs84=587,16,393"},
    {kNewZealandGrid, -47, -34.5, 167, 178, "+proj=nzmg +ellps=intl +towgs84=84,-22,209"},
    {kSwedishGrid, 55, 69, 11, 24,
     "+proj=tmerc +lat_0=0 +lon_0=15.80827778 +x_0=1500000 +ellps=bessel +towgs84=498,-36,568"},
    {kSwissGrid, 45.9, 47.8, 6, 10.4,
     "+proj=somerc +lat_0=46.95240556 +lon_0=7.439583333 +x_0=600000 +y_0=200000 +ellps=bessel "
     "+towgs84=674,15,405"},
    {kTaiwanGrid, 22, 25.3, 120, 122,
     "+proj=tmerc +lat_0=0 +lon_0=121 +k=0.9999 +x_0=250000 +ellps=intl +towgs84=-637,-549,-203"},
    {kGreekGrid, 35, 41.5, 20, 28,
     "+proj=tmerc +lat_0=0 +lon_0=24 +k=0.9996 +x_0=500000 +ellps=GRS80 "
     "+towgs84=-199.87,74.79,246.62"},
};

TEST(NationalGrid, AgreesWithCs2csOverItsCountry) {
  for (const tGridCase& c : kGridCases) {
    const int32_t datum = NationalGrids()[c.grid].datum;
    const std::vector<tLatLon> places = Places(c.south, c.north, c.west, c.east, 0.7);
    const std::vector<std::string> answers =
        AskYardstick(std::string("cs2cs -f %.3f +proj=longlat +datum=WGS84 +to ") + c.projection,
                     LonLat(places));
    double largest = 0;
    for (size_t i = 0; i < places.size(); ++i) {
      auto [east, north] = TwoNumbers(answers[i]);
      if (c.grid == kFinnishGrid) std::swap(east, north);  // as its authority writes them
      tLatLon position = places[i];
      Wgs84ToDatum(datum, position);
      const auto ours = GridForward(EllipsoidOfDatum(datum), c.grid, position);
      ASSERT_TRUE(ours) << c.projection;
      largest = std::max(largest, std::hypot(ours->easting - east, ours->northing - north));
    }
    std::cout << "grid " << c.grid << ", largest difference: " << largest << " m\n";
    // Finland's own transformation bends a little more.
    EXPECT_LT(largest, c.grid == kFinnishGrid ? 2 : 0.75) << c.projection;
  }
}

TEST(NationalGrid, GivesNothingWhereTheGridHasNoMeaning) {
  const struct {
    int grid;
    tLatLon position;
  } cases[] = {{kSwissGrid, {-40.5, -172.5}},
               {kFinnishGrid, {78, -153}},
               {kNewZealandGrid, {41, 7}},
               {kNewZealandGrid, {-20, -138}},
               {kBritishGrid, {48, 11}}};
  for (auto& c : cases) {
    const tLatLon position = tLatLon::Degrees(c.position.lat, c.position.lon);
    EXPECT_FALSE(GridForward(EllipsoidOfDatum(NationalGrids()[c.grid].datum), c.grid, position));
  }
}

TEST(Utm, AgreesWithGeoConvertAllOverTheGlobe) {
  const tEllipsoid& wgs84 = EllipsoidOfDatum(0);
  std::vector<tLatLon> places = Places(-80, 83.9, -180, 180, 3.5);
  for (const tLatLon& edge : {tLatLon(56, 3), tLatLon(64, 5), tLatLon(72, 8), tLatLon(78, 10),
                              tLatLon(78, 22), tLatLon(83.999, 41.9), tLatLon(60, 180)}) {
    places.push_back(tLatLon::Degrees(edge.lat, edge.lon));
  }
  std::vector<std::string> questions;
  for (const tLatLon& place : places) {
    questions.push_back(Text(place.lat * kDegreesPerRadian) + Text(place.lon * kDegreesPerRadian));
  }
  const std::vector<std::string> answers = AskYardstick("GeoConvert -u -p 3", questions);
  double largest = 0, largestBack = 0;
  for (size_t i = 0; i < places.size(); ++i) {
    int zone = 0;
    char hemisphere = 0;
    double east = NAN, north = NAN;
    std::sscanf(answers[i].c_str(), "%d%c %lf %lf", &zone, &hemisphere, &east, &north);
    const auto ours = UtmForward(wgs84, places[i]);
    ASSERT_TRUE(ours) << questions[i];
    ASSERT_EQ(ours->zone, zone) << questions[i];
    ASSERT_EQ(ours->northern, hemisphere == 'n') << questions[i];
    largest = std::max(largest, std::hypot(ours->easting - east, ours->northing - north));
    largestBack = std::max(largestBack, Metres(UtmInverse(wgs84, *ours), places[i]));
  }
  std::cout << "UTM, largest difference: " << largest << " m, and back: " << largestBack << " m\n";
  EXPECT_LT(largest, 0.75);
  EXPECT_LT(largestBack, 0.75);
}

TEST(Utm, EndsAtItsLimits) {
  const tEllipsoid& wgs84 = EllipsoidOfDatum(0);
  EXPECT_TRUE(UtmForward(wgs84, tLatLon::Degrees(84, 10)));
  EXPECT_TRUE(UtmForward(wgs84, tLatLon::Degrees(-80, 10)));
  EXPECT_FALSE(UtmForward(wgs84, tLatLon::Degrees(84.001, 10)));
  EXPECT_FALSE(UtmForward(wgs84, tLatLon(NAN, 0)));
}

TEST(Loran, TravelTimesFollowTheGeodesic) {
  const tLatLon from = tLatLon::Degrees(42.714088, -76.825919);
  std::vector<tLatLon> places;
  std::vector<std::string> questions;
  for (int bearing = 5; bearing < 360; bearing += 30) {
    for (double miles : {200.0, 900.0}) {
      tLatLon to = from;
      to.Offset(miles, bearing * kRadiansPerDegree);
      places.push_back(to);
      questions.push_back("42.714088 -76.825919 " + Text(to.lat * kDegreesPerRadian) +
                          Text(to.lon * kDegreesPerRadian));
    }
  }
  const auto answers = AskYardstick("geod -I -f %.9f -F %.4f +ellps=WGS84 +units=m", questions);
  for (size_t i = 0; i < places.size(); ++i) {
    double azimuth = NAN, back = NAN, metres = NAN;
    std::sscanf(answers[i].c_str(), "%lf %lf %lf", &azimuth, &back, &metres);
    const tLoranTravel travel = LoranTravelTime(EllipsoidOfDatum(0), from, places[i]);
    EXPECT_NEAR(std::remainder(travel.azimuth * kDegreesPerRadian - azimuth, 360), 0, 1e-5);
    // 299.691 metres in a microsecond, and a little later for the way over water.
    EXPECT_NEAR(travel.microseconds, metres / 299.69116238711314, 4);
  }
  EXPECT_EQ(LoranTravelTime(EllipsoidOfDatum(0), from, from).microseconds, 0);
}

TEST(Loran, TimeDifferencesLeadBackToThePositionOnEveryChain) {
  for (const tLoranChain& chain : LoranChains()) {
    const auto secondaries = chain.Secondaries();
    for (size_t i = 0; i + 1 < secondaries.size(); ++i) {
      const auto stations =
          LoranLookupChain(chain.gri, secondaries[i].letter, secondaries[i + 1].letter, 52);
      ASSERT_TRUE(stations);
      tLatLon position = stations->master;
      position.Offset(80, i + 0.7);
      const tTimeDifferences tds = LoranComputeTds(*stations, position);

      const auto changed = LoranSolvePosition(*stations, tds, position);
      ASSERT_TRUE(changed) << chain.name;
      EXPECT_LT(Metres(*changed, position), 0.1) << chain.name;
      // Without a position to start from it may be the other place with the same differences.
      const auto found = LoranSolvePosition(*stations, tds);
      ASSERT_TRUE(found) << chain.name;
      const tTimeDifferences same = LoranComputeTds(*stations, *found);
      EXPECT_NEAR(same.td1, tds.td1, 0.001) << chain.name;
      EXPECT_NEAR(same.td2, tds.td2, 0.001) << chain.name;
    }
  }
}

TEST(Loran, TheChainOfBrittanyGivesWhatItsReceiversShow) {
  const auto stations = LoranLookupChain(6731, 'X', 'Y', 0);
  ASSERT_TRUE(stations);
  EXPECT_NEAR(LoranComputeTds(*stations, tLatLon::Degrees(47, -4)).td1, 13379.4, 0.5);
}

TEST(Loran, AStartNearbyTellsWhichPlaceIsMeant) {
  const struct {
    int16_t gri;
    tTimeDifferences tds;
    tLatLon start;
  } cases[] = {{6731, {28657.00, 44512.20}, tLatLon::Degrees(50.5, -2.4)},
               {9960, {42942.61, 59319.41}, tLatLon::Degrees(39.1, -75.2)},
               {9960, {44422.08, 60323.73}, tLatLon::Degrees(44.376, -65.76)}};
  for (const auto& c : cases) {
    const auto stations = LoranLookupChain(c.gri, 'Y', 'Z', 0);
    const auto found = LoranSolvePosition(*stations, c.tds, c.start);
    ASSERT_TRUE(found);
    EXPECT_LT(Metres(*found, c.start), 40000) << c.gri;
    const auto unaided = LoranSolvePosition(*stations, c.tds);
    EXPECT_LT(Metres(unaided.value_or(stations->master), stations->master), 2500000) << c.gri;
  }
}

TEST(Loran, NonsenseGivesNoPosition) {
  EXPECT_FALSE(LoranLookupChain(1234, 'X', 'Y', 0));
  EXPECT_FALSE(LoranLookupChain(9960, 'V', 'X', 0));
  const auto stations = LoranLookupChain(9960, 'W', 'X', 0);
  ASSERT_TRUE(stations);
  EXPECT_FALSE(LoranSolvePosition(*stations, {99999, 10}));
  const auto twice = LoranLookupChain(9960, 'X', 'X', 0);
  ASSERT_TRUE(twice);
  EXPECT_FALSE(LoranSolvePosition(*twice, {26000, 26000}));
  EXPECT_TRUE(std::isfinite(LoranComputeTds(*stations, stations->master).td1));
}

}  // namespace
