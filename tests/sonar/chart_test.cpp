#include <gmock/gmock.h>

#include "bench/window_bench.h"
#include "core/memory_stream.h"
#include "core/unit_settings.h"
#include "graphics/display.h"
#include "sonar/chart/chart_view.h"
#include "sonar/chart/palette_file.h"
#include "sonar/page_settings.h"
#include "sonar/pages/depth_cursor.h"
#include "sonar/presets.h"
#include "sonar/sonar_manager.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/water_sensors.h"

namespace {

using testing::ElementsAre;

std::vector<std::uint8_t> Painted(tSonarColourMap& colours, std::vector<std::uint8_t> samples,
                                  const tColumnLook& look) {
  colours.Paint(samples, look, samples);
  return samples;
}

TEST(ColourMap, RampsBeginAtTheThresholdAndEchoesWithALine) {
  tSonarColourMap gray(tChartMode::Grayscale, 35);
  EXPECT_THAT(
      Painted(gray, {39, 90, 90, 41, 42, 116, 0, 200}, {.threshold = 40, .pixelsPerSample = 0.25}),
      ElementsAre(kWhite, kBlack, kBlack, 188, 189, 252, kWhite, kBlack));
  EXPECT_THAT(Painted(gray, {60}, {.threshold = 45, .beginsAtTop = false}), ElementsAre(204));
  EXPECT_THAT(Painted(gray, {60}, {.threshold = 46, .beginsAtTop = false}), ElementsAre(199));
  gray.Install();
  EXPECT_EQ(tDisplay::PaletteRgb(252), (tRgb{191, 191, 191}));
}

TEST(ColourMap, RegionsHaveTheirOwnColours) {
  tSonarColourMap tracking(tChartMode::BottomTracking, 35);
  tColumnLook look{.threshold = 1, .surfaceEnd = 1, .bottom = 3, .beginsAtTop = false};
  EXPECT_THAT(Painted(tracking, {255, 255, 255, 255, 0}, look),
              ElementsAre(203, 252, 252, 219, kBlack));
  look.blanksWater = true;
  EXPECT_THAT(Painted(tracking, {255, 255, 255}, look), testing::Each(kWhite));
}

TEST(ColourMap, AWhiteGroundTurnsBlackAtNightAndNoEchoDrownsInIt) {
  tDisplay::SetMode(kNightMode);
  for (const tChartMode mode : {tChartMode::Grayscale, tChartMode::WhiteBackground}) {
    tSonarColourMap colours(mode);
    colours.Install();
    const auto shown =
        Painted(colours, {0, 40, 40, 40}, {.threshold = 40, .pixelsPerSample = 0.25});
    EXPECT_EQ(tDisplay::PalettePixel(shown[0]), 0);
    for (const int echo : {1, 3}) EXPECT_GE(UnpackRgb(tDisplay::PalettePixel(shown[echo])).red, 40);
  }
  tDisplay::SetMode(kDayMode);
}

TEST(PaletteFile, IsReadOrRefusedWhole) {
  tMemoryStream file;
  file.WriteInt16(2).WriteInt16(0).WriteInt16(0);
  for (const int word : {0, 4, 0, 0, 2, 0}) file.WriteInt16(word);  // stops, widths
  for (const int colour : {0, 0, 0, 0, 0xFFFFFF, 0}) file.WriteInt32(colour);
  for (const auto& [position, colour] :
       {std::pair(10, 0x000064), {3000, 0}, {5, 0}, {110, 0xC80000}}) {
    file.WriteInt16(position).WriteInt32(colour);
  }
  tByteArray bytes(file.Bytes().begin(), file.Bytes().end());

  const tSonarPalette palette = ReadPaletteFile(bytes).value().palettes.regions[kWaterRegion];
  EXPECT_EQ(palette.lineWidth, 8);
  EXPECT_EQ(palette.backgroundIndex, kWhite);
  EXPECT_EQ(palette.colours[0], (tRgb{100, 0, 0}));
  EXPECT_EQ(palette.colours[60], (tRgb{50, 0, 100}));
  EXPECT_EQ(palette.colours[255], (tRgb{0, 0, 200}));

  EXPECT_FALSE(ReadPaletteFile(std::span(bytes).first(bytes.size() - 1)));
  bytes[0] = 1;
  EXPECT_FALSE(ReadPaletteFile(bytes));
}

TEST(ZoomWindows, StayWithinEachOther) {
  tSonarChartViewState view;
  EXPECT_FALSE(view.Scroll(0, 10));
  EXPECT_FALSE(view.Scroll(2, -10));
  EXPECT_TRUE(view.Scroll(2, 5000));
  EXPECT_THAT(view.zoomOffset, ElementsAre(0, 542, 1626));
  EXPECT_TRUE(view.Scroll(1, -400));
  EXPECT_THAT(view.zoomOffset, ElementsAre(0, 142, 826));

  view.FollowBottom(0.5, 108);
  EXPECT_THAT(view.zoomOffset, ElementsAre(0, 118, 660));
  view.FollowBottom(0.502, 108);
  EXPECT_THAT(view.zoomOffset, ElementsAre(0, 118, 660));
}

class ChartView : public testing::Test {
 protected:
  ChartView() {
    tDataStorageProxy::SetStore(nullptr);
    SetRange(10, 50);  // clears the chart
    SetRange(0, 100);
    Sonar().ReloadGainLevels();
  }

