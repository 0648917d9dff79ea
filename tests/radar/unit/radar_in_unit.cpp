// RADAR_PICTURES=FOLDER keeps the screens that are looked at.

#include <gmock/gmock.h>

#include <filesystem>
#include <set>

#include "bench/factory_files.h"
#include "bench/picture_file.h"
#include "graphics/display.h"
#include "graphics/draw_state.h"
#include "graphics/graphics.h"
#include "graphics/screen_texts.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "kernel/host/device_keys.h"
#include "kernel/host/frame_buffer.h"
#include "kernel/host/serial_ports.h"
#include "nav/present.h"
#include "nav/serial/serial_settings.h"
#include "radar/logs/radar_log_recorder.h"
#include "radar/picture/echo_picture.h"
#include "radar/picture/plan_drawing.h"
#include "radar/picture/radar_colours.h"
#include "radar/picture/radar_plan.h"
#include "radar/picture/readouts.h"
#include "radar/radar_manager.h"
#include "scanner_on_pty.h"
#include "services/alarms/alarm_id.h"
#include "services/alarms/alarm_manager.h"
#include "storage/file_type.h"
#include "storage/flash_proxy.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/settings/gps_receiver.h"

namespace {

using enum tDeviceKey;
using testing::ElementsAre;
using testing::HasSubstr;

const std::filesystem::path kFolder = bench::UnitFolder();
const std::string kCard = kFolder / "card.img";
constexpr int kTurnsMs = 5500;  // until a change has gone through scanner and sweep

/** Heading east, with a boat 60 degrees to starboard at 0.62 miles, and land to port. */
const tSeascape kSea{{{0, 0}, 90},
                     {{{574, -994}, 0, 0, 30}},
                     {{{-900, 1100}, {-200, 700}, {500, 1000}, {1400, 900}, {900, 2500}}}};

tScannerOnPty& Line() {
  static auto& line = *new tScannerOnPty;
  return line;
}
tSimulatedScanner& Scanner() { return *Line().scanner; }
void Wait(int ms) { Line().Wait(ms); }

auto Ask(const auto& question) {
  decltype(question()) answer;
  bench::Run([&] { answer = question(); });
  return answer;
}

tRadarState State() {
  return Ask([] { return Radar().GetState(); });
}

void Hold(tDeviceKey key, int ms) {
  MoveDeviceKey(key, tKeyMove::Down);
  Wait(ms);
  MoveDeviceKey(key, tKeyMove::Up);
  Wait(100);
}

void Press(std::initializer_list<tDeviceKey> keys) {
  for (const tDeviceKey key : keys) Hold(key, 50);
}

void Open(const tWindowKey& key) {
  bench::Run([&] { Shell().OpenWindow(key); });
  Wait(100);
}

/** Acknowledges them. */
std::vector<int> Alarms() {
  std::vector<int> ids;
  bench::Run([&] {
    for (; AlarmManager().Top(); AlarmManager().AcknowledgeTop())
      ids.push_back(AlarmManager().Top()->id);
  });
  return ids;
}

tFrame Screen(const std::string& name = {}) {
  Wait(300);
  const tFrame frame = ShownFrame();
  if (const char* folder = std::getenv("RADAR_PICTURES"); folder && !name.empty()) {
    WritePng(folder + ("/" + name + ".png"), frame.data(), 800, 600, 800);
  }
  return frame;
}

std::string Texts(const std::string& name = {}) {
  Screen(name);
  std::string all;
  for (const std::string& text : ScreenTexts()) all += text + "|";
  return all;
}

/** On the full radar page. */
tPixel PixelAt(double bearing, double nauticalMiles, const std::string& name = {}) {
  const tRadarRange range = kRadarRange.Load();
  const tRadarPlan plan = Ask([&] { return tRadarPlan::In({5, 27, 794, 594}, range); });
  const tScreenPoint at =
      Towards(plan.boat, bearing, nauticalMiles / range.nauticalMiles * plan.radius);
  return Screen(name)[at.y * 800 + at.x];
}

const tPixel kStrongest = PackRgb({255, 0, 0});

std::vector<std::uint8_t> Echoes() {
  return Ask([] {
    const tBitmap echoes = Radar().Look().echoes;
    return std::vector<std::uint8_t>(echoes.Row(0), echoes.Row(echoes.height));
  });
}

void MakeCard(int megabytes) {
  const std::string make = "rm -f " + kCard + "; PATH=$PATH:/usr/sbin mkfs.fat -C " + kCard + " " +
                           std::to_string(megabytes * 1024) + " >/dev/null";
  ASSERT_EQ(std::system(make.c_str()), 0);
}

int SizeOnCard(const std::string& name) {
  return Ask([&] {
    const tFlashProxy flash;
    for (int i = 0; i < flash.GetFileCount(); ++i) {
      if (flash.GetFileInfo(i).name.ToUtf8().ends_with(name)) return flash.GetFileInfo(i).size;
    }
    return -1;
  });
}

std::int32_t FirstLogOnCard() {
  const tFlashProxy flash;
  for (int i = 0; i < flash.GetFileCount(); ++i) {
    if (flash.GetFileInfo(i).fileType == kRadarLogFile) return flash.GetFileInfo(i).fileId;
  }
  return tFileInfo::kNoFile;
}

// A unit that has once found no module looks for none again, so those tests come last.
class RadarInUnit : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    SetProgramPath(kFolder / "Mareva-10D");
    Line().scanner.emplace(tSimulatedScanner::tKind(), kSea);
    bench::Boot(TaskTable(), [] {
      tSerialPorts::SetLineSource(
          [](int port) { return port == 1 ? host::OpenSerialLine(Line().Device()) : nullptr; });
      KeepScreenTexts();
      PrepareUnit();
    });
    bench::Wait(2000);
    Press({Exit, Exit});  // language, disclaimer
    bench::Run([] {
      kSerialPortSettings.Save({.port1 = {.baudIndex = 8, .radar = true}});
      tGroupManagerProxy().SelectModeGroup(tPages::Radar);
    });
  }

  void TearDown() override {
    if (QuitFlag()) return;
    bench::Run([] {
      Radar().PowerOff();
      const auto reset = [](const auto&... records) { (records.Save({}), ...); };
      reset(kRadarLevels, kRadarRange, kRadarInstallation, kRadarColourScheme, kRadarVrms,
            kRadarEbls, kRadarGuardZones, kRadarParallelIndex, kRadarSimulator, kGpsSimulator);
    });
    Wait(1000);
    EXPECT_EQ(State(), tRadarState::Off);
    EXPECT_EQ(Scanner().State(), tSimulatedScanner::Off);
    Alarms();
  }

  static void WarmUp(const tSimulatedScanner::tKind& kind = {}) {
    Line().scanner.emplace(kind, kSea);
    bench::Run([] { Radar().PowerOn(); });
    Wait(2500);
    EXPECT_THAT(Texts("warming"), HasSubstr("Warming up"));
    Wait(3000);
    ASSERT_EQ(State(), tRadarState::Standby);
    EXPECT_TRUE(Scanner().IsFast());
  }

  static void Transmit(const tSimulatedScanner::tKind& kind = {}) {
    WarmUp(kind);
    Hold(Power, 1200);
    Press({Left, Enter});
    Wait(kTurnsMs);
    ASSERT_EQ(Scanner().State(), tSimulatedScanner::Transmitting);
  }
};

