// gauge_gallery FOLDER [CANDUMP]: pictures of the gauges page with every style and size of box, by
// day and by night; with a recording of a boat's network also of what its devices measure.

#include <cmath>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "bench/boat/bus_boat.h"
#include "bench/picture_file.h"
#include "bench/task_bench.h"
#include "bench/unit_keys.h"
#include "graphics/graphics.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "instruments/overlays/overlay_set.h"
#include "kernel/host/can_driver.h"
#include "kernel/host/frame_buffer.h"
#include "n2k/data/catalogue.h"
#include "n2k/devices/bus_data.h"
#include "nav/navigator/navigator.h"
#include "services/eventgen/event_generator.h"
#include "services/sensors/sonar_member.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/gps_receiver.h"

namespace {

using enum tOverlaySize;
using enum tOverlayStyle;
using tBoxes = std::vector<tOverlay>;

std::filesystem::path folder;

tOverlay Box(const tDeviceDataIdent& item, tOverlayStyle style, tOverlaySize size) {
  tOverlay box(item, size, tOverlay::kShowCaption);
  if (!box.IsTrimTabs()) box.SetStyle(style);
  return box;
}

tOverlay Box(int type, tOverlayStyle style, tOverlaySize size) {
  return Box(tDeviceDataIdent(DataIdent(type)), style, size);
}

void Shoot(const std::string& name, const tBoxes& boxes, int group = 1) {
  for (const int mode : {0, 2}) {
    bench::Run([&] {
      tOverlaySet set{19, boxes, {}};
      SaveOverlayArray(set);
      tScreenOptions options;
      options.displayMode = mode;
      tGraphics::SetScreenOptions(options);
      tGroupManagerProxy().SelectModeGroup(1, group);
    });
    bench::Wait(1000);
    while (ShownGroup().popups > 0) bench::Press("EXIT");
    WritePng(folder / (name + (mode ? "-night.png" : "-day.png")), ShownFrame().data(),
             kScreenWidth, kScreenHeight, kScreenWidth);
  }
}

tBoxes Sizes() {
  tBoxes boxes;
  for (const auto style : {Digital, Dial}) {
    for (const auto size : {Small, Medium, Large, Enormous})
      boxes.push_back(Box(kSpeedData, style, size));
  }
  boxes.push_back(Box(kLatitudeData, Digital, Large));
  boxes.push_back(Box(kLocalTimeData, Digital, Medium));
  boxes.push_back(Box(kDestinationData, Digital, Enormous));
  return boxes;
}

tBoxes Dials() {
  tBoxes boxes;
  for (int scheme = 0; scheme < 5; ++scheme) {
    boxes.push_back(Box(kSpeedData, Dial, Medium));
    boxes.back().dial.colorscheme = static_cast<tGaugeColours>(scheme);
    boxes.back().dial.needletype = scheme % 4;
  }
  for (const int type : {kTrackData, kLocalTimeData, kSupplyVoltageData, kFuelRemainingData,
                         kSpeedData, kSpeedData, kSpeedData}) {
    boxes.push_back(Box(type, Dial, Medium));
  }
  boxes[9].dial.transparency = 100;
  boxes[10].dial.showbezel = false;
  boxes[11].dial.dialstyle = tDialStyle::Counter;
  return boxes;
}

tBoxes Sliders() {
  tBoxes boxes;
  for (int i = 0; i < 12; ++i) {
    tOverlay& box =
        boxes.emplace_back(Box(kSpeedData, Slider, static_cast<tOverlaySize>(1 + i / 3)));
    box.dial.needletype = i % 3;
    box.dial.colorscheme = static_cast<tGaugeColours>(i % 5);
    if (i % 2 == 0) continue;
    box.dial.needledir = static_cast<int>(tFillDirection::LeftToRight);
    box.width = 1;
  }
  boxes.resize(10);
  boxes.insert(boxes.begin(), Box(kTrimTabsData, Slider, Small));
  return boxes;
}

/** The small pages, in a group of their own, on the way to a destination and in changing water. */
void ShootPanels() {
  constexpr int kGroup = 9;
  bench::Run([] {
    const auto add = [](const tWindowKey& key, int x, int y, tScreenPoint size,
                        int type = kNoData) {
      tDataStorageProxy()->AddGroupWindow(1, kGroup,
                                          {key, {x, y}, size, tDeviceDataIdent(DataIdent(type))});
    };
    add(kTemperatureGraphPage, 0, 0, {550, 450});
    add(kCdiPage, 550, 0, {250, 150});
    add(kDepthPanelPage, 550, 150, {250, 150});
    add(kDataPanelPage, 550, 300, {250, 150}, kOffCourseData);
    add(kDataPanelPage, 550, 450, {250, 150}, kLocalTimeData);
    add(kDataPanelPage, 275, 450, {275, 150}, kSteerArrowData);
    add(kDataPanelPage, 0, 450, {275, 150}, kDestinationData);
    Navigator().GoToPosition(tLatLon::Degrees(41.3, -71.5), "Point Judith");

    const auto guard = Guard();
    for (int second = 0; second < 1000; ++second) {
      const auto wave = static_cast<float>(std::sin(second / 90.0));
      const bool hasGap = second > 600 && second < 650;
      SonarMember().temperatures.Add(second * 1000,
                                     {{{10 + wave, !hasGap}, {13 - wave / 2, true}}});
    }
  });
  Shoot("panels", {}, kGroup);
}

tBoxes Engines() {
  tBoxes boxes;
  const auto add = [&](int type, int modifier, int engine, tOverlayStyle style, tOverlaySize size) {
    for (const auto& item : CollectDataSources(DataIdent(type, modifier, engine), true, true)) {
      boxes.push_back(Box(item, style, size));
    }
  };
  bench::Run([&] {
    for (const int engine : {0, 1}) {
      add(kEngineRpmData, 0, engine, Dial, Large);
      add(kAlternatorData, 0, engine, Dial, Medium);
      add(kTemperatureData, kEngineTemperature, engine, Digital, Medium);
      add(kPressureData, kOilPressure, engine, Digital, Medium);
      add(kFuelRateData, 0, engine, Digital, Medium);
    }
    for (const int engine : {0, 1}) add(kEngineTrimData, 0, engine, Slider, Large);
  });
  return boxes;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 2) return 2;
  folder = argv[1];
  std::filesystem::remove_all(folder / "unit");
  std::filesystem::create_directories(folder / "unit");
  std::filesystem::copy_file(SAMPLE_CARD, folder / "unit" / "card.img");
  SetProgramPath(folder / "unit" / "Mareva-10D");
  static tCanBus bus;
  bench::Boot(TaskTable(), [] {
    tCanDriver::SetLineSource([] { return bus.Plug(); });
    PrepareUnit();
  });
  bench::Run([] {
    tGpsSimulator boat = kGpsSimulator.Load();
    boat.speed = 32;
    boat.simulating = true;
    kGpsSimulator.Save(boat);
  });
  bench::Wait(5000);
  Shoot("sizes", Sizes());
  Shoot("dials", Dials());
  Shoot("sliders", Sliders());
  ShootPanels();
  if (argc > 2) {
    std::ostringstream log;
    log << std::ifstream(argv[2]).rdbuf();
    // The engines of twin-engines.log had claimed their addresses before the recording began.
    tBusBoat boat(bus);
    for (const std::uint8_t address : {56, 86}) boat.Add({address, {.function = 130}});
    bench::Wait(500);
    bench::Run([] { BusData()->fuel.SetLayout({3}); });
    bus.Play(log.str());
    bench::Wait(20000);
    Shoot("engines", Engines());
  }
  std::_Exit(0);  // the unit's tasks still run
}