  void SetRange(float upper, float lower) {
    span = {upper, lower};
    SaveOfPreset(kSonarRange, {.upperLimit = upper, .lowerLimit = lower});
    Sonar().ReloadSettings();
    Ping(0);  // is left out
  }

  void Ping(float feet, int times = 1) {
    tEchoes echoes;
    const std::uint8_t ground[] = {200};
    PlaceSamples(ground, {feet, feet + 5}, echoes, span);
    for (int i = 0; i < times; ++i) Sonar().ProcessPing(echoes, tKnownOfPing{{feet, true}});
  }

  /** In each column from left to right, one row for a foot of 100; -1 without any echo. */
  std::vector<int> FirstEchoRows(tSonarChartView& chart) {
    constexpr tRect kPlace{0, 0, 5, 99};
    chart.Draw(*bench.canvas, kPlace, {.pingRows = 100});
    std::vector<int> rows(kPlace.Width(), -1);
    for (int y = kPlace.bottom; y >= 0; --y) {
      for (int x = 0; x <= kPlace.right; ++x) {
        if (bench.Picture().Row(y)[x] != tDisplay::PalettePixel(kWhite)) rows[x] = y;
      }
    }
    return rows;
  }

  tWindowBench bench;
  tSonarChartView view;
  tDepthSpan span;
};

TEST_F(ChartView, ScrollsToTheLeftAsANewViewWouldShowIt) {
  Ping(10);
  Ping(20);
  EXPECT_THAT(FirstEchoRows(view), ElementsAre(-1, -1, -1, -1, 10, 20));
  for (int i = 0; i < 20; ++i) {
    Ping(static_cast<float>(30 + i), i % 8 + 1);
    tSonarChartView fresh;
    const std::vector<int> scrolled = FirstEchoRows(view);
    ASSERT_EQ(scrolled, FirstEchoRows(fresh));
    ASSERT_EQ(scrolled.back(), 30 + i);
  }
}

TEST_F(ChartView, LosesNoEchoThatIsThinnerThanARow) {
  for (const int place : {0, 5, 11, 13, 18, 23}) {
    tEchoes echoes{};
    echoes[40 * kPingSamples / 100 + place] = 200;
    Sonar().ProcessPing(echoes, tKnownOfPing{});
  }
  EXPECT_THAT(FirstEchoRows(view), testing::Each(40));
}

TEST_F(ChartView, ASlowChartMarksEveryFish) {
  Ping(90, 50);  // until the bottom is known
  SaveOfPreset(kSonarRange, {.chartSpeed = 0, .lowerLimit = 100});
  Sonar().ReloadSettings();
  for (int i = 0; i < 90; ++i) {
    tEchoes echoes{};
    std::fill_n(echoes.begin() + 2160, 120, 200);
    if (i % 10 < 6) std::fill_n(echoes.begin() + 1000, 20, 200);
    Sonar().ProcessPing(echoes, tKnownOfPing{{90, true}});
  }
  EXPECT_EQ(Sonar().Look(k200kHz).channel.history.Fish().size(), 9);
}

TEST_F(ChartView, AWaypointHasTheDepthThatTheCursorShows) {
  kUnitSettings.Save({.depth = tDepthUnit::Meters});
  kSonarCalibration.Save({.keelOffset = -3});
  const tDepthScale scale = tDepthScale::Of({.upperLimit = 0, .lowerLimit = 100});
  EXPECT_NEAR(scale.Shown(43), 12.19, 0.01) << "43 ft below the transducer are 40 below the keel";

  Sonar().SetPosition(tMercatorPoint(tLatLon::Degrees(41, -71)));
  Ping(43);
  ASSERT_EQ(MarkWaypointAtColumn(k200kHz, 0, scale, scale.Shown(43)), kStored);
  const tDataStorageProxy store;
  EXPECT_NEAR(store->GetWaypoint(0)->depth, 40, 0.01);
  EXPECT_NEAR(Sonar().Look(k200kHz).channel.history.Waypoints().back().depth, 43, 0.01);
  kSonarCalibration.Save({});
  kUnitSettings.Save({});
}

TEST_F(ChartView, ColumnsKeepTheirDepthsWhenTheRangeChanges) {
  Ping(20, 3);
  Ping(80);
  SetRange(0, 50);
  Ping(20);
  EXPECT_THAT(FirstEchoRows(view), ElementsAre(-1, 40, 40, 40, -1, 40));
  SetRange(0, 200);
  Ping(20);
  EXPECT_THAT(FirstEchoRows(view), ElementsAre(10, 10, 10, 40, 10, 10));
  SetRange(10, 110);
  Ping(20);
  EXPECT_THAT(FirstEchoRows(view), ElementsAre(-1, -1, -1, -1, -1, 10));
}

}  // namespace