TEST_F(RadarInUnit, PwrHeldAsksAndNoMeansNo) {
  Hold(Power, 1200);
  EXPECT_THAT(Texts(), HasSubstr("Radar not ready"));
  Press({Enter});
  Transmit();
  Hold(Power, 1200);
  EXPECT_THAT(Texts("standby-question"), HasSubstr("Put radar in standby?"));
  Press({Right, Enter});
  EXPECT_EQ(PixelAt(60, 0.62), kStrongest);

  Hold(Power, 1200);
  Press({Enter});
  Wait(kTurnsMs);
  EXPECT_EQ(Scanner().State(), tSimulatedScanner::Standby);
  EXPECT_THAT(Texts(), HasSubstr("Standby"));
  EXPECT_THAT(Echoes(), testing::Each(0));
}

TEST_F(RadarInUnit, AnEchoLiesAtTheBearingAndRangeOfItsCause) {
  Transmit();
  const auto expectBoat = [](const std::string& name) {
    EXPECT_EQ(PixelAt(60, 0.62, name), kStrongest) << name;
    for (const auto& [bearing, nm] : {std::pair(55, 0.62), {65, 0.62}, {60, 0.58}, {60, 0.66}}) {
      EXPECT_NE(PixelAt(bearing, nm), kStrongest) << name;
    }
  };
  expectBoat("centred");

  Press({ZoomIn});
  Wait(kTurnsMs);
  EXPECT_THAT(Texts(), HasSubstr("Range: 3/4nm|Rings: 3/16nm"));
  expectBoat("nearer");

  Press({Menu, Down, Down, Down, Down, Down, Down, Down, Down, Enter});  // Adjust Radar PPI Offset
  Hold(Left, 1000);
  Hold(Down, 3000);
  Screen("moving");
  Press({Enter});
  Wait(kTurnsMs);
  const tRadarRange range = kRadarRange.Load();
  EXPECT_LT(range.offsetX, -15);
  EXPECT_NEAR(std::hypot(range.offsetX, range.offsetY), 64, 2.5);
  expectBoat("off-centre");
}

