// SONAR_LOG_SECONDS=3600 records and plays for an hour in place of half a minute.
// SONAR_PICTURES=FOLDER keeps a picture of each page in each of its looks.

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "bench/factory_files.h"
#include "bench/picture_file.h"
#include "bench/project_file.h"
#include "bench/serial_cable.h"
#include "bench/sound_recorder.h"
#include "bench/task_bench.h"
#include "core/memory_stream.h"
#include "graphics/display.h"
#include "graphics/draw_state.h"
#include "graphics/graphics.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "kernel/host/device_keys.h"
#include "kernel/host/frame_buffer.h"
#include "kernel/host/serial_ports.h"
#include "kernel/start.h"
#include "nav/present.h"
#include "nav/serial/serial_settings.h"
#include "recordings/log_path.h"
#include "services/alarms/alarm_id.h"
#include "services/alarms/alarm_manager.h"
#include "services/sensors/own_sensors.h"
#include "services/sensors/sonar_member.h"
#include "sonar/chart/palette_file.h"
#include "sonar/logs/sonar_log_recorder.h"
#include "sonar/page_settings.h"
#include "sonar/player/log_reader.h"
#include "sonar/presets.h"
#include "sonar/sonar_manager.h"
#include "storage/devices/card_access.h"
#include "storage/flash_proxy.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/gps_receiver.h"

namespace {

const std::filesystem::path kFolder = bench::UnitFolder();
const std::string kCard = kFolder / "card.img";

/** Hears what the recorders hear. Depths in hundredths of a foot. */
struct tSpy : tLogRecorder {
  void SetDepth(const tReading& feet) override {
    told.push_back(static_cast<int>(feet.value * 100.0));
  }
  void SetPosition(const tMercatorPoint& at, double, double, bool, double) override { fix = at; }
  void WritePing(const tSonarPing&) override {
    if (!SonarLogRecorder().IsRecording()) return fix.reset();
    logged.push_back(told.back());
    if (fix) positions.push_back(*std::exchange(fix, std::nullopt));
  }

  std::int64_t BytesPerSecond(int drive) override { return drive == 0 ? others : 0; }

  std::int64_t others = 0;
  std::vector<int> told, logged;
  std::optional<tMercatorPoint> fix;
  std::vector<tMercatorPoint> positions;
} spy;

tSerialCable& Plug() {
  static auto& cable = *new tSerialCable;
  return cable;
}

auto Ask(const auto& question) {
  decltype(question()) answer;
  bench::Run([&] { answer = question(); });
  return answer;
}

void Press(std::initializer_list<tDeviceKey> keys) {
  for (const tDeviceKey key : keys) {
    for (const tKeyMove move : {tKeyMove::Down, tKeyMove::Up}) {
      MoveDeviceKey(key, move);
      bench::Wait(50);
    }
  }
}

class SonarInUnit : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    SetProgramPath(kFolder / "Mareva-10D");
    bench::Boot(TaskTable(), [] {
      tSerialPorts::SetLineSource([](int port) { return port == 1 ? Plug().Plug() : nullptr; });
      PrepareUnit();
      LogRecorders().push_back(&spy);
    });
    bench::Wait(2000);
    Press({tDeviceKey::Exit, tDeviceKey::Exit});  // language, disclaimer
  }

  void TearDown() override {
    bench::Run([] {
      SonarLogRecorder().Stop();
      kSonarSimulator.Save({});
      kGpsSimulator.Save({});
      kSonarAlarmSettings.Save({});
      ResetPreset();
    });
    PullCard();
  }

  static void PullCard() {
    std::filesystem::remove(kCard);
    bench::Wait(3000);
    Alarms();
  }

  static void InsertCard(int kilobytes) {
    const std::string make =
        "PATH=$PATH:/usr/sbin mkfs.fat -C " + kCard + " " + std::to_string(kilobytes);
    ASSERT_EQ(std::system((make + " >/dev/null").c_str()), 0);
    bench::Wait(3000);
    Alarms();
  }

  /** Acknowledges them. */
  static std::vector<int> Alarms() {
    std::vector<int> ids;
    bench::Run([&] {
      for (; AlarmManager().Top(); AlarmManager().AcknowledgeTop())
        ids.push_back(AlarmManager().Top()->id);
    });
    return ids;
  }

  static void Record(const tString& name, std::int16_t size = 2450) {
    bench::Run([&] {
      kSonarLogSettings.Save(
          {.on = true, .file = LogPathOf(kSonarLog, 0, name), .blockSize = size});
      spy = {};
    });
  }

  static tFileInfo Listed(const tString& name) {
    return Ask([&] {
      const tFlashProxy flash;
      for (int i = 0; i < flash.GetFileCount(); ++i) {
        if (flash.GetFileInfo(i).name == name) return flash.GetFileInfo(i);
      }
      return tFileInfo();
    });
  }

  static void Play(const tString& name, bool movesBoat = false) {
    const std::int32_t file = Listed(name).fileId;
    ASSERT_NE(file, tFileInfo::kNoFile);
    bench::Run([&] {
      kSonarSimulator.Save({{true, file, movesBoat}});
      spy.told.clear();
    });
  }

  static std::vector<int> ReadOnPc(const std::string& name) {
    const std::string depths = kFolder / "depths.txt";
    const std::string read = "mtype -i " + kCard + " '::Sonar/" + name + "' | " +
                             bench::ProjectFile("tests/sonar/unit/read_log") + " >" + depths;
    EXPECT_EQ(std::system(read.c_str()), 0);
    std::ifstream file(depths);
    return {std::istream_iterator<int>(file), {}};
  }
};

