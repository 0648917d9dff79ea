#include <gmock/gmock.h>

#include <functional>
#include <random>

#include "radar/link/radar_link.h"
#include "radar_log/simulated_scanner.h"

using namespace std::string_literals;
using testing::HasSubstr;
using enum tRadarState;

namespace {

struct tLine : tScannerPort {
  void Send(scanner::tBytes bytes) override { sent.append(bytes.begin(), bytes.end()); }
  void SetBaudRate(int baud) override { rates.push_back(baud); }
  void RaiseAlarm(int alarm) override { alarms.push_back(alarm); }

  void Hear(const std::string& bytes, std::size_t piece = 1000) {
    for (std::size_t at = 0; at < bytes.size(); at += piece) {
      const std::string part = bytes.substr(at, piece);
      link.Receive(tByteArray(part.begin(), part.end()));
    }
  }
  void Wait(int ms) {
    for (; ms > 0; ms -= 5) link.Tick(5);
  }
  int Echoes() {
    return static_cast<int>(std::ranges::count_if(link.Image()->Pixels(), std::identity()));
  }

  std::string sent;
  std::vector<int> rates, alarms;
  tRadarLink link{*this};
};

const std::string kTransmits = "#t\x11\r", kRests = "#t\0\r"s;
const std::string kRangeIsSet = "#\x20\x07\x3C\r";

/** A module's, with one byte for all pixels. */
std::string Frame(char quadrant, char pixels) {
  return "{{{{\0\0\0\0\xE0\x01\xE0\x01\2\0\1"s + quadrant + std::string(11330, pixels) + "}}}}";
}

TEST(RadarLink, SendsTheControlsInTheScannersUnits) {
  const struct {
    tRadarRange range = {};
    tRadarInstallation installation = {};
    std::string bytes;
  } cases[] = {
      {.range = {0.125}, .bytes = "&\x20\0\xE7\r"s},
      {.range = {48}, .bytes = "&\x21\x5B\x3F\r"},
      {.range = {.offsetX = 30, .offsetY = 40}, .bytes = "&X\x10\x48\r&Y\0\x60\r"s},
      {.installation = {.alignment = 90, .silentFrom = 10, .silentTo = 20},
       .bytes = "&0\1\0\r&\x9C\x03\x1C\x03\x38\r"s},
      {.installation = {.silentFrom = 330, .silentTo = 370}, .bytes = "&\x9C\x03\xAA\0\x1C\r"s},
      {.installation = {.alignment = 359, .silentFrom = -10}, .bytes = "&\x9C\x03\xE6\0\x02\r"s},
      {.installation = {.trailSeconds = -1}, .bytes = "&s\xFF\r"},
      {.installation = {.trailSeconds = 60}, .bytes = "&m\1\r"},
      {.installation = {.parkedAt = 300}, .bytes = "&\xAA\x01\x2C\r"},
      {.bytes = "$G\xC8\r$S\x0D\r&F\x88\r&I\x99\r&\x86\x06\r&D\x05\r"},
  };
  for (const auto& c : cases) {
    tLine line;
    line.link.SetRange(c.range);
    line.link.SetInstallation(c.installation);
    line.link.SetLevels({{200, 13, 8, 77, 5, 6}});
    EXPECT_THAT(line.sent, HasSubstr(c.bytes));
  }
}

TEST(RadarLink, EchoesEveryStatusAndWarmsUpOnlyWhenOn) {
  tLine line;
  line.Hear("&a\x1E\r$W\x01\r", 1);
  EXPECT_EQ(line.sent, "#a\x1E\r#W\x01\r");
  EXPECT_EQ(line.link.State(), Off);

  line.Hear("&p\x11\r&a\x1E\r", 3);
  line.Wait(5000);
  EXPECT_EQ(line.link.Status().warmUpSeconds, 25);
}

TEST(RadarLink, AnUnansweredPowerOnChangesTheRateOnceAndNeverUnderARunningScanner) {
  tLine line;
  line.link.RequestPowerOn();
  line.Wait(3000);
  EXPECT_THAT(line.rates, testing::ElementsAre(460800, 115200));
  line.Hear("&p\x11\r&a\x11\r#B\x33\r");
  line.link.RequestPowerOn();
  line.Wait(3000);
  EXPECT_THAT(line.rates, testing::ElementsAre(460800, 115200, 460800));
}

TEST(RadarLink, AModuleThatHadNoPowerIsFoundLater) {
  const std::string question = "&\xC4\x11\x11\x11\r";
  for (const int pauseMs : {3000, 70000}) {
    tLine line;
    line.link.RequestPowerOn();
    line.Wait(pauseMs);
    line.sent.clear();
    line.link.RequestPowerOn();
    EXPECT_THAT(line.rates, testing::ElementsAre(460800, 115200, 230400)) << pauseMs;
    EXPECT_THAT(line.sent, HasSubstr(question)) << pauseMs;
  }
}

TEST(RadarLink, PixelsAreNeverTakenForMessages) {
  std::string frame = Frame(0, '\xFF');
  frame.replace(5000, 4, "&eA\r");
  for (const std::size_t lost : {0, 7}) {
    tLine line;
    line.Hear(kTransmits + frame.substr(0, 100) + frame.substr(100 + lost) + Frame(1, 0) + kRests);
    EXPECT_THAT(line.alarms, testing::IsEmpty()) << lost;
    EXPECT_EQ(line.link.State(), Standby) << lost;
  }
}

TEST(RadarLink, ThePictureComesBackAfterDamage) {
  const auto changed = [](std::size_t at, const std::string& bytes) {
    return Frame(0, 0x55).replace(at, bytes.size(), bytes);
  };
  std::string noise(100000, 0);
  std::ranges::generate(noise, std::mt19937(1));
  const std::string damage[] = {changed(8, "\xFF\xFF"),
                                changed(8, "\xFF\xFF\xFF\xFF\2\0\0"s),
                                changed(14, "\0"s),  // announces five times its length
                                changed(15, "\7"),
                                changed(11349, "x"),
                                Frame(0, 0x55).substr(0, 3000),
                                std::string(70000, '{'),
                                noise};
  for (const std::string& bytes : damage) {
    tLine line;
    line.Hear(bytes + kTransmits);
    for (int i = 0; i < 6; ++i) line.Hear(Frame(1, 0));
    ASSERT_TRUE(line.link.Image()) << &bytes - damage;
    EXPECT_EQ(line.Echoes(), 45306) << &bytes - damage;
  }
}

TEST(RadarLink, AReplyBehindAFrameThatBrokeOffIsHeard) {
  tLine line;
  line.Hear(kTransmits + Frame(0, 0).substr(0, 3000) + kRests);
  line.Wait(1000);
  EXPECT_EQ(line.link.State(), Standby);
}

TEST(RadarLink, BothKindsOfFrameShowTheSame) {
  const tSeascape sea{{{0, 0}, 30}, {{{500, 900}}, {{-1200, -40}}, {{300, -1700}}, {{-99, 700}}}};
  tScannerImage images[2];
  for (const bool masked : {false, true}) {
    for (int quadrant = 0; quadrant < 4; ++quadrant) {
      const std::string frame = tSimulatedScanner({masked}, sea).Frame(quadrant);
      EXPECT_FALSE(images[masked].TakeWhole());
      images[masked].Decode(tByteArray(frame.begin(), frame.end()), masked);
    }
    EXPECT_TRUE(images[masked].TakeWhole());
    EXPECT_FALSE(images[masked].TakeWhole());
  }
  EXPECT_TRUE(std::ranges::equal(images[0].Pixels(), images[1].Pixels()));
  EXPECT_EQ(images[1].Spoke(269)[133], 192) << "1030 m dead ahead";
}

TEST(RadarLink, AScannerThatIsHeardAlthoughItIsOffIsSwitchedOffAgain) {
  const std::string off = "&\xC3\0\r"s;
  for (const std::string& sign : {Frame(0, 0), "#\xAB\x11\r"s}) {
    tLine line;
    line.Hear(sign);
    EXPECT_THAT(line.sent, HasSubstr(off));
    line.link.RequestPowerOn();
    line.sent.clear();
    line.Hear(sign);
    EXPECT_THAT(line.sent, testing::Not(HasSubstr(off))) << "it is just being switched on";
  }
  tLine restarted;
  restarted.link.Resume(460800);
  restarted.Hear(tSimulatedScanner({false}, tSeascape()).Frame(0));
  EXPECT_THAT(restarted.sent, HasSubstr(off)) << "without a module";
}

TEST(RadarLink, AScannerThatHasOutlivedTheUnitComesOnWhenItIsAskedFor) {
  for (const bool hasModule : {true, false}) {
    tSimulatedScanner scanner({hasModule}, {});
    int rate = 230400;
    // The first one is cut off while the scanner warms up.
    for (const int steps : {200, 900, 900}) {
      tLine line;
      line.link.Resume(rate);
      line.link.RequestPowerOn();
      for (int i = 0; i < steps; ++i) {
        if (!line.rates.empty()) rate = line.rates.back();
        const std::string orders = std::exchange(line.sent, "");
        if (rate == scanner.Baud()) scanner.Hear(orders);
        const std::string said = scanner.Run(10);
        if (rate == scanner.Baud()) line.Hear(said);
        line.Wait(10);
      }
      EXPECT_EQ(line.link.State(), steps < 900 ? WarmingUp : Standby) << hasModule;
    }
  }
}

TEST(RadarLink, AScannerThatSendsOnIsActiveWhateverItWasTold) {
  const struct {
    const char* name;
    std::function<void(tRadarLink&)> order;
    std::string answer;
  } cases[] = {{"off", &tRadarLink::PowerOff, "#\xC3\0\r"s},
               {"standby", &tRadarLink::StopTransmit, ""},
               {"standby, and says so", &tRadarLink::StopTransmit, kRests}};
  for (const auto& c : cases) {
    tLine line;
    const auto hearTurns = [&](int quarters) {
      for (int i = 0; i < quarters; ++i) {
        line.Hear(Frame(static_cast<char>(i % 4), 0));
        line.Wait(600);
      }
    };
    line.Hear(kTransmits);
    hearTurns(4);
    c.order(line.link);
    line.Hear(c.answer);
    hearTurns(4);
    EXPECT_FALSE(line.link.Image()) << c.name << ": the last picture may be under way";
    hearTurns(4);
    EXPECT_EQ(line.link.State(), Transmitting) << c.name;
    EXPECT_TRUE(line.link.Image()) << c.name;
    line.sent.clear();
    line.Wait(30'000);
    EXPECT_THAT(line.sent, testing::Not(HasSubstr("&t\x11"))) << c.name << ": not started again";
  }
}

TEST(RadarLink, OfALostScannerNobodySaysThatItIsOff) {
  tLine line;
  line.Hear(kTransmits + Frame(1, 0));
  line.Wait(61000);
  EXPECT_EQ(line.link.State(), Lost);
  line.sent.clear();
  line.Hear(Frame(1, 0));
  EXPECT_THAT(line.sent, HasSubstr("&\xC3\0\r"s));
  line.Hear("#\xC3\0\r"s);
  EXPECT_EQ(line.link.State(), Off);
}

TEST(RadarLink, APictureThatHasStoppedIsWipedAndComesBackWithItsLine) {
  tLine line;
  line.Hear(kTransmits + Frame(1, 0));
  line.Wait(4900);
  EXPECT_EQ(line.Echoes(), 45306);
  line.Wait(200);
  EXPECT_FALSE(line.link.Image());
  EXPECT_TRUE(line.link.Status().isBlind);

  // A range that was set meanwhile went into the dead line.
  line.link.SetRange({.nauticalMiles = 2});
  line.sent.clear();
  line.Hear(Frame(1, 0));
  EXPECT_FALSE(line.link.Image());
  EXPECT_THAT(line.sent, HasSubstr("&\x20\x0E\x77\r"));
  line.Hear("#\x20\x0E\x77\r" + Frame(2, 0));
  EXPECT_EQ(line.Echoes(), 45306);
  EXPECT_FALSE(line.link.Status().isBlind);
}

TEST(RadarLink, APictureBeginsWithTheAnswerToWhatWasChanged) {
  const struct {
    const char* change;
    std::function<void(tRadarLink&)> make;
    std::string answer;
  } cases[] = {
      {"range", [](tRadarLink& link) { link.SetRange({.nauticalMiles = 2}); }, kRangeIsSet},
      {"place", [](tRadarLink& link) { link.SetRange({.offsetX = 30}); }, kRangeIsSet},
      {"rest", [](tRadarLink& link) { link.StopTransmit(); }, kRests + kTransmits},
  };
  for (const auto& c : cases) {
    tLine line;
    line.Hear(kTransmits + Frame(1, 0));
    line.sent.clear();
    c.make(line.link);
    line.Hear(Frame(2, 0));
    EXPECT_FALSE(line.link.Image()) << c.change;
    line.Hear(c.answer);
    EXPECT_EQ(line.Echoes(), 0) << c.change;
    line.Hear(Frame(3, 0));
    EXPECT_EQ(line.Echoes(), 45306) << c.change;
  }
}

TEST(RadarLink, APictureWaitsForTheAnswersToAllRanges) {
  tLine line;
  line.Hear(kTransmits);
  for (const float range : {2, 3}) line.link.SetRange({.nauticalMiles = range});
  line.Hear(kRangeIsSet + Frame(1, 0));
  EXPECT_FALSE(line.link.Image()) << "the second may have been missed";
  line.Wait(5100);
  line.sent.clear();
  line.Hear(Frame(2, 0));
  EXPECT_THAT(line.sent, HasSubstr("&\x20\x15\xB3\r")) << "it is sent again";
  line.Hear(kRangeIsSet + Frame(3, 0));
  EXPECT_EQ(line.Echoes(), 45306);

  line.Hear(kRests);
  line.sent.clear();
  line.link.StartTransmit();
  EXPECT_THAT(line.sent, HasSubstr("&\x20\x15\xB3\r")) << "set in standby, maybe with the line cut";
}

TEST(RadarLink, TwoBlankTurnsWipeThePicture) {
  tLine line;
  line.Hear(kTransmits + Frame(1, 0));
  EXPECT_EQ(line.link.NextSpoke(45)[100], 192);
  line.link.StopTransmit();
  for (int i = 0; i < 720; ++i) ASSERT_EQ(line.link.NextSpoke(45), tByteArray(240));
  EXPECT_FALSE(line.link.HasSpokes());
}

TEST(ScannerModel, StepsWithinItsRanges) {
  const struct {
    int model;
    float from;
    bool down;
    float to;
  } cases[] = {{6, 1, false, 1.5},      {6, 1, true, 0.75},  {6, 24, false, 24},
               {6, 0.125, true, 0.125}, {10, 48, false, 48}, {14, 24, false, 36},
               {6, 48, true, 24},       {0, 6, false, 8},    {0, 48, false, 48},
               {0, 0.125, true, 0.125}};
  for (const auto& c : cases)
    EXPECT_EQ(tScannerModel::OfCode(c.model).StepRange(c.from, c.down), c.to);
}

}  // namespace
