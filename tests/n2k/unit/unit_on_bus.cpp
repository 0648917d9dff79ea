#include "n2k/unit/unit_on_bus.h"

#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "graphics/screen_texts.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "instruments/overlays/overlay_set.h"
#include "instruments/overlays/overlay_slots.h"
#include "kernel/host/can_driver.h"
#include "n2k/data/value_text.h"
#include "n2k/devices/bus_data.h"
#include "services/alarms/alarm_id.h"
#include "services/alarms/alarm_manager.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/toolkit/window_names.h"

namespace {

const std::filesystem::path kFolder = testing::TempDir() + "network-" + std::to_string(getpid());

tCanBus& BusOfRunningUnit() {
  static tCanBus* bus = nullptr;
  if (bus) return *bus;
  bus = new tCanBus;
  std::filesystem::create_directories(kFolder);
  std::atexit([] { std::filesystem::remove_all(kFolder); });
  SetProgramPath(kFolder / "Kestrin-10D");
  KeepScreenTexts();
  bench::Boot(TaskTable(), [] {
    tCanDriver::SetLineSource([] { return bus->Plug(); });
    PrepareUnit();
  });
  return *bus;
}

}  // namespace

tUnitOnBus::tUnitOnBus() : bus(BusOfRunningUnit()) {
  bench::Wait(100);
  bench::Run([] { *BusData() = {}; });
  bench::Wait(8000);
  bench::Run([] {
    for (int alarm = 0; alarm < kAlarms; ++alarm) AlarmManager().Clear(alarm);
  });
}

tN2kDevice tUnitOnBus::Device(std::uint8_t address) {
  return Ask([=] {
    const auto data = BusData();
    return data->DeviceAt(address) ? *data->DeviceAt(address) : tN2kDevice();
  });
}

std::string tUnitOnBus::Shown(const tDataIdent& what, std::uint8_t address) {
  const tDeviceDataIdent item(Device(address).ident, what);
  const tFormattedValue text = Ask([&] { return FormatDataValue(item); });
  return (text.unit.IsEmpty() ? text.value : text.value + " " + text.unit).ToUtf8();
}

std::vector<std::string> tUnitOnBus::OnScreen(
    const std::vector<std::pair<tDataIdent, std::uint8_t>>& items) {
  tOverlaySet boxes;
  boxes.slot = GetOverlayArrayIndex(tPages::Gauges, kGaugesPage);
  for (const auto& [what, address] : items) {
    boxes.overlays.emplace_back(tDeviceDataIdent(Device(address).ident, what), tOverlaySize::Large,
                                tOverlay::kShowCaption);
  }
  bench::Run([&] {
    SaveOverlayArray(boxes);
    const tGroupManagerProxy shell;
    shell.CloseAllPopups();
    shell.SelectModeGroup(tPages::Satellites);
    shell.SelectModeGroup(tPages::Gauges);
  });
  bench::Wait(1000);
  return ScreenTexts();
}

void tUnitOnBus::ChangeCard(const std::string& name, const std::string& bytes) {
  std::filesystem::remove(kFolder / "card.img");
  if (!name.empty()) {
    std::ofstream(kFolder / name, std::ios::binary) << bytes;
    const std::string line = "PATH=$PATH:/sbin:/usr/sbin; cd " + kFolder.string() +
                             " && mkfs.fat -C new.img 4096 >/dev/null && mcopy -i new.img " + name +
                             " :: && mv new.img card.img";
    ASSERT_EQ(std::system(line.c_str()), 0);
  }
  bench::Wait(3000);
}

std::string tUnitOnBus::TakeAlarm() {
  return Ask([] {
    // Those of the receiver come and go as the tests' boats do.
    for (int alarm = 0; alarm < kBusDeviceAlarm; ++alarm) AlarmManager().Clear(alarm);
    const auto top = AlarmManager().Top();
    if (top) AlarmManager().Acknowledge(top->id);
    return top ? top->text.ToUtf8() : "";
  });
}
