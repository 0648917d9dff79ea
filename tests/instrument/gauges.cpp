// The gauges page on the whole unit: set up by keys, carried on a card, and there after power-off.

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "bench/task_bench.h"
#include "bench/unit_keys.h"
#include "graphics/pixel.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "instruments/layoutfile/layout_transfer.h"
#include "instruments/overlays/overlay_set.h"
#include "instruments/overlays/overlay_slots.h"
#include "kernel/host/frame_buffer.h"
#include "nav/navigator/navigator.h"
#include "services/demo/demo_mode.h"
#include "storage/file_reader.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/toolkit/window_names.h"
#include "userdata/card_file.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/data_type.h"
#include "userdata/settings/gps_alarms.h"

namespace {

using bench::Press;

const std::filesystem::path kFolder = std::filesystem::current_path() / "gauges";
constexpr int kSlot = 19;
constexpr int kWithData = GroupOf(tPages::MapAndData);

void SwitchOn() {
  SetProgramPath(kFolder / "Mareva-10D");
  bench::Boot(TaskTable(), [] {
    PrepareUnit();
    EXPECT_TRUE(LoadOverlayArray(kSonarAndDataSlot).stored) << "its page may come first";
  });
  bench::Wait(2000);
  while (ShownGroup().popups > 0) Press("EXIT");
}

void SwitchOff() {
  RequestPowerOff();
  for (int i = 0; i < 600 && !QuitFlag(); ++i) bench::Wait(100);
}

void ShowPages(tPages pages) {
  bench::Run([=] { tGroupManagerProxy().SelectModeGroup(pages); });
  bench::Wait(500);
}

/** Without the corner in which the card's mark comes and goes. */
std::string Picture() {
  bench::Wait(500);
  const tFrame frame = ShownFrame();
  return {reinterpret_cast<const char*>(frame.data()), sizeof frame[0] * kScreenWidth * 560};
}

std::vector<tOverlay> Stored() {
  std::vector<tOverlay> boxes;
  bench::Run([&] { boxes = LoadOverlayArray(kSlot).overlays; });
  return boxes;
}

tLayoutResult Finished() {
  bench::Wait(1000);
  EXPECT_EQ(LayoutTransfer().percent, 100);
  return LayoutTransfer().result;
}

tLayoutResult Load(const char* name) {
  bench::Run([=] { StartLayoutLoad(tFileReader::FindFileId(0, name)); });
  return Finished();
}

void SetUpDialByKeys() {
  Press("MENU ENT ENT DOWN*5 RIGHT DOWN ENT EXIT");  // "Sensor Data", "Voltage"
  Press("ENT RIGHT ENT");                            // "Move"
  bench::Hold("RIGHT", 3000);
  bench::Hold("DOWN", 2000);
  Press("ENT LEFT DOWN*2 ENT DOWN ENT");  // "Analog Gauge"
  Press("RIGHT ENT RIGHT*2 DOWN");        // "Gauge Setup", "Thresholds"
  Press("RIGHT*2 ENT RIGHT*2 UP*2 ENT EXIT");
  Press("UP ENT");  // "Change Size"
  bench::Hold("RIGHT", 3000);
  Press("ENT EXIT EXIT");
  ASSERT_EQ(ShownGroup().front, kGaugesPage);

  const tOverlay dial = Stored().at(0);
  EXPECT_EQ(dial.style, tOverlayStyle::Dial);
  EXPECT_EQ(dial.size, tOverlaySize::Custom);
  EXPECT_EQ(dial.dial.zones[kLowerMinorZone], (tGaugeZone{true, 11, 14}));
  EXPECT_GT(std::min({dial.x, dial.y, dial.width - 100}), 50);
}

void CopyLayout(const char* to, int bytesLeftOut) {
  bench::Run([=] {
    tCardFile file("A:\\Overlay.odx", kFatRead);
    std::vector<std::uint8_t> bytes(file.Size() - bytesLeftOut);
    file.Read(bytes);
    EXPECT_EQ(ReplaceCardFile(to, bytes, {}), tVolumeResult::Done);
  });
}

void ShowDialFromCard() {
  using namespace std::string_view_literals;
  const auto put = [](const char* path, std::string_view bytes) {
    EXPECT_EQ(ReplaceCardFile(path, tByteArray(bytes.begin(), bytes.end()), {}),
              tVolumeResult::Done);
  };
  bench::Run([&] {
    put("A:\\Red.gif", "GIF89a\1\0\1\0\x80\0\0\xFF\0\0\0\0\0,\0\0\0\0\1\0\1\0\0\2\2D\1\0;"sv);
    put("A:\\Red.gdx", "<?xml?><dialinfo><dialsize>300,120</dialsize></dialinfo>");
    tOverlaySet set = LoadOverlayArray(kSlot);
    set.overlays = {tOverlay(set.overlays.at(0).source, tOverlaySize::Small, 0)};
    set.overlays[0].SetStyle(tOverlayStyle::Dial);
    set.overlays[0].dial.imagename = "Red";
    SaveOverlayArray(set);
  });
  ShowPages(tPages::Gauges);
  EXPECT_EQ(ShownFrame()[40 * kScreenWidth + 290], PackRgb({255, 0, 0}));
}

void CustomizePanel() {
  ShowPages(tPages::MapAndData);
  bench::Run([] { tGroupManagerProxy().BeginWindowSelectionAt({550, 300}); });
  Press("ENT UP*3 ENT EXIT EXIT");  // from "Track" to "Altitude"; then no other panel
  const tDataStorageProxy store;
  ASSERT_EQ(store->GetGroupWindowCount(kMapMode, kWithData), 5);
  const tGroupWindow panel = store->GetGroupWindow(kMapMode, kWithData, 4).value();
  EXPECT_EQ(panel.position, tScreenPoint(550, 300));
  EXPECT_EQ(panel.item.data.datatype, kAltitudeData);
  EXPECT_EQ(ShownGroup().front, kMapPage);
}

/** Among the others a graph without room for its plot, and a CDI without a scale. */
void CustomizeInFullGroup() {
  constexpr int kMostWindows = 30;
  const tDataStorageProxy store;
  bench::Run([&] {
    kGpsAlarmSettings.Save({.offCourseLimit = 0});
    Navigator().GoToPosition(tLatLon::Degrees(41.3, -71.5), "Point Judith");
    store->AddGroupWindow(kMapMode, kWithData, {kCdiPage, {0, 0}, {250, 150}, {}});
    while (store->GetGroupWindowCount(kMapMode, kWithData) < kMostWindows) {
      store->AddGroupWindow(kMapMode, kWithData, {kTemperatureGraphPage, {0, 500}, {30, 90}, {}});
    }
  });
  ShowPages(tPages::MapAndData);
  bench::Run([] { tGroupManagerProxy().BeginWindowSelectionAt({550, 300}); });
  Press("ENT");
  ASSERT_EQ(ShownGroup().front, kDataViewerDialog);
  Press("DOWN*2 ENT EXIT EXIT");
  EXPECT_EQ(store->GetGroupWindowCount(kMapMode, kWithData), kMostWindows);
}

void ShowDemoLayout() {
  CopyLayout("A:\\Shop.bdx", 0);
  bench::Run([] {
    tOverlaySet none{kSlot, {}, {}};
    SaveOverlayArray(none);
    DemoMode().Begin();
  });
  EXPECT_EQ(Finished(), tLayoutResult::Done);
  EXPECT_EQ(Stored().size(), 1u);
  bench::Run([] {
    EXPECT_TRUE(LoadOverlayArray(kSonarAndDataSlot).stored) << "or it gets the map's later";
  });
}

TEST(Gauges, AreSetUpAndCarriedOnACard) {
  std::filesystem::remove_all(kFolder);
  std::filesystem::create_directories(kFolder);
  std::filesystem::copy_file(SAMPLE_CARD, kFolder / "card.img");
  SwitchOn();
  ShowPages(tPages::Gauges);
  const std::string empty = Picture();
  SetUpDialByKeys();
  const std::string picture = Picture();
  std::ofstream(kFolder / "picture", std::ios::binary) << picture;

  bench::Run([] { StartLayoutSave(7, "Overlay.odx"); });
  EXPECT_EQ(Finished(), tLayoutResult::NotOpened);
  bench::Run([] { StartLayoutSave(0, "Overlay.odx"); });
  EXPECT_EQ(Finished(), tLayoutResult::Done);

  Press("MENU ENT ENT ENT EXIT");  // "Remove"
  CopyLayout("A:\\Cut.odx", 200);
  EXPECT_EQ(Load("Cut.odx"), tLayoutResult::Damaged);
  EXPECT_EQ(Load("None.odx"), tLayoutResult::NotOpened);
  EXPECT_TRUE(Picture() == empty);
  EXPECT_EQ(Load("Overlay.odx"), tLayoutResult::Done);
  EXPECT_TRUE(Picture() == picture);
  SwitchOff();
}

TEST(Gauges, AreThereAfterPowerOff) {
  SwitchOn();
  ShowPages(tPages::Gauges);
  std::ifstream file(kFolder / "picture", std::ios::binary);
  EXPECT_TRUE(Picture() == std::string(std::istreambuf_iterator(file), {}));

  // The shell may put other pages under the screens that edit a page's boxes.
  Press("MENU ENT ENT RIGHT ENT RIGHT");
  const int x = Stored().at(0).x;
  ShowPages(tPages::Satellites);
  Press("RIGHT*3 ENT LEFT ENT EXIT");
  EXPECT_EQ(ShownGroup().popups, 0);
  EXPECT_EQ(Stored().at(0).x, x);

  ShowDialFromCard();
  CustomizePanel();
  CustomizeInFullGroup();
  ShowDemoLayout();
}

}  // namespace
