#include "bench/project_file.h"
#include "dialogs/service/workshop.h"
#include "graphics/pixel.h"
#include "kernel/host/frame_buffer.h"
#include "radar/logs/radar_log_format.h"
#include "sonar/logs/sonar_log_format.h"
#include "sonar/presets.h"
#include "sonar/sonar_settings.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_names.h"
#include "userdata/settings/map_view.h"
#include "userdata/settings/recordings.h"

namespace {

using bench::Press;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

class Files : public tWorkshop {
 protected:
  static std::string Fixture(const std::string& name) {
    return ReadFile(bench::ProjectFile("tests/dialogs/service/fixtures/") + name);
  }
};

TEST_F(Files, AreRenamedOnlyWhenTheUserChangesTheName) {
  const std::string longName = "A name that is longer than its entry.txt";
  Browse({{longName, "1"}, {"Ab.X.txt", "22"}, {"Bb.X.txt", "333"}});
  Press("ENT ENT ENT EXIT DOWN ENT");
  EXPECT_THAT(Screen(), AllOf(HasSubstr("Type: Text"), HasSubstr("2 bytes")));
  Press("ENT UP ENT");
  EXPECT_THAT(Screen(), HasSubstr("already used by another file"));
  Press("EXIT ENT UP ENT");  // from the name that was refused
  EXPECT_EQ(FilesOnCard(), (tFiles{{longName, "1"}, {"Cb.X.txt", "22"}, {"Bb.X.txt", "333"}}));
  Press("EXIT");
  EXPECT_THAT(Screen(), HasSubstr("Cb.X.txt"));
}

TEST_F(Files, ThatCannotBeRenamedShowTheirOwnName) {
  Browse({{"Bay.nv2", "1"}});
  Press("ENT ENT UP ENT");
  EXPECT_THAT(Screen(), HasSubstr("Cannot rename read-only file"));
  Press("EXIT");
  EXPECT_THAT(Screen(), AllOf(HasSubstr("Name Bay"), Not(HasSubstr("Cay"))));
}

TEST_F(Files, AreDeletedAfterYes) {
  Browse({{"First.txt", "1"}, {"Second.txt", "2"}});
  Press("ENT DOWN RIGHT ENT ENT");
  EXPECT_EQ(FilesOnCard().size(), 2);
  Press("ENT LEFT ENT");
  EXPECT_EQ(FilesOnCard(), (tFiles{{"Second.txt", "2"}}));
  EXPECT_THAT(Screen(), AllOf(HasSubstr("Second.txt"), Not(HasSubstr("First.txt"))));
}

TEST_F(Files, AreCopiedToAnotherDriveButNeverOverAFile) {
  for (const std::string& bytes : {Noise(200000), std::string()}) {
    const std::string name = "Log" + std::to_string(bytes.size()) + ".txt";
    Browse({{name, bytes}});
    Press("ENT DOWN ENT DOWN ENT");
    bench::Wait(2000);
    EXPECT_EQ(ShownGroup().front, kFileInfoDialog) << Screen();
    EXPECT_EQ(ReadFile(Stick() / name), bytes);
  }

  Browse({{"Log0.txt", "other"}});
  Press("ENT DOWN ENT DOWN ENT");
  EXPECT_THAT(Screen(), HasSubstr("File already exists."));
  EXPECT_EQ(ReadFile(Stick() / "Log0.txt"), "");

  Browse({});
  Press("RIGHT DOWN DOWN ENT DOWN ENT DOWN ENT");
  bench::Wait(2000);
  const tFiles back = FilesOnCard();
  ASSERT_EQ(back.size(), 1);
  EXPECT_EQ(back.begin()->second, ReadFile(Stick() / back.begin()->first));
}

TEST_F(Files, ThatCannotBeReadToTheirEndLeaveNoCopy) {
  Browse({{"Torn.txt", Noise(200000)}});
  TearFirstFile();
  Press("LEFT DOWN ENT DOWN ENT DOWN ENT");
  bench::Wait(2000);
  EXPECT_THAT(Screen(), AllOf(HasSubstr("could not be copied"), Not(HasSubstr("Copying..."))));
  EXPECT_FALSE(std::filesystem::exists(Stick() / "Torn.txt"));
}

TEST_F(Files, GoWithTheFormatOnlyAfterYes) {
  Browse({{"Keep.txt", "1"}});
  Press("UP ENT DOWN ENT ENT");
  EXPECT_EQ(FilesOnCard().size(), 1);
  Press("ENT LEFT ENT");
  EXPECT_EQ(FilesOnCard().size(), 0);
  EXPECT_THAT(CardLabel(), testing::ContainsRegex("TRIP|Trip"));
}

TEST_F(Files, OfACardThatCameDuringTheQuestionAreNotFormatted) {
  const auto question = HasSubstr("This will erase all data on the MMC card.");
  for (const bool isFormatted : {true, false}) {
    Browse({{"Old.txt", "1"}});
    if (!isFormatted) InsertCard({}, false);
    Press(isFormatted ? "UP ENT DOWN ENT" : "LEFT UP ENT");
    EXPECT_THAT(Screen(), question);
    InsertCard({{"Keep.txt", "1"}});  // alike in size and name
    EXPECT_THAT(Screen(), Not(question));
    EXPECT_EQ(FilesOnCard().size(), 1);
  }

  Browse({});
  InsertCard({}, false);
  Press("LEFT UP ENT LEFT ENT");
  EXPECT_EQ(FilesOnCard().size(), 0);
  EXPECT_THAT(CardLabel(), testing::ContainsRegex("C(ARD|ard) 1"));
}

TEST_F(Files, OfTheSonarPlayAndStop) {
  const auto isPlaying = [] {
    bool on = false;
    bench::Run([&] { on = kSonarSimulator.Load().on; });
    return on;
  };
  const tSonarLogHeader header = tSonarLogHeader::For(2450);
  const tByteArray head = header.Encode();
  const tByteArray ping = EncodePing(header, {.span = {0, 60}}, tByteArray(2300, 50));
  std::string log(head.begin(), head.end());
  for (int i = 0; i < 20; ++i) log.append(ping.begin(), ping.end());
  Browse({{"Day.slg", log}});
  Press("ENT");
  EXPECT_THAT(Screen(), HasSubstr("Play"));
  Press("DOWN ENT");
  EXPECT_EQ(ShownGroup().popups, 0) << Screen();
  EXPECT_TRUE(isPlaying());
  bench::Run([] { Shell().OpenWindow(kBrowseFilesDialog); });
  Press("ENT");
  EXPECT_THAT(Screen(), HasSubstr("Stop"));
  Press("DOWN ENT");
  EXPECT_FALSE(isPlaying());
}

TEST_F(Files, WithNothingToPlaySaySo) {
  const struct {
    const char* name;
    tWindowKey simulator;
  } cases[] = {{"Cut.slg", kSonarSimulatorDialog}, {"Cut.rlg", kRadarSimulatorDialog}};
  for (const auto& [name, simulator] : cases) {
    Browse({{name, ""}});
    Press("ENT DOWN ENT");
    EXPECT_THAT(Screen(), HasSubstr("Error loading file.")) << name;
    Press("EXIT EXIT EXIT");
    bench::Run([&] { Shell().OpenWindow(simulator); });
    EXPECT_THAT(Screen(), Not(HasSubstr("Error loading file.")));
    Press("ENT");
    EXPECT_THAT(Screen(), HasSubstr("Error loading file.")) << name;
  }
}

TEST_F(Files, ThatAreNoChartsAreNotShownAsOne) {
  Browse({{"Cut.nv2", Noise(1000)}});
  bench::Run([] { Shell().OpenWindow(kMapDataDialog); });
  Press("RIGHT DOWN DOWN ENT DOWN ENT");
  EXPECT_THAT(Screen(), HasSubstr("Error loading file."));
  bench::Run([] { EXPECT_TRUE(kMapData.Load().chart.IsEmpty()); });
}

TEST_F(Files, OfTheRadarPlay) {
  constexpr int kBlock = 256;
  const tByteArray head = tRadarLogHeader{.blockSize = kBlock}.Encode();
  const tByteArray block = EncodeNavRecord({}, kBlock);
  Browse({{"Day.rlg", std::string(head.begin(), head.end()).append(block.begin(), block.end())}});
  Press("ENT");
  EXPECT_THAT(Screen(), HasSubstr("Radar log"));
  Press("DOWN ENT");
  EXPECT_EQ(ShownGroup().popups, 0) << Screen();
  bench::Run([] {
    EXPECT_TRUE(kRadarSimulator.Load().on);
    kRadarSimulator.Save({});
  });
}

TEST_F(Files, WithColoursAreLoadedWhenTheyAreWhole) {
  const std::string colours = '\2' + std::string(41, '\0');
  Browse({{"Cut.lcf", colours.substr(0, 30)}});
  Press("ENT DOWN ENT");
  EXPECT_THAT(Screen(), HasSubstr("Error loading file."));
  Browse({{"Mine.lcf", colours}});
  Press("ENT DOWN ENT");
  EXPECT_EQ(ShownGroup().popups, 0) << Screen();
  bench::Run(
      [] { EXPECT_EQ(LoadOfPreset(kSonarChartModes).modes[kChartDisplay], tChartMode::User); });
}

TEST_F(Files, WithPicturesAreShown) {
  const auto pixelAt = [](int x, int y) { return ShownFrame()[y * kScreenWidth + x]; };
  const struct {
    const char* name;
    tRgb colour;
    int right;  // the picture's last column
  } pictures[] = {{"baseline.jpg", {0, 196, 0}, 446},
                  {"grey.jpg", {68, 68, 68}, 446},
                  {"progressive.jpg", {0, 0, 244}, 799}};
  for (const auto& [name, colour, right] : pictures) {
    SCOPED_TRACE(name);
    Browse({{name, Fixture(name)}});
    Press("ENT DOWN ENT");
    const tPixel shown = pixelAt(right, 300);
    EXPECT_NEAR(shown >> 5 & 31, colour.green >> 3, 1);
    EXPECT_NEAR(shown & 31, colour.blue >> 3, 1);
    Press("LEFT");
    EXPECT_NE(pixelAt(right, 300), shown);
    Press("ENT");
    EXPECT_EQ(pixelAt(right, 300), shown);
  }

  // What has come of a picture is shown.
  Browse({{"Half.jpg", Fixture("progressive.jpg").substr(0, 8000)}});
  Press("ENT DOWN ENT");
  EXPECT_EQ(ShownGroup().front, kPictureViewerDialog) << Screen();

  Browse({{"Cut.jpg", Fixture("baseline.jpg").substr(0, 100)}});
  Press("ENT DOWN ENT");
  EXPECT_THAT(Screen(), HasSubstr("Error loading file."));
}

}  // namespace
