#include "services/demo/demo_mode.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include "kernel/start.h"
#include "services/demo/demo_parts.h"
#include "storage/file_type.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/page_layout_settings.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/recent_destinations.h"
#include "userdata/settings/recordings.h"
#include "userdata/settings/sonar_chart.h"
#include "userdata/settings/trail_recording.h"
#include "userdata/user_data_file.h"

namespace {

class DemoMode : public testing::Test {
 protected:
  DemoMode() {
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    SetProgramPath(folder + "/unit");
    tDataStorageProxy::SetStore(nullptr);
    demo.Add({.begin = [this] { life += "begin "; },
              .show = [this](auto& file, bool isIce) { return Show("chart", file, isIce); },
              .followsCards = true,
              .end = [this] { life += "end "; }});
    demo.Add({.show = [this](auto& file, bool isIce) { return Show("map", file, isIce); }});
    demo.PretendFiles({});
  }
  ~DemoMode() override { std::filesystem::remove_all(folder); }

  bool Show(const std::string& what, const tFileInfo& file, bool isIce) {
    if (file.name != tString(what)) return false;
    life += what + std::to_string(file.fileId) + (isIce ? "ice " : " ");
    return true;
  }
  void AddFile(const char* name, int type = kUnknownFile) {
    tFileInfo file;
    file.fileType = type;
    file.fileId = static_cast<int>(files.size());
    file.name = name;
    files.push_back(file);
    demo.PretendFiles(files);
  }
  static void AddWaypoint() {
    int id = 0;
    ASSERT_EQ(tDataStorageProxy()->AddWaypoint({}, id), kStored);
  }
  /** What a receiver with real positions does, among others. */
  void EndDemo() {
    kDemoModeSetting.Save({false});
    demo.Set(false);
  }
  static void AddTrail(int points = 1) {
    int id = 0;
    ASSERT_EQ(tDataStorageProxy()->AddTrail(id), kStored);
    tTrailPoints track;
    for (int i = 0; i < points; ++i) track.Append({i, i}, true);
    tDataStorageProxy()->AppendTrailPoints(id, track);
    kActiveTrail.Save({id});
  }
  /** Waypoints in a file beside the unit; -1 without one. */
  int Kept(const std::string& name) const {
    std::ifstream file(folder + "/" + name, std::ios::binary);
    if (!file) return -1;
    const tByteArray bytes{std::istreambuf_iterator<char>(file), {}};
    tUserData data;
    EXPECT_EQ(ReadUserDataFile(bytes, data), kLoaded);
    return static_cast<int>(data.waypoints.size());
  }

  const std::string folder = testing::TempDir() + "demo";
  tDemoMode demo;
  std::vector<tFileInfo> files;
  std::string life;
};

TEST_F(DemoMode, EachAreaShowsTheFirstFileThatSuitsIt) {
  for (const char* name : {"other", "chart", "map", "chart"}) AddFile(name);
  demo.Begin();
  EXPECT_EQ(std::exchange(life, ""), "begin chart1 map2 ");
  demo.OnFilesChanged();
  EXPECT_EQ(std::exchange(life, ""), "chart1 ");
  demo.Set(false);
  demo.Set(false);
  demo.OnFilesChanged();
  EXPECT_EQ(life, "end ");
}

TEST_F(DemoMode, IceFishersSeeIce) {
  AddFile("chart");
  AddFile("Ice Demo Sonar Chart.blg");
  demo.Begin();
  EXPECT_EQ(std::exchange(life, ""), "begin chart0 ") << "the unit is for boats";
  tPageLayoutSettings layout;
  layout.iceLayout = true;
  kPageLayoutSettings.Save(layout);
  demo.Begin();
  demo.OnFilesChanged();
  EXPECT_EQ(life, "begin chart0ice chart0ice ");
}

TEST_F(DemoMode, RecordingsPlayUntilTheUnitHasAUser) {
  AddDemoParts(demo);
  AddFile("My Demo Sonar Chart.slg", kSonarLogFile);
  AddFile("DEMO Sonar Chart.blg", kDemoSonarChartFile);
  AddFile("Harbour.brl", kDemoRadarLogFile);
  AddFile("Lake.brl", kDemoRadarLogFile);
  demo.Begin();
  EXPECT_TRUE(kSonarSimulator.Load().on);
  EXPECT_EQ(kSonarSimulator.Load().file, 1);
  EXPECT_NEAR(LoadOfPreset(kSonarRange).lowerLimit, 66.42, 0.01);
  EXPECT_TRUE(kRadarSimulator.Load().on);
  EXPECT_EQ(kRadarSimulator.Load().file, 2);
  demo.Set(false);
  EXPECT_FALSE(kSonarSimulator.Load().on || kRadarSimulator.Load().on);
  EXPECT_TRUE(LoadOfPreset(kSonarRange).autoRange);

  tNews<>& written = tDataStorageProxy()->changed;
  written.Listen([] { ADD_FAILURE() << "a power cut would have left the demo's settings"; });
  tDataStorageProxy()->SaveAll();
  written.Forget();
}

TEST_F(DemoMode, WhatTheUserHadIsKeptInFiles) {
  demo.Begin();
  EXPECT_EQ(Kept("Data.usr"), -1) << "there was nothing";
  AddWaypoint();
  AddWaypoint();
  demo.Begin();
  EXPECT_EQ(tDataStorageProxy()->GetWaypointCount(), 0);
  EXPECT_EQ(Kept("Data.usr"), 2);
  demo.Begin();
  AddWaypoint();
  demo.Begin();
  EXPECT_EQ(Kept("Data.usr"), 2) << "the first file stays";
  EXPECT_EQ(Kept("Data 2.usr"), 1);
  EXPECT_EQ(Kept("Data 3.usr"), -1);
}

TEST_F(DemoMode, OnlyItsOwnTrailsGoUnsaved) {
  AddWaypoint();
  demo.Begin();
  AddTrail();
  demo.Begin();
  EXPECT_EQ(tDataStorageProxy()->GetTrailCount(), 0);
  AddTrail();
  tDemoMode().Begin();
  EXPECT_EQ(Kept("Data 2.usr"), -1) << "the demo's own, also after power-on";
  AddTrail();
  EndDemo();
  EXPECT_EQ(tDataStorageProxy()->GetTrailCount(), 0) << "the user begins his own";
  AddTrail();
  EndDemo();
  demo.Begin();
  EXPECT_EQ(Kept("Data 2.usr"), 0) << "the user's, without waypoints";
  EndDemo();
  AddTrail(0);
  demo.Begin();
  EXPECT_EQ(Kept("Data 3.usr"), -1) << "the recorder's empty one";
}

TEST_F(DemoMode, IconsAndRecentDestinationsOfVisitorsGo) {
  int position = 0;
  ASSERT_EQ(tDataStorageProxy()->AddIcon({}, position), kStored);
  kRecentDestinations.Save({.finds = {{"Pier", {1, 2}}}});
  demo.Begin();
  EXPECT_EQ(tDataStorageProxy()->GetIconCount(), 0);
  EXPECT_TRUE(kRecentDestinations.Load().finds.empty());
  EXPECT_EQ(Kept("Data.usr"), 0) << "icons alone are worth a file";
}

TEST_F(DemoMode, DataThatCannotBeKeptIsNotErased) {
  AddWaypoint();
  std::filesystem::remove_all(folder);
  demo.Begin();
  EXPECT_EQ(tDataStorageProxy()->GetWaypointCount(), 1);
}

}  // namespace
