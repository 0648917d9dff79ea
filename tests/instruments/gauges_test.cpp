#include <gmock/gmock.h>

#include <climits>

#include "bench/window_bench.h"
#include "core/text/xml_fields.h"
#include "graphics/display.h"
#include "instruments/gauges/dial_defaults.h"
#include "instruments/gauges/dial_gauge.h"
#include "instruments/gauges/dial_scale.h"
#include "instruments/gauges/dial_xml.h"
#include "instruments/gauges/slider_gauge.h"
#include "instruments/pages/temperature_axis.h"
#include "services/eventgen/event_generator.h"
#include "userdata/data_type.h"

namespace {

using testing::ElementsAre;

tDialInfo Defaults(int dataType) {
  tDialInfo info;
  SetDialDefaults(DataIdent(dataType), false, {}, info);
  return info;
}

std::string Labels(const tDialInfo& info) {
  std::string all;
  for (const tDialTick& tick : tDialScale(info).Ticks()) {
    if (tick.isMajor) all += tick.label.ToUtf8() + "|";
  }
  return all;
}

tDialInfo Read(const std::string& elements, tDialInfo info = {}) {
  const std::string file = "<?xml version=\"1.0\"?>\n" + elements;
  tDialMeasures measures;
  ReadDialDefinition({reinterpret_cast<const std::uint8_t*>(file.data()), file.size()}, info,
                     measures);
  return info;
}

TEST(DialScale, RunsEitherWayRound) {
  const struct {
    int start, end, anticlockwise;
    double sweep, middle;
    bool hasTop;
  } cases[] = {{230, 130, 0, 260, 360, true}, {230, 130, 1, 100, 180, false},
               {90, 270, 0, 180, 180, false}, {90, 270, 1, 180, 0, true},
               {0, 360, 0, 360, 180, true},   {40, 40, 0, 0, 40, false}};
  for (const auto& c : cases) {
    tDialInfo info;
    info.startAngle = c.start;
    info.endAngle = c.end;
    info.needledir = c.anticlockwise;
    const tDialScale scale(info);
    EXPECT_EQ(std::tuple(scale.Sweep(), scale.AngleOf(50), scale.IsAngleInRange(0)),
              std::tuple(c.sweep, c.middle, c.hasTop));
  }
}

TEST(DialScale, LabelsFollowTheKind) {
  EXPECT_EQ(Labels(Defaults(kEngineRpmData)), "0|1|2|3|4|5|6|");
  EXPECT_EQ(Labels(Defaults(kFuelRemainingData)), "E||||F|");
  EXPECT_EQ(Labels(Defaults(kPitchData)), "-45|-30|-15|0|15|30|45|");
  EXPECT_EQ(Labels(Defaults(kLocalTimeData)), "|1|2|3|4|5|6|7|8|9|10|11|12|");
  EXPECT_EQ(Labels(Defaults(kWindDirectionData)), "0|45|90|135|180|225|270|315||");
  tDialInfo wind = Defaults(kWindDirectionData);
  wind.minValue = 10;
  EXPECT_EQ(Labels(wind), "45|90|135|180|225|270|315|360|");
  tDialInfo engine = Defaults(kEngineRpmData);
  engine.minValue = 500;
  EXPECT_EQ(Labels(engine), "1|2|3|4|5|6|");
  engine.majorStep = 1500;
  EXPECT_EQ(Labels(engine), "1.5|3|4.5|6|");
  tDialInfo compass = Defaults(kHeadingData);
  compass.tickstyle = tTickStyle::CompassPoints;
  EXPECT_EQ(Labels(compass), "N||E||S||W|||");
}

TEST(DialScale, HasFewTicksWhateverAFileSays) {
  const int cases[][4] = {{-2000000000, 100, 1, 0}, {INT_MIN, INT_MAX, -5, -1}, {0, 100, 0, 0}};
  for (const auto& [min, max, minor, major] : cases) {
    tDialInfo info;
    std::tie(info.minValue, info.maxValue, info.minorStep, info.majorStep) =
        std::tie(min, max, minor, major);
    EXPECT_THAT(tDialScale(info).Ticks().size(),
                testing::AllOf(testing::Gt(100), testing::Le(401)));
  }
}

TEST(DialXml, GivesBackWhatWasWritten) {
  tDialInfo info = Defaults(kSupplyVoltageData);
  info.dialtext = "<A> & B";
  info.imagename = "Depth";  // a word of the screens, and no less a file's name
  info.showbezel = false;
  info.needledir = 3;
  std::string text;
  tXmlWriter xml(text);
  WriteDialInfoXml(info, xml);
  EXPECT_EQ(Read(text, Defaults(kSupplyVoltageData)), info);
}

TEST(DialXml, TakesOnlyWhatIsSound) {
  const tDialInfo info = Read(
      "<dialinfo><showbezel>FALSE</showbezel><showunits>no</showunits><anglerange>45</anglerange>"
      "<tickstyle>5</tickstyle><transparency>101</transparency></dialinfo>");
  tDialInfo expected;
  expected.showbezel = false;
  expected.startAngle = expected.endAngle = 0;
  EXPECT_EQ(info, expected);
  EXPECT_EQ(Read("<dialinfo><colorscheme>2</colorscheme><dialt"), tDialInfo());
}

class Dial : public testing::Test {
 protected:
  /** On a green ground, 200 pixels square. */
  void Paint(double value, bool isValid = true) {
    bench.Picture().Fill(kGround);
    bench.canvas->SetClipRect(0, 0, 799, 599);
    dial.SetDialInfo(info, {200, 200});
    dial.SetValue(value);
    dial.Paint(*bench.canvas, {0, 0}, isValid);
  }
  tPixel At(int x, int y) const { return bench.Picture().Row(y)[x]; }
  bool PointsUp() const { return At(100, 80) == tDisplay::LogicalPixel(kColourCourse); }