TEST_F(SonarInUnit, IsAliveWithNothingSwitchedOn) {
  Plug().TakeReceived();
  bench::Run([] {
    tSerialPortSettings ports = kSerialPortSettings.Load();
    ports.port1.nmeaOut = true;
    kSerialPortSettings.Save(ports);
  });
  bench::Wait(5000);
  EXPECT_NEAR(SonarMember().depth.value, 37, 2);
  EXPECT_FLOAT_EQ(LoadOfPreset(kSonarRange).lowerLimit, RequestedLowerLimit(0, 60));
  EXPECT_FALSE(kGpsSimulator.Load().simulating);
  EXPECT_THAT(Plug().TakeReceived(), testing::Not(testing::HasSubstr("$SD")))
      << "nobody on board shall take this for the sea";

  bench::Run([] { kSonarAlarmSettings.Save({.shallowOn = true, .shallowDepth = 60}); });
  bench::Wait(500);
  EXPECT_THAT(Alarms(), testing::ElementsAre(kShallowAlarm));
}

TEST_F(SonarInUnit, ChirpsForASingleFish) {
  tSoundRecorder ears;
  const auto isHeard = [&] {
    for (int ms = 0; ms < 20000; ms += 50) {
      bench::Wait(50);
      if (Ask([&] { return ears.MsLeft() > 0; })) return true;
    }
    return false;
  };
  EXPECT_FALSE(isHeard());
  bench::Run([] { kSonarAlarmSettings.Save({.fishOn = true}); });
  EXPECT_TRUE(isHeard());
}

TEST_F(SonarInUnit, WarnsWhileTheChartStandsStill) {
  bench::Run([] { ChangeOfPreset(kSonarRange, [](auto& range) { range.sonarOn = false; }); });
  bench::Wait(500);
  const auto newest = [] { return Sonar().Look(k200kHz).channel.history.Newest(); };
  const tColumnNumber last = Ask(newest);
  bench::Run([] { kSonarAlarmSettings.Save({.shallowOn = true, .shallowDepth = 60}); });
  bench::Wait(5000);
  EXPECT_TRUE(SonarMember().depth.isValid);
  EXPECT_THAT(Alarms(), testing::ElementsAre(kShallowAlarm));
  EXPECT_EQ(Ask(newest), last);
}