TEST_F(RadarInUnit, RingsLieAtTheirLabel) {
  const tPixel ring = Ask([] { return tDisplay::PalettePixel(RadarPalette({}).elements.rings); });
  for (const tRadarRange& range : {tRadarRange{}, tRadarRange{.nauticalMiles = 3, .offsetX = 40}}) {
    bench::Run([&] { kRadarRange.Save(range); });
    const float label = range.nauticalMiles / 4;
    EXPECT_THAT(Texts(), HasSubstr("Rings: " + FormatRange(label).ToUtf8() + "nm"));
    EXPECT_EQ(PixelAt(270, 2 * label), ring);
    EXPECT_NE(PixelAt(270, 2.1 * label), ring);
  }
}

TEST_F(RadarInUnit, ABearingLineLiesAtItsBearing) {
  const tPixel colour =
      Ask([] { return tDisplay::PalettePixel(RadarPalette({}).elements.markers); });
  bench::Run([] { kRadarEbls.Save({{{{{0, 0, 90, true}}}}}); });
  const auto isThere = [&](double bearing) {  // perhaps with a gap between two dashes
    return PixelAt(bearing, 0.6) == colour || PixelAt(bearing, 0.615) == colour;
  };
  EXPECT_TRUE(isThere(90));
  EXPECT_FALSE(isThere(270));
}

