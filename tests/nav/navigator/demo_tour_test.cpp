#include "nav/navigator/demo_tour.h"

#include <gtest/gtest.h>

#include "bench/task_bench.h"
#include "kernel/host/device_keys.h"
#include "kernel/start.h"
#include "services/alarm_notes.h"
#include "services/demo/demo_mode.h"
#include "storage/file_type.h"
#include "ui/shell/keyserver/key_server.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/map_view.h"

namespace {

const bench::tServices started{{"KeyServer", 200, tTaskRow::Server, StartKeyServer}};

class DemoTour : public testing::Test {
 protected:
  DemoTour() {
    tDataStorageProxy::SetStore(nullptr);
    bench::Wait(5);
    tKeyServer::TakeUserActivity();
  }
  /** The seconds at which something was said, and what: "4+31 24+31". */
  std::string Listen(int seconds, bool isSimulated = true) {
    std::string heard;
    for (int i = 1; i <= seconds; ++i) {
      tour.OnSecond(isSimulated);
      if (const std::string said = notes.Take(); !said.empty()) {
        heard += (heard.empty() ? "" : " ") + std::to_string(i) + said;
      }
    }
    return heard;
  }

  tAlarmNotes notes;
  tDemoTour tour;
};

TEST_F(DemoTour, RemindsOfTheSimulatorNowAndThen) {
  EXPECT_EQ(Listen(700), "4+18 304+18 604+18");
  tour.OnSimulation();
  EXPECT_EQ(Listen(299), "") << "he knows";
  EXPECT_EQ(Listen(400, false), "");
}

TEST_F(DemoTour, ShowsSceneAfterSceneUntilAKeyIsPressed) {
  int begun = 0;
  DemoMode().Add({.begin = [&] { ++begun, tour.OnDemoBegins(); }});
  tFileInfo map;
  map.fileType = kDemoMapFile;
  DemoMode().PretendFiles({map});
  DemoMode().Set(true);

  const auto range = [] { return kMapViewState.Load().range; };
  EXPECT_EQ(Listen(4), "4+31");
  const double first = range();
  EXPECT_EQ(Listen(120), "20+31 40+31 60+31 80+31 100+31 120+31");
  EXPECT_NE(range(), first);

  MoveDeviceKey(tDeviceKey::Up, tKeyMove::Down);
  MoveDeviceKey(tDeviceKey::Up, tKeyMove::Up);
  bench::Wait(5);
  EXPECT_EQ(Listen(139), "40+31 60+31 80+31 100+31 120+31");
  EXPECT_EQ(begun, 0);
  Listen(1);
  EXPECT_EQ(begun, 1) << "two minutes later";
  DemoMode().Set(false);
}

}  // namespace