TEST_F(SonarInUnit, BothFrequenciesPingInTurnAtEverySpeed) {
  const auto columns = [](tFrequency frequency) {
    return Ask([&] { return Sonar().Look(frequency).channel.history.Newest(); });
  };
  for (const float speed : {0.0F, 0.5F}) {
    bench::Run([&] {
      Sonar().SetAlternate(true);
      ChangeOfPreset(kSonarRange, [&](auto& range) { range.pingSpeed = speed; });
    });
    const tColumnNumber low = columns(k50kHz), high = columns(k200kHz);
    bench::Wait(7000);
    EXPECT_NEAR(columns(k50kHz) - low, speed == 0 ? 50 : 70, 3);
    EXPECT_NEAR(columns(k200kHz) - high, speed == 0 ? 50 : 70, 3);
  }
  bench::Run([] { Sonar().SetAlternate(false); });
}

TEST_F(SonarInUnit, ALogGivesBackItsDepthsAndPositions) {
  const char* wanted = std::getenv("SONAR_LOG_SECONDS");
  const int seconds = wanted ? std::atoi(wanted) : 30;
  InsertCard(8192 + 40 * seconds);
  Play("Demo Sonar Chart.blg", true);
  Record("Trip");
  bench::Wait(seconds * 1000);
  Record("Trip");  // in place of the longer one
  bench::Wait((seconds - 1) * 1000);
  bench::Run([] { SonarLogRecorder().Stop(); });
  const tSpy recorded = spy;
  EXPECT_NEAR(recorded.logged.size(), (seconds - 1) * 1000 / 70, 2 + seconds / 100);
  EXPECT_NEAR(PresentNow().nav.fix.latitude * kDegreesPerRadian, 41.40, 0.005);
  EXPECT_EQ(ReadOnPc("Trip.slg"), recorded.logged);

  Play("Trip.slg");
  std::vector<tMercatorPoint> positions;
  for (std::int64_t heardMs = SonarMember().logMs; spy.told.size() < recorded.logged.size();) {
    bench::Wait(50);
    if (std::exchange(heardMs, SonarMember().logMs) != SonarMember().logMs) {
      positions.emplace_back(SonarMember().log.position);
    }
  }
  EXPECT_EQ(spy.told, recorded.logged);
  EXPECT_GT(std::ssize(positions), seconds / 2);
  EXPECT_TRUE(positions == recorded.positions);
  EXPECT_NEAR(SonarMember().log.knots, 3.4, 0.3);

  PullCard();
  EXPECT_FALSE(kSonarSimulator.Load().on);
  EXPECT_TRUE(SonarMember().depth.isValid) << "the unit's own chart is back";
}

TEST_F(SonarInUnit, ALogWithoutADepthShowsNoneOfTheWaterBefore) {
  InsertCard(4096);
  SonarMember().ComeAboard();
  Record("Bare");
  bench::Wait(3000);
  bench::Run([] { SonarLogRecorder().Stop(); });
  Play("Bare.slg");
  bench::Wait(3000);
  EXPECT_FALSE(Ask([] { return OwnSensors().sonar.values.Find(DataIdent(kDepthData))->hasValue; }));
  SonarMember().ForgetSensors();
}

TEST_F(SonarInUnit, ACardThatFillsUpWarnsAndKeepsItsLog) {
  InsertCard(1440);
  bench::Run([] { ChangeOfPreset(kSonarRange, [](auto& range) { range.chartSpeed = 0; }); });
  bench::Run([] { ChangeOfPreset(kSonarRange, [](auto& range) { range.pingSpeed = -0.5; }); });
  Record("Full");
  std::vector<int> alarms;
  int seconds = 0;
  for (; kSonarLogSettings.Load().on; seconds += 5) {
    ASSERT_LT(seconds, 600);
    bench::Wait(5000);
    std::ranges::copy(Alarms(), std::back_inserter(alarms));
  }
  EXPECT_THAT(alarms,
              testing::ElementsAre(kLogTenMinutesAlarm, kLogFiveMinutesAlarm, kCardFullAlarm));
  EXPECT_GT(Listed("Full.slg").size, 1400000);

  const std::vector<int> logged(spy.logged.begin(), spy.logged.begin() + 50);
  Play("Full.slg");
  while (spy.told.size() < logged.size()) bench::Wait(50);
  EXPECT_EQ(spy.told, logged);
}