TEST_F(RadarInUnit, EachPaletteAndRecordShows) {
  Transmit();
  std::set<tFrame> seen{Screen()};
  const auto look = [&](const std::string& name, const auto& record, const auto& value) {
    bench::Run([&] { record.Save(value); });
    Wait(2000);
    EXPECT_TRUE(seen.insert(Screen(name)).second) << name;
  };
  look("zones", kRadarGuardZones,
       tRadarGuardZones{
           {{{20, 75, 0.4, 0.7, true}, {0, 360, 0, 0.1, true}, {170, 125, 0.9, 3, true}}}});
  look("lines", kRadarParallelIndex, tRadarParallelIndex{0, 0, 80, 30, 5, true});
  look("silent", kRadarInstallation, tRadarInstallation{.silentFrom = 160, .silentTo = 200});
  look("ring", kRadarVrms, tRadarVrms{{{{{0, 0, 0.6, true}, {}, {0, 0, 0.3, true}}}}});
  for (int index = 1; index < tRadarColourScheme::kCount; ++index) {
    look("palette" + std::to_string(index), kRadarColourScheme, tRadarColourScheme{index});
    EXPECT_EQ(PixelAt(60, 0.62), PackRgb(RadarPalette({index}).echoes[0]));
  }
  look("all-off-centre", kRadarRange, tRadarRange{.offsetX = 30, .offsetY = -40});
  EXPECT_THAT(Alarms(), testing::IsEmpty()) << "the boat lies in a guard zone";

  // The user may drag the edge between two pages as far as he likes.
  bench::Run(
      [] {
        const auto canvas = MakeRef<tCanvas>();
        canvas->Attach(tGraphics::CreateSurface({800, 600}));
        for (const int size : {1, 34, 62, 70, 120}) {
          const auto page =
              MakeWindow({.key = kRadarPage, .place = {0, 0, size, size}, .canvas = canvas});
          page->SendCode(kOpenWindow);
          page->SendCode(kShowInFront);
        }
      },
      20);
}

TEST_F(RadarInUnit, ASmallPageLosesNoSmallTarget) {
  constexpr int kTargets = 10, kMiddle = tEchoPicture::kRadius;
  const int shown = Ask([] {
    tRadarSight radar;
    radar.echoes = tBitmap({tEchoPicture::kSide, tEchoPicture::kSide});
    std::fill_n(radar.echoes.Row(0), tEchoPicture::kSide * tEchoPicture::kSide, 0);
    for (int i = 0; i < kTargets; ++i) {  // between two rings, with a faint echo beside each
      const int away = 92 + 3 * i;
      std::fill_n(radar.echoes.Row(kMiddle - away) + kMiddle + away, 2, 1);
      radar.echoes.Row(kMiddle - away)[kMiddle + away] = 3;
    }
    const auto canvas = MakeRef<tCanvas>();
    canvas->Attach(tGraphics::CreateSurface({300, 300}));
    tBearingScale scale;
    DrawRadarPlan(*canvas, {0, 0, 299, 299}, radar, scale, {});
    const tPixmap& picture = tDrawState::Of(canvas->GetSurface())->pixmap;
    return static_cast<int>(std::count(picture.Row(0), picture.Row(300), kStrongest));
  });
  EXPECT_EQ(shown, kTargets);
}

TEST_F(RadarInUnit, DazzlesNobodyAtNight) {
  const auto show = [](tDisplayMode mode, int scheme) {
    tScreenOptions options = tGraphics::GetScreenOptions();
    options.displayMode = mode;
    tGraphics::SetScreenOptions(options);
    kRadarColourScheme.Save({scheme});
    Shell().NotifyDisplaySettingsChanged();
  };
  for (int scheme = 0; scheme < tRadarColourScheme::kCount; ++scheme) {
    bench::Run([&] { show(kNightMode, scheme); });
    EXPECT_EQ(PixelAt(100, 0.6, "night" + std::to_string(scheme)), 0);
  }
  bench::Run([&] { show(kDayMode, 0); });
}

