#include <gtest/gtest.h>

#include "bench/task_bench.h"
#include "services/alarm_notes.h"
#include "services/eventgen/log_recorder.h"
#include "services/sensors/automatic_range.h"
#include "services/sensors/depth_alarms.h"
#include "services/sensors/own_sensors.h"
#include "services/sensors/sample_history.h"
#include "services/sensors/sonar_member.h"
#include "userdata/settings/recordings.h"

namespace {

TEST(DepthAlarms, SoundOnceUntilTheDepthIsWellClearOfTheLimit) {
  tDepthAlarms alarms;
  tSonarAlarmSettings settings;
  settings.shallowOn = settings.deepOn = true;
  settings.shallowDepth = 10;
  settings.deepDepth = 100;
  alarms.Set(settings);
  struct {
    tReading depth;
    const char* notes;
  } const cases[] = {{{10, true}, ""},    {{9.5, true}, "+1"}, {{8, true}, ""},
                     {{5, false}, ""},    {{11.9F, true}, ""}, {{12.1F, true}, "-1"},
                     {{101, true}, "+0"}, {{99, true}, ""},    {{97, true}, "-0"},
                     {{9, true}, "+1"}};
  tAlarmNotes notes;
  for (const auto& c : cases) {
    alarms.OnDepth(c.depth);
    EXPECT_EQ(notes.Take(), c.notes) << c.depth.value;
  }
  settings.shallowOn = false;
  alarms.Set(settings);
  EXPECT_EQ(notes.Take(), "-1") << "switched off while it sounds";
}

TEST(DepthAlarms, ComeAgainAfterAMinuteInsideTheirLimit) {
  tDepthAlarms alarms;
  alarms.Set({.shallowOn = true, .shallowDepth = 10});
  bench::Wait(0);  // starts what the notes stand in for
  tAlarmNotes notes;
  const auto after = [&](int ms, float feet) {
    bench::Wait(ms);
    alarms.OnDepth({feet, true});
    return notes.Take();
  };
  EXPECT_EQ(after(0, 9), "+1");
  EXPECT_EQ(after(50000, 11), "");
  EXPECT_EQ(after(5000, 9), "") << "waves";
  EXPECT_EQ(after(55000, 11), "");
  EXPECT_EQ(after(5000, 11), "-1");
  EXPECT_EQ(after(1000, 9), "+1");
  EXPECT_EQ(after(55000, 9), "");
  EXPECT_EQ(after(60000, 3), "-1 +1") << "the sounder was silent, and the boat went on";

  alarms.Set({.shallowOn = true, .shallowDepth = 9.5});
  EXPECT_EQ(notes.Take(), "-1") << "another limit";
  EXPECT_EQ(after(0, 9), "+1");
}

TEST(DepthAlarms, ComeAgainWhenAQuarterOfTheWaterIsGone) {
  tDepthAlarms alarms;
  alarms.Set({.shallowOn = true, .shallowDepth = 10});
  bench::Wait(0);  // starts what the notes stand in for
  const struct {
    int seconds;
    float feet;
    const char* notes;
    const char* what;
  } cases[] = {{0, 9, "+1", "the limit"},   {1, 2, "+1", "one wrong depth"},
               {1, 8, "", "the right one"}, {30, 4, "", "the wrong one still counts"},
               {30, 8, "", "a wave"},       {29, 3, "+1", "a quarter less"},
               {59, 8, "", "another wave"}, {2, 8, "", "calm for a minute"},
               {1, 3, "+1", "half of it"},  {1, 0, "+1", "aground"},
               {1, -1, "", "still"},        {1, 0.5F, "", "and still"}};
  tAlarmNotes notes;
  for (const auto& c : cases) {
    bench::Wait(c.seconds * 1000);
    alarms.OnDepth({c.feet, true});
    EXPECT_EQ(notes.Take(), c.notes) << c.what;
  }
}

TEST(DepthAlarms, ZoneLooksOnlyBetweenItsDepths) {
  tSonarPing ping;
  ping.threshold = 50;
  ping.lowerLimit = 100;
  ping.samples.assign(200, 0);
  ping.samples[60] = 50;  // at 30 feet
  struct {
    float top, bottom;
    bool found;
  } const cases[] = {{20, 40, true},   {30, 30.5, true},  {31, 40, false}, {20, 30, false},
                     {-50, 500, true}, {500, 900, false}, {40, 20, false}};
  for (const auto& c : cases) {
    EXPECT_EQ(HasEchoBetween(ping, c.top, c.bottom), c.found) << c.top << ' ' << c.bottom;
  }
  ping.upperLimit = 50;
  EXPECT_TRUE(HasEchoBetween(ping, 60, 70)) << "a chart that begins below the surface";
  ping.upperLimit = ping.lowerLimit;
  EXPECT_FALSE(HasEchoBetween(ping, 0, 100)) << "a ping without a range";
}

TEST(AutomaticRange, FollowsTheBottomInRoundNumbers) {
  tUnitSettings feet, metres;
  metres.depth = tDepthUnit::Meters;
  const auto lower = [](double range) { return static_cast<float>(range * 1.1070111); };
  struct {
    float upper, lower;
    float depth;
    const tUnitSettings& units;
    double range;  // 0 when the chart stays
  } const cases[] = {
      {0, lower(60), 50, feet, 0},
      {0, lower(60), 58, feet, 100},
      {0, lower(60), 20, feet, 40},
      {20, lower(60), 50, feet, 60},
      {0, lower(20 / 0.3048), 30, metres, 0},
      {0, lower(20 / 0.3048), 64, metres, 30 / 0.3048},
  };
  for (const auto& c : cases) {
    const auto range =
        RangeForBottom({.upperLimit = c.upper, .lowerLimit = c.lower}, c.depth, c.units);
    ASSERT_EQ(range.has_value(), c.range != 0) << c.depth;
    if (!range) continue;
    EXPECT_EQ(range->upperLimit, 0);
    EXPECT_NEAR(range->lowerLimit, lower(c.range), 0.01);
    EXPECT_FALSE(RangeForBottom(*range, c.depth, c.units)) << "and there it stays";
  }
}

std::vector<float> First(const tSampleHistory& history) {
  std::vector<float> values;
  for (const auto& sample : history.Samples()) values.push_back(sample[0]);
  return values;
}

TEST(SampleHistory, KeepsOneSampleForEachPeriodAndGaps) {
  constexpr float kNone = tSampleHistory::kNone;
  tSampleHistory history(1, 6);  // a sample every 10 s
  const auto add = [&](int second, float value, bool isValid = true) {
    history.Add(second * 1000, {tReading{value, isValid}});
  };
  add(100, 1);
  add(105, 2);
  add(112, 3);
  add(145, 4);
  add(155, 5, false);
  EXPECT_EQ(First(history), (std::vector<float>{2, 3, kNone, kNone, 4, kNone}));

  history.Resize(2, 6);
  EXPECT_EQ(First(history), (std::vector<float>{3, kNone, 4}));
  add(100000, 9);
  EXPECT_EQ(First(history), (std::vector<float>{kNone, kNone, kNone, kNone, kNone, 9}));
  EXPECT_EQ(tSampleHistory(0, 100).PeriodMs(), 1);
}

double WaterDistance() {
  tDataIdent ident;
  ident.datatype = kWaterDistanceData;
  return OwnSensors().sonar.values.Find(ident)->value;
}

/** Pages tell speeds and temperatures apart by their modifiers. */
TEST(OwnSensors, OfferWhatPagesAskFor) {
  const tOwnSensors sensors;
  const tDeviceDataIdent waterSpeed(kSpeedData, 1, false);
  EXPECT_EQ(waterSpeed.device.deviceclass, sensors.sonar.ident.deviceclass);
  EXPECT_NE(sensors.sonar.values.Find(waterSpeed.data), nullptr);
  const tDeviceDataIdent secondPlug(kTemperatureData, 11, false);
  EXPECT_EQ(secondPlug.device.deviceclass, sensors.temperature.ident.deviceclass);
  EXPECT_NE(sensors.temperature.values.Find(secondPlug.data), nullptr);
}

/** The unit runs, and its chart keeps its range, so that only the measurements make news. */
class SonarNews : public testing::Test {
 protected:
  SonarNews() {
    bench::Run([] { SaveOfPreset(kSonarRange, {.autoRange = false}); });
  }
};

TEST_F(SonarNews, WarnsOfTheDepthThatItShows) {
  tSonarMember member;
  tAlarmNotes notes;
  member.calibration.keelOffset = -3;
  member.alarms.Set({.shallowOn = true, .shallowDepth = 5, .deepOn = true, .deepDepth = 100});
  const auto measure = [&](float feet) {
    tSonarDepthEvent event;
    event.depth = {feet, true};
    member.OnDepth(event);
    return notes.Take();
  };
  EXPECT_EQ(measure(8.5), "e4");
  EXPECT_EQ(measure(7.5), "+1 e4");
  tDataIdent ident;
  ident.datatype = kDepthData;
  EXPECT_EQ(OwnSensors().sonar.values.Find(ident)->value, 4.5);
  EXPECT_EQ(measure(102.5), "-1 e4");
  EXPECT_EQ(measure(103.5), "+0 e4");
}

TEST_F(SonarNews, WarnsByTheSounderOfTheBoatAndNotByTheWaterThatItPlays) {
  tSonarMember member;
  tAlarmNotes notes;
  const auto measure = [&](const tReading& feet) { member.OnSensor(tWaterSensor::Sounder, feet); };
  const auto shown = [] { return OwnSensors().sonar.values.Reading(DataIdent(kDepthData)); };
  member.alarms.Set({.shallowOn = true, .shallowDepth = 21});
  tSonarDepthEvent played;
  played.depth = played.otherDepth = {27.5F, true};
  member.OnDepth(played);
  measure({3, true});
  EXPECT_EQ(notes.Take(), "e4 +1 e4");
  member.OnDepth(played);
  EXPECT_EQ(shown(), 3);
  kSonarSimulator.Save({{.on = true, .movesBoat = false}});
  member.OnDepth(played);
  EXPECT_EQ(shown(), 3) << "a recording is looked at where the boat is";
  EXPECT_EQ(notes.Take(), "e4 e4");
  kSonarSimulator.Save({});
  measure({});
  member.OnDepth(played);
  EXPECT_EQ(shown(), std::nullopt);
  EXPECT_EQ(OwnSensors().sonar.values.Find(DataIdent(kDepthData))->value, 3)
      << "the last, blinking";
  EXPECT_EQ(notes.Take(), "e4 e4") << "it still sounds";

  kSonarSimulator.Save({{.on = true}});
  member.OnDepth(played);
  EXPECT_EQ(shown(), 27.5) << "who practises has the water that he sees";
  EXPECT_EQ(notes.Take(), "e4") << "but the boat is where her sounder was";
  kSonarSimulator.Save({});
  member.OnDepth(played);
  EXPECT_EQ(shown(), std::nullopt) << "silent meanwhile";
}

TEST_F(SonarNews, WarnsAgainWhenTheBoatIsInShallowWaterToo) {
  tSonarMember member;
  tAlarmNotes notes;
  member.alarms.Set({.shallowOn = true, .shallowDepth = 30});
  tSonarDepthEvent played;
  played.depth = {27.5F, true};
  member.OnDepth(played);
  EXPECT_EQ(notes.Take(), "+1 e4");
  for (const char* heard : {"-1 +1 e4", "e4"}) {
    member.OnSensor(tWaterSensor::Sounder, {3, true});
    EXPECT_EQ(notes.Take(), heard);
  }
}

TEST_F(SonarNews, MakesNothingUpOnABoatUnlessSomebodyPractises) {
  tSonarMember member;
  tAlarmNotes notes;
  member.alarms.Set({.deepOn = true, .deepDepth = 10});
  tSonarDepthEvent played;
  played.depth = {27.5F, true};
  tSonarSpeedEvent sailed;
  sailed.knots = {6, true};
  const auto shown = [&] {
    member.OnDepth(played);
    member.OnWaterSpeed(sailed);
    bench::Wait(360 * 1000);
    const tDataValue depth = *OwnSensors().sonar.values.Find(DataIdent(kDepthData));
    EXPECT_EQ(depth.IsValid(), depth.hasValue) << "and not the last figure, blinking";
    return depth.IsValid();
  };
  EXPECT_TRUE(shown()) << "nobody has told of a boat";
  notes.Take();
  member.ComeAboard();
  EXPECT_EQ(notes.Take(), "-0") << "it was the made-up water's";
  const double miles = member.distance;
  EXPECT_FALSE(shown());
  EXPECT_EQ(notes.Take().find("+0"), std::string::npos);
  kSonarSimulator.Save({{.on = true}});
  EXPECT_TRUE(shown());
  EXPECT_NE(notes.Take().find("+0"), std::string::npos) << "the alarms can be tried";
  kSonarSimulator.Save({});
  EXPECT_FALSE(shown());
  EXPECT_EQ(member.distance, miles) << "the boat has not moved";
}

TEST_F(SonarNews, KeepsNoMadeUpDepthOfARealPlace) {
  tSonarMember member;
  tSonarDepthEvent played;
  played.depth = {27.5F, true};
  member.OnDepth(played);
  EXPECT_EQ(member.DepthOfPlace(false), played.depth);
  EXPECT_FALSE(member.DepthOfPlace(true).isValid);
  member.OnSensor(tWaterSensor::Sounder, {3, true});
  EXPECT_EQ(member.DepthOfPlace(true).value, 3);
  EXPECT_FALSE(member.DepthOfPlace(false).isValid) << "nobody has been there with a sounder";
}

/** What recorders are told beside the pings. */
struct tListeningRecorder : tLogRecorder {
  tListeningRecorder() { LogRecorders().push_back(this); }
  ~tListeningRecorder() override { std::erase(LogRecorders(), this); }
  void SetDepth(const tReading& now) override { feet = now; }
  void SetWaterSpeed(const tReading& now) override { knots = now; }
  void SetTemperatures(const std::array<tReading, 3>& now) override { celsius = now[0]; }
  tReading feet, knots, celsius;
};

TEST_F(SonarNews, RecordsTheDepthThatItShowsBelowTheTransducer) {
  tSonarMember member;
  tListeningRecorder recorder;
  member.calibration.keelOffset = -2;
  tSonarDepthEvent played;
  played.depth = {27.5F, true};
  member.OnDepth(played);
  EXPECT_EQ(recorder.feet, played.depth);
  member.OnSensor(tWaterSensor::Sounder, {4, true});
  member.OnDepth(played);
  EXPECT_EQ(recorder.feet, (tReading{6, true}));
}

TEST_F(SonarNews, HasTheSpeedOfTheBoatsSensorAndNotTheOneThatItPlays) {
  tSonarMember member;
  tListeningRecorder recorder;
  member.calibration.speedPercent = 10;
  tSonarSpeedEvent played;
  played.knots = {3, true};
  const auto shown = [&] {
    member.OnWaterSpeed(played);
    const auto knots = OwnSensors().sonar.values.Reading(DataIdent(kSpeedData, kThroughWater));
    EXPECT_EQ(recorder.knots.isValid, knots.has_value());
    EXPECT_EQ(recorder.knots.value, knots.value_or(recorder.knots.value)) << "as it is shown";
    return knots.value_or(-1);
  };
  EXPECT_NEAR(shown(), 3.3, 1e-6);
  played.isCalibrated = true;
  EXPECT_EQ(shown(), 3) << "recorded as it was shown";
  member.OnSensor(tWaterSensor::SpeedSensor, {20, true});
  EXPECT_EQ(shown(), 20) << "calibrated as it came";
  member.OnSensor(tWaterSensor::SpeedSensor, {});
  EXPECT_EQ(shown(), -1);
  const double miles = member.distance;
  bench::Wait(360 * 1000);
  shown();
  EXPECT_EQ(member.distance, miles) << "the boat lies in the harbour";
}

TEST_F(SonarNews, HasTheTemperatureOfAThermometerThatStandsIn) {
  tSonarMember member;
  tListeningRecorder recorder;
  const auto shown = [&] {
    tSonarTemperatureEvent played;
    played.celsius[0] = {18, true};
    member.OnTemperatures(played);
    return OwnSensors().temperature.values.Reading(DataIdent(kTemperatureData));
  };
  EXPECT_EQ(shown(), 18);
  member.OnSensor(tWaterSensor::Thermometer, {12, true});
  EXPECT_EQ(shown(), 12);
  EXPECT_EQ(member.temperatures.Samples().back()[0], 12) << "in the graph";
  EXPECT_EQ(recorder.celsius.value, 12);
  kSonarSimulator.Save({{.on = true}});
  EXPECT_EQ(shown(), 18) << "who practises has the water that he sees";
  EXPECT_EQ(member.shownTemperatures.Samples().back()[0], 18);
  EXPECT_EQ(member.temperatures.Samples().back()[0], 12) << "which is none of the boat's";
  kSonarSimulator.Save({});
  member.OnSensor(tWaterSensor::Thermometer, {});
  EXPECT_EQ(shown(), std::nullopt);
}

TEST_F(SonarNews, CountsTheDistanceWhileTheSpeedIsKnown) {
  tSonarMember member;
  tAlarmNotes notes;
  member.calibration.speedPercent = 10;
  const auto sail = [&](float knots, bool isValid, int seconds) {
    tSonarSpeedEvent event;
    event.knots = {knots, isValid};
    bench::Wait(seconds * 1000);
    member.OnWaterSpeed(event);
  };
  sail(10, true, 0);
  sail(10, true, 360);
  EXPECT_NEAR(WaterDistance(), 1.1, 1e-6);
  sail(10, false, 360);
  sail(10, true, 360);
  EXPECT_NEAR(WaterDistance(), 1.1, 1e-6) << "nobody knows how fast it went in between";
  sail(10, true, 360);
  EXPECT_NEAR(WaterDistance(), 2.2, 1e-6);
  EXPECT_NEAR(kWaterDistanceLog.Load().nauticalMiles, 2.2, 1e-6);
  member.ResetDistanceLog();
  EXPECT_EQ(WaterDistance(), 0);
  EXPECT_EQ(notes.Take(), "e6 e6 e6 e6 e6");
}

}  // namespace