TEST_F(SonarInUnit, APulledCardKeepsWhatWasCommitted) {
  InsertCard(8192);
  Record("Cut", 500);
  bench::Wait(3000);
  const std::vector<int> committed = Ask([] {
    SonarLogRecorder().Flush();
    return spy.logged;
  });
  bench::Wait(2000);
  std::filesystem::rename(kCard, kCard + ".out");
  for (int ms = 0; ms < 3000; ms += 100) {
    bench::Wait(100);
    EXPECT_GT(Ask([] { return SonarLogRecorder().SecondsLeft(); }), 600) << "it is not full";
  }
  EXPECT_FALSE(kSonarLogSettings.Load().on);
  EXPECT_THAT(Alarms(), testing::Each(kCardRemovedAlarm));
  std::filesystem::rename(kCard + ".out", kCard);
  EXPECT_EQ(ReadOnPc("Cut.slg"), committed);
}

TEST_F(SonarInUnit, ALogOfAZoomedChartHasItsBottomWhereItIs) {
  InsertCard(4096);
  bench::Run([] {
    ChangeOfPreset(kSonarRange, [](auto& range) {
      range.autoRange = false;
      range.upperLimit = 20;
      range.lowerLimit = 60;
    });
  });
  bench::Wait(1000);
  Record("Zoomed");
  bench::Wait(3000);
  bench::Run([] { SonarLogRecorder().Stop(); });
  const std::int32_t file = Listed("Zoomed.slg").fileId;
  const auto ping = Ask([&] {
    tSonarLogReader log;
    log.Open(file);
    return log.Next();
  });
  ASSERT_TRUE(ping && ping->depth.isValid);
  EXPECT_EQ(ping->span.upper, 20);
  EXPECT_NEAR(ping->bottomTop.value_or(0), ping->depth.value, 1);
}

TEST_F(SonarInUnit, LogsOnOneCardShareItsRoom) {
  InsertCard(8192);
  Record("Shared");
  const auto secondsLeft = [] { return Ask([] { return SonarLogRecorder().SecondsLeft(); }); };
  const int alone = secondsLeft();
  spy.others = Ask([] { return SonarLogRecorder().BytesPerSecond(0); });
  EXPECT_GT(alone, 60);
  EXPECT_NEAR(secondsLeft(), alone / 2, 2);
}

TEST_F(SonarInUnit, ALongLogGoesOnInTheNextFile) {
  InsertCard(8192);
  struct tShortLogs : tBlockRecorder {
    tShortLogs() : tBlockRecorder(20000) {}
    using tBlockRecorder::Write;
    std::int64_t OwnBytesPerSecond() const override { return 1; }
    tByteArray Header() override { return tSonarLogHeader::For(2450).Encode(); }
    void SaveState(bool on, const tString& path) override { Record(on, path); }
  };
  bench::Run([] {
    tShortLogs logs;
    logs.SaveState(true, "A:\\Sonar\\Day.slg");
    for (int i = 1; i <= 18; ++i) {
      logs.Write(EncodePing(tSonarLogHeader::For(2450),
                            {.span = {0, 60}, .depth = {static_cast<float>(i), true}, .ms = 0},
                            tEchoes()));
    }
  });
  EXPECT_EQ(ReadOnPc("Day.slg").at(7), 800);
  EXPECT_EQ(ReadOnPc("Day[[]0].slg").at(0), 900);
  EXPECT_THAT(ReadOnPc("Day[[]1].slg"), testing::ElementsAre(1700, 1800));
}

constexpr int kBelowShell = 20;  // which holds a page until it has read its mail