TEST_F(RadarInUnit, EveryControlReachesTheScanner) {
  Transmit();
  const struct {
    tWindowKey dialog;
    std::vector<tDeviceKey> keys;
    unsigned char command;
    long long value;
  } cases[] = {
      {kRadarGainDialog, {Up, Up, Up}, 'G', 131},
      {kSeaClutterDialog, {Up, Up}, 'S', 2},
      {kRainClutterDialog, {Up, Up}, 'F', 0x22},
      {kInterferenceRejectionDialog, {Up, Up, Up, Up}, 'I', 0x33},
      {kTriggerDelayDialog, {Left, Enter, Up}, 'D', 1},
      {kMainBangDialog, {Left, Enter, Up, Up}, 0x86, 2},
      {kRadarRangeDialog, {Down, Down}, 0x20, 3703},
      {kEchoTrailDialog, {Down, Down}, 's', 15},
      {kAntennaParkDialog, {Down}, 0xAA, 359},
      {kTransmitOffZoneDialog, {Left, Enter, Up, Up, Right}, 0x9C, 1021 << 16 | 8},
      {kRadarSetupDialog, {Right, Enter, Left, Left}, '0', 5},
  };
  for (const auto& c : cases) {
    Open(c.dialog);
    Screen("opened" + std::to_string(c.dialog.id));
    for (const tDeviceKey key : c.keys) Press({key});
    Screen("dialog" + std::to_string(c.dialog.id));
    Press({Exit});
    EXPECT_EQ(Scanner().Control(c.command), c.value) << c.dialog.id;
  }
  Press({Menu, Down, Down, Down, Down, Down, Enter, Exit});  // Radar Echo Expansion
  EXPECT_EQ(Scanner().Control('E'), 0x11);

  Open(kRadarSetupDialog);
  Press({Waypoint, Waypoint, Waypoint, Waypoint, Waypoint, Enter});
  Wait(1000);
  EXPECT_THAT(Texts("information"),
              testing::AllOf(HasSubstr("Open Array"), HasSubstr("|12345|"), HasSubstr("|2.1.4|"),
                             HasSubstr("|1.2.3|"), HasSubstr("|SIM 47|")));
  Press({Exit, Exit});

  bench::Run([] { Radar().PowerOff(); });
  Wait(1000);
  WarmUp();
  EXPECT_EQ(Scanner().Control('G'), 131) << "a scanner that comes on is told all again";
  EXPECT_EQ(Scanner().RangeMetres(), 3703);
}

TEST_F(RadarInUnit, AFaultyOrSilentScannerIsSwitchedOff) {
  Transmit();
  Scanner().ReportError('A');
  Wait(1500);
  EXPECT_THAT(Alarms(), ElementsAre(kRadarFaultAlarm));
  EXPECT_EQ(Scanner().State(), tSimulatedScanner::Off);

  WarmUp();
  Wait(70000);
  EXPECT_EQ(State(), tRadarState::Standby) << "it answers the keep-alive";
  Scanner().isDead = true;
  Wait(62000);
  EXPECT_THAT(Alarms(), ElementsAre(kRadarLostAlarm));
  EXPECT_EQ(Scanner().State(), tSimulatedScanner::Off);
}

TEST_F(RadarInUnit, ACutLineShowsAndLeavesNoScannerOnBehindAnOff) {
  Transmit();
  Line().isCut = true;
  Wait(6000);
  EXPECT_THAT(Texts("cut"), HasSubstr("No Active Radar Found"));
  EXPECT_THAT(Echoes(), testing::Each(0));
  Press({ZoomOut});
  Line().isCut = false;
  Wait(kTurnsMs);
  EXPECT_THAT(Texts(), testing::Not(HasSubstr("No Active Radar Found")));
  EXPECT_EQ(PixelAt(60, 0.62), kStrongest);

  Line().isCut = true;
  Wait(62000);
  EXPECT_THAT(Alarms(), ElementsAre(kRadarLostAlarm));
  EXPECT_THAT(Texts("lost"), HasSubstr("No Active Radar Found"));
  EXPECT_EQ(Scanner().State(), tSimulatedScanner::Transmitting);
  Line().isCut = false;
  Wait(2000);
  EXPECT_EQ(Scanner().State(), tSimulatedScanner::Off);
  WarmUp();
}

