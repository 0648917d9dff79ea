#include <gmock/gmock.h>

#include "core/first_settings.h"
#include "core/geo/circle.h"
#include "core/run_length.h"
#include "core/unit_settings.h"

namespace {

std::vector<int> Stored(const tUnitSettings& units) {
  kUnitSettings.Save(units);
  tMemoryStream stream;
  SettingsStore().ReadSetting(4, 0, stream);
  std::vector<int> values(10);
  for (int& value : values) stream.ReadInt16(value);
  return values;
}

TEST(UnitSettings, FirstUnitsFollowTheMaps) {
  SetSettingsStore(nullptr);
  EXPECT_THAT(Stored(kUnitSettings.Load()), testing::ElementsAre(0, 0, 0, 0, 0, 0, 1, 3, 1, 1));
  SetSettingsStore(nullptr);
  BeginWithEuropeanUnits(true);
  const tUnitSettings european = kUnitSettings.Load();
  BeginWithEuropeanUnits(false);
  EXPECT_THAT(Stored(european), testing::ElementsAre(2, 1, 2, 0, 1, 1, 1, 1, 1, 1));
  EXPECT_STREQ(european.Speed().name, "kph");
  EXPECT_EQ(european.Depth().factor, 0.3048);
}

TEST(UnitSettings, MeasuresThereAndBack) {
  tUnitSettings units;
  units.temperature = tTemperatureUnit::Fahrenheit;
  units.pressure = tPressureUnit::Kilopascals;
  units.volume = tVolumeUnit::Liters;
  struct {
    const tMeasure& measure;
    double stored, shown;
    const char* name;
  } const cases[] = {{units.Temperature(), -40, -40, "°F"},
                     {units.Pressure(), 29.92, 101.32, "kPa"},
                     {units.Volume(), 10, 37.85, "L"},
                     {units.FuelFlow(), 2, 7.57, "L/hr"}};
  for (auto& c : cases) {
    EXPECT_NEAR(c.measure.Shown(c.stored), c.shown, 0.01) << c.name;
    EXPECT_NEAR(c.measure.Stored(c.shown), c.stored, 0.01) << c.name;
    EXPECT_STREQ(c.measure.name, c.name);
  }
}

TEST(UnitSettings, DamagedCodesNameTheFirstUnit) {
  SetSettingsStore(nullptr);
  tUnitSettings units;
  units.distance = tDistanceUnit(99);
  units.depth = tDepthUnit(-1);
  Stored(units);
  EXPECT_STREQ(kUnitSettings.Load().Distance().name, "mi");
  EXPECT_STREQ(kUnitSettings.Load().Depth().name, "ft");
}

TEST(RunLength, ThereAndBack) {
  tByteArray longRun(600, 7);
  longRun.push_back(8);
  for (const tByteArray& bytes :
       {tByteArray{}, tByteArray{1}, tByteArray{1, 1}, tByteArray{1, 1, 1, 2, 2},
        tByteArray{5, 5, 5, 5, 6, 7, 7}, longRun}) {
    EXPECT_EQ(DecodeRuns(EncodeRuns(bytes, 1000), 1000), bytes);
  }
  EXPECT_EQ(EncodeRuns(tByteArray{5, 5, 5, 5, 6}, 9), (tByteArray{5, 5, 2, 6}));
  EXPECT_TRUE(EncodeRuns(tByteArray{1, 2, 3}, 2).empty());
  EXPECT_TRUE(DecodeRuns(tByteArray{1, 1, 200}, 100).empty());
}

TEST(Circle, MeetsLines) {
  tPlanePoint points[2];
  const tCircle circle = {{100, 100}, 10};
  EXPECT_EQ(IntersectLineCircle({50, 100}, {60, 100}, circle, points), 2);
  EXPECT_EQ(points[0], (tPlanePoint{110, 100}));
  EXPECT_EQ(points[1], (tPlanePoint{90, 100}));
  EXPECT_EQ(IntersectLineCircle({50, 110}, {60, 110}, circle, points), 1);
  EXPECT_EQ(IntersectLineCircle({50, 111}, {60, 111}, circle, points), 0);
  EXPECT_EQ(IntersectLineCircle({50, 50}, {50, 50}, circle, points), 0);
}

TEST(Circle, MeetsCircles) {
  struct {
    tCircle a, b;
    tCirclesMeet meet;
  } const cases[] = {{{{0, 0}, 10}, {{2, 0}, 3}, tCirclesMeet::SecondInside},
                     {{{0, 0}, 3}, {{2, 0}, 10}, tCirclesMeet::FirstInside},
                     {{{0, 0}, 10}, {{20, 0}, 3}, tCirclesMeet::Apart},
                     {{{0, 0}, 10}, {{13, 0}, 3}, tCirclesMeet::Touch},
                     {{{0, 0}, 5}, {{6, 0}, 5}, tCirclesMeet::Cross},
                     {{{9, 9}, 5}, {{9, 9}, 5}, tCirclesMeet::FirstInside}};
  tPlanePoint points[2];
  for (auto& c : cases) EXPECT_EQ(IntersectCircles(c.a, c.b, points), c.meet);
  IntersectCircles({{0, 0}, 5}, {{6, 0}, 5}, points);
  EXPECT_EQ(points[0], (tPlanePoint{3, 4}));
  EXPECT_EQ(points[1], (tPlanePoint{3, -4}));
}

}  // namespace