/** On a task. */
std::vector<tPixel> Picture(const std::string& name, const tWindowKey& key,
                            const tRect& place = {0, 0, 799, 599}) {
  const auto canvas = MakeRef<tCanvas>();
  canvas->Attach(tGraphics::CreateSurface({800, 600}));
  const tWindowHandle page = MakeWindow({.key = key, .place = place, .canvas = canvas});
  page->SendCode(kOpenWindow);
  page->SendCode(kShowInFront);
  const tPixmap& picture = tDrawState::Of(canvas->GetSurface())->pixmap;
  if (const char* folder = std::getenv("SONAR_PICTURES")) {
    WritePng(folder + ("/" + name + ".png"), picture.pixels, 800, 600, picture.stride);
  }
  return {picture.Row(0), picture.Row(600)};
}

TEST_F(SonarInUnit, EachSettingOfThePagesShows) {
  bench::Run([] { Sonar().SetAlternate(true); });
  bench::Wait(30000);
  bench::Run([] { Sonar().SetAlternate(false); });
  bench::Wait(50000);
  bench::Run(
      [] {
        std::set<std::vector<tPixel>> seen;
        const auto look = [&](const std::string& name, const tWindowKey& key = kSonarChartPage) {
          EXPECT_TRUE(seen.insert(Picture(name, key)).second) << name;
        };
        for (const int mode : {0, 1, 2, 4, 5, 7, 3}) {
          const auto colours = static_cast<tChartMode>(mode);
          SaveOfPreset(kSonarChartModes, {{colours, colours, tChartMode::IceView}});
          look("chart" + std::to_string(mode));
          look("flasher" + std::to_string(mode), kFlasherPage);
        }
        look("split", kSplitZoomSonarPage);
        look("both", kDualFrequencySonarPage);
        look("flashers", kDualFlasherPage);
        kFlasherOptions.Save({.magnifiesBottom = true});
        look("magnified", kFlasherPage);
        kFlasherOptions.Save({});
        kPageLayoutSettings.Save({.iceLayout = true});
        look("ice", kFlasherPage);
        kPageLayoutSettings.Save({});

        Sonar().AdjustGain(kChartDisplay, k200kHz, -20);
        look("sensitivity");
        Sonar().AdjustGain(kChartDisplay, k200kHz, 20);
        SaveOfPreset(kSonarGrayline200kHz, {{25}});
        look("colorline");
        SaveOfPreset(kSonarFeatures, {});
        look("fish");
        kSonarTestOptions.Save({.noBlanking = true, .showsParameters = true});
        look("parameters");
        kSonarTestOptions.Save({});
        kSonarChartViewState.Save(
            {.zoomLevel = 2, .cursorOn = true, .cursorRow = 200, .cursorColumn = 300});
        look("cursor");

        // The user may drag the edge between two pages as far as he likes.
        for (const tWindowKey& key :
             {kSonarChartPage, kSplitZoomSonarPage, kDualFlasherPage, kFlasherPage}) {
          for (const int size : {1, 8, 59, 120, 300}) {
            Picture("small" + std::to_string(key.id), key, tRect::At({0, 0}, {size * 4 / 3, size}));
          }
        }
        kSonarChartViewState.Save({});
        Sonar().SetAlternate(false);
      },
      kBelowShell);
}

/** Surface, water and bottom in red, green and blue, each on black. */
void WriteColours(const std::string& path, int version, bool hasRegions) {
  tMemoryStream file;
  for (const int word : {version, 0, int{hasRegions}, 1, 1, 1, 0, 0, 0}) file.WriteInt16(word);
  for (int i = 0; i < 6; ++i) file.WriteInt32(0);  // lines and backgrounds
  for (const int colour : {0x0000F0, 0x00F000, 0xF00000}) file.WriteInt16(0).WriteInt32(colour);
  std::ofstream(path, std::ios::binary) << std::string(file.Bytes().begin(), file.Bytes().end());
}