TEST_F(RadarInUnit, AnOrderOrAnAnswerThatACutLineLostComesThroughOnceItIsMended) {
  const auto order = [](bool on) { bench::Run([=] { Radar().SetTransmitting(on); }); };
  const auto mend = [] {
    Wait(6000);
    EXPECT_THAT(Texts(), HasSubstr("No Active Radar Found"));
    Line().isCut = false;
    Wait(10'000 + kTurnsMs);
  };
  WarmUp();
  Line().isCut = true;
  order(true);
  mend();
  EXPECT_EQ(PixelAt(60, 0.62), kStrongest);

  order(false);
  Wait(20);
  Line().isCut = true;
  EXPECT_EQ(Scanner().State(), tSimulatedScanner::Standby);
  mend();
  EXPECT_THAT(Texts(), HasSubstr("Standby"));
}

TEST_F(RadarInUnit, ARecordingGivesBackItsPictureAndPosition) {
  MakeCard(8);
  Transmit();
  bench::Run([] {
    tGpsSimulator boat;
    boat.simulating = boat.manual = true;
    boat.latitude = 0.5;
    kGpsSimulator.Save(boat);
  });
  Wait(2000);
  Alarms();
  const std::vector<std::uint8_t> live = Echoes();
  Open(kRadarLogDialog);
  Screen("logging");
  Press({Enter});
  Wait(4000);
  EXPECT_THAT(Texts("recording"), testing::ContainsRegex(".rlg. 0?0:02:1. remaining"));
  bench::Run([] {
    RadarLogRecorder().Stop();
    Radar().PowerOff();
    kGpsSimulator.Save({});
  });
  Wait(kTurnsMs);

  bench::Run([] { kRadarSimulator.Save({{true, FirstLogOnCard(), true}}); });
  Wait(6000);
  ASSERT_TRUE(kRadarSimulator.Load().on);
  Screen("played");
  EXPECT_TRUE(Echoes() == live);
  EXPECT_NEAR(Ask([] { return PresentNow().nav.fix.latitude; }), 0.5, 0.001);

  std::filesystem::remove(kCard);
  Wait(5000);
  EXPECT_FALSE(kRadarSimulator.Load().on);
  EXPECT_FALSE(kGpsSimulator.Load().simulating);
}

TEST_F(RadarInUnit, ALogHasTheSeaAboutTheBoatAndPlaysAtAnyRange) {
  MakeCard(64);
  Transmit();
  const auto record = [](const char* file) {
    bench::Run([=] { kRadarLogSettings.Save({.on = true, .file = file, .blockSize = 300}); });
  };
  bench::Run([] { kRadarRange.Save({.offsetX = -30, .offsetY = 40}); });
  Wait(kTurnsMs);
  record("A:\\Radar\\Sea.rlg");
  Wait(4000);
  bench::Run([] {
    RadarLogRecorder().Stop();
    Radar().PowerOff();
    kRadarRange.Save({});
  });
  Wait(kTurnsMs);

  record("A:\\Radar\\Second.rlg");
  bench::Run([] { kRadarSimulator.Save({{true, FirstLogOnCard(), false}}); });
  for (const float range : {1.0F, 0.75F, 2.0F}) {
    bench::Run([=] { kRadarRange.Save({.nauticalMiles = range}); });
    Wait(3000);
    EXPECT_EQ(PixelAt(60, 0.62, "played" + std::to_string(range)), kStrongest) << range;
    EXPECT_NE(PixelAt(60, 0.7), kStrongest) << range;
  }
  EXPECT_THAT(Texts(), HasSubstr("[Sea.rlg]")) << "although a log is being recorded";
  bench::Run([] { RadarLogRecorder().Stop(); });
  EXPECT_LT(SizeOnCard("Second.rlg"), 20000) << "a log that plays is not recorded again";
}

TEST_F(RadarInUnit, ATargetIsEditedAndRemovedInItsDialog) {
  const auto edit = [](std::initializer_list<tDeviceKey> keys) {
    bench::Run([] {
      const tRadarTargetLabel label = RadarOnMap().GetTargets().at(0);
      Shell().OpenPopup(MakeWindow(
          {.key = kRadarTargetDialog, .canvas = SystemScreenCanvas(), .subject = label}));
    });
    Wait(100);
    Press(keys);
    return Ask([] { return RadarOnMap().GetTargets(); });
  };
  bench::Run([] { Radar().AcquireTargets(tLatLon::Degrees(41, -71), {0, 1, {0, 192}}, false); });
  EXPECT_EQ(edit({Down, Down, Enter, Down, Enter, Exit}).at(0).colour, 11);
  EXPECT_NE(edit({Down, Enter, Right, Enter, Exit}).at(0).symbol, tRadarTargetLabel().symbol);
  EXPECT_EQ(edit({Down, Down, Down, Enter, Enter, Exit}).size(), 1U);
  EXPECT_EQ(edit({Down, Down, Down, Enter, Left, Enter}).size(), 0U);
}

TEST_F(RadarInUnit, AScannerIsSwitchedOffBeforeItsPortIsTakenAway) {
  for (const bool hasModule : {true, false, false}) {
    Transmit({.hasModule = hasModule});
    Open(kCommPortsDialog);
    Press({Enter});
    Wait(kTurnsMs);
    ASSERT_FALSE(kSerialPortSettings.Load().HasRadar());
    EXPECT_EQ(Scanner().State(), tSimulatedScanner::Off);
    EXPECT_EQ(State(), tRadarState::Off);
    EXPECT_THAT(Alarms(), ElementsAre());
    Press({Enter, Exit});
  }
}

TEST_F(RadarInUnit, WithoutAModuleThePortFollowsTheScannersRates) {
  Transmit({.hasModule = false, .model = 6});
  EXPECT_EQ(Scanner().Baud(), 460800);
  EXPECT_EQ(PixelAt(60, 0.62), kStrongest);

  // Setting up the other port leaves this one alone.
  Open(kCommPortsDialog);
  Press({Right, Enter, Exit, ZoomIn});
  ASSERT_TRUE(kSerialPortSettings.Load().port2.nmeaIn);
  Wait(kTurnsMs);
  EXPECT_EQ(Scanner().RangeMetres(), 1388);
  EXPECT_EQ(PixelAt(60, 0.62), kStrongest);
}

TEST_F(RadarInUnit, WithoutAModuleAScannerThatWasAskedForWhileItsLineWasCutObeysAgain) {
  Transmit({.hasModule = false});
  Line().isCut = true;
  Wait(62000);
  EXPECT_THAT(Alarms(), ElementsAre(kRadarLostAlarm));
  bench::Run([] { Radar().PowerOn(); });
  Wait(2000);
  Line().isCut = false;
  EXPECT_EQ(Scanner().State(), tSimulatedScanner::Transmitting);
  bench::Run([] { Radar().PowerOn(); });
  Wait(kTurnsMs);
  EXPECT_EQ(State(), tRadarState::Standby);
}

TEST_F(RadarInUnit, WithoutAModuleAnAntennaThatTurnsBehindAnOffIsStopped) {
  Transmit({.hasModule = false});
  Line().isCut = true;
  bench::Run([] { Radar().PowerOff(); });
  bench::Run([] { Radar().PowerOn(); });
  Wait(2000);
  Line().isCut = false;
  Wait(120'000);
  EXPECT_EQ(Scanner().State(), tSimulatedScanner::Off);
}

TEST_F(RadarInUnit, PwrHeldOnSwitchesOffScannerAndUnit) {
  Transmit({.hasModule = false});
  MoveDeviceKey(Power, tKeyMove::Down);
  Wait(2800);
  EXPECT_FALSE(QuitFlag());
  Wait(1000);
  EXPECT_TRUE(QuitFlag());
  EXPECT_EQ(Scanner().State(), tSimulatedScanner::Off);
}

}  // namespace