  static constexpr tPixel kGround = PackRgb({0, 200, 0});
  tWindowBench bench;
  tDialInfo info;
  tDialGauge dial;
};

TEST_F(Dial, StopsAtTheEndOfItsScale) {
  info.startAngle = 180;
  info.endAngle = 0;
  for (const double value : {50, 100, 120, -20}) {
    Paint(value);
    EXPECT_EQ(PointsUp(), value >= 100) << value;
  }
}

TEST_F(Dial, BlinksWithAStaleValue) {
  Paint(50, false);
  const bool first = PointsUp();
  EventGenerator().listeners.Tell(kGpsSecondEvent);
  Paint(50, false);
  EXPECT_NE(PointsUp(), first);
}

TEST_F(Dial, HasASoftRimAndMayLetThePageThrough) {
  info.transparency = 100;
  Paint(0);
  EXPECT_THAT((std::array{At(2, 2), At(110, 90)}), ElementsAre(kGround, kGround));
  int soft = 0;
  for (int x = 80; x < 120; ++x) soft += At(x, 1) != kGround && At(x, 1) != 0;
  EXPECT_GT(soft, 4);
}

TEST_F(Dial, TurnsDarkAtNight) {
  Paint(0);
  tDisplay::SetMode(kNightMode);
  Paint(0);
  EXPECT_EQ(At(110, 90), tDisplay::LogicalPixel(kColourPage));
  tDisplay::SetMode(kDayMode);
}

TEST_F(Dial, MovesALongCaptionFromBetweenItsFigures) {
  info = Defaults(kHeadingData);
  const auto rowOf = [&](const char* caption) {
    info.dialtext = caption;
    return tDialDesign(info, {175, 175}, 21).lines.at(0).middle.y;
  };
  EXPECT_LT(rowOf("Kurs/Grund"), rowOf("COG"));
}

TEST(Slider, FillsAndTakesTheColourOfItsZone) {
  tDialInfo info;
  info.maxValue = 200;
  info.zones[kLowerMinorZone] = {true, 10, 20};
  info.zones[kLowerMajorZone] = {true, 15, 30};
  info.zones[kUpperMajorZone] = {true, 180, 200};
  tSliderGauge slider;
  slider.SetUp(info, {43, 100}, "");
  const struct {
    double value;
    int percent, colour;
  } cases[] = {{-5, 0, kColourInk},
               {12.5, 6, kColourHintGround},
               {17, 8, kColourCourse},
               {50, 25, kColourInk},
               {1e300, 100, kColourCourse}};
  for (const auto& [value, percent, colour] : cases) {
    slider.SetValue(value, "");
    EXPECT_EQ(std::pair(slider.Percent(), slider.BarColour()), std::pair(percent, colour)) << value;
  }
}

TEST(TemperatureAxis, IsTwoRoundStepsAroundTheReadings) {
  const double cases[][4] = {{14.3, 15.1, 14, 16}, {14.4, 14.6, 14, 15}, {-3, 41, -50, 50}};
  for (const auto& [coldest, warmest, lower, upper] : cases) {
    const auto axis = tTemperatureAxis::Around(coldest, warmest);
    EXPECT_EQ(std::pair(axis.lower, axis.upper), std::pair(lower, upper));
  }
  EXPECT_TRUE(tTemperatureAxis::Around(60, 1200).isTooHigh);
}

}  // namespace