TEST_F(SonarInUnit, ColoursFromACardShowOnTheChart) {
  using enum tPaletteImport;
  const struct {
    const char* name;
    int version;
    bool hasRegions;
    tPaletteImport result;
    tChartMode mode;
  } cases[] = {{"Old.lcf", 1, false, NotUnderstood, tChartMode::WhiteBackground},
               {"Plain.lcf", 2, false, Done, tChartMode::User},
               {"Regions.lcf", 2, true, Done, tChartMode::UserRegions}};
  std::string fill = "PATH=$PATH:/usr/sbin mkfs.fat -C " + kCard + " 1440 >/dev/null";
  for (const auto& c : cases) {
    const std::string path = kFolder / c.name;
    WriteColours(path, c.version, c.hasRegions);
    fill += " && mcopy -i " + kCard + " " + path + " ::";
  }
  ASSERT_EQ(std::system(fill.c_str()), 0);
  bench::Wait(60000);  // the chart fills
  Alarms();

  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    const std::int32_t file = Listed(c.name).fileId;
    bench::Run(
        [&] {
          EXPECT_EQ(ImportPaletteFile(file), c.result);
          EXPECT_EQ(LoadOfPreset(kSonarChartModes).modes[kChartDisplay], c.mode);
          const std::vector<tPixel> chart = Picture(c.name, kSonarChartPage);
          const auto isMuchOf = [&](tRgb colour) {
            return std::ranges::count(chart, tDisplay::Shown(colour)) > 40000;
          };
          EXPECT_EQ(isMuchOf({0, 0xF0, 0}), c.mode == tChartMode::User);
          EXPECT_EQ(isMuchOf({0, 0, 0xF0}), c.mode == tChartMode::UserRegions);
        },
        kBelowShell);
  }
}

TEST_F(SonarInUnit, TheUserLogsAndMarksAFishWithTheKeys) {
  using enum tDeviceKey;
  InsertCard(8192);
  Play("Demo Sonar Chart.blg", true);
  bench::Run([] { tGroupManagerProxy().SelectModeGroup(tPages::SonarChart); });
  bench::Wait(4000);
  Alarms();
  bench::Run([] { Shell().OpenWindow(kSonarLogDialog); });
  Press({Enter});
  EXPECT_TRUE(Ask([] { return SonarLogRecorder().IsRecording(); }));
  EXPECT_THAT(kSonarLogSettings.Load().file.ToUtf8(),
              testing::MatchesRegex("A:.Sonar.Chart [0-9_]+ .0..slg"));

  Press({Left, Down, Down, Waypoint, Exit, Exit});
  const tDataStorageProxy store;
  ASSERT_EQ(store->GetWaypointCount(), 1);
  const tWaypoint fish = store->GetWaypoint(store->GetWaypointAt(0)).value();
  EXPECT_NEAR(tLatLon(fish.position).lat * kDegreesPerRadian, 41.40, 0.005);
  EXPECT_NEAR(fish.depth, 2 * 60.0 / kScaleRows, 0.01);
  EXPECT_FALSE(kSonarChartViewState.Load().cursorOn);

  // A waypoint at the boat has the depth that is shown, too.
  bench::Run([] { kSonarCalibration.Save({.keelOffset = 9.9F}); });
  bench::Wait(500);
  Press({Waypoint, Waypoint, Exit});
  ASSERT_EQ(store->GetWaypointCount(), 2);
  const tWaypoint here = store->GetWaypoint(store->GetWaypointAt(1)).value();
  EXPECT_NEAR(here.depth, SonarMember().depth.value + 9.9, 2);
  bench::Run([] { kSonarCalibration.Save({}); });

  using enum tPages;
  for (const tPages pages :
       {SonarChart, ZoomedSonarChart, TwoFrequencies, RadarAndSonar, RadarMapAndSonar}) {
    bench::Run([=] { tGroupManagerProxy().SelectModeGroup(pages); });
    for (int i = 0; i < 50; ++i) {
      ShowCardAccess(0, kOneLineAccessIcon);
      bench::Wait(10);
    }
    EXPECT_EQ(ShownFrame()[515 * kScreenWidth + 755], PackRgb({24, 99, 214}))
        << "the card's mark belongs above what the cursor tells, " << static_cast<int>(pages);
  }
}

}  // namespace
