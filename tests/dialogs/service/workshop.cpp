#include "dialogs/service/workshop.h"

#include <unistd.h>

#include <cstring>
#include <fstream>
#include <random>

#include "graphics/screen_texts.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "kernel/host/can_driver.h"
#include "kernel/host/serial_ports.h"
#include "kernel/start.h"
#include "services/alarms/alarm_id.h"
#include "services/alarms/alarm_manager.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/toolkit/window_names.h"

namespace {

namespace fs = std::filesystem;

const fs::path kFolder = testing::TempDir() + "workshop-" + std::to_string(getpid());
std::string device;

bool Sh(const std::string& command) {
  const std::string line = "PATH=$PATH:/sbin:/usr/sbin; cd " + kFolder.string() + " && " + command;
  return std::system(line.c_str()) == 0;
}

/** The unit formats a card with a partition table, behind which the PC's tools don't look. */
void CutOutVolume(const std::string& card) {
  constexpr std::size_t kSector = 512, kFirstPartition = 454;
  const bool isVolume = card[0] == '\xEB';
  std::uint32_t start = 0;
  if (!isVolume) std::memcpy(&start, &card[kFirstPartition], sizeof start);
  std::ofstream(kFolder / "volume.img", std::ios::binary) << card.substr(start * kSector);
}

void ClearAlarms() {
  bench::Run([] {
    for (int alarm = 0; alarm < kAlarms; ++alarm) AlarmManager().Clear(alarm);
    Shell().CloseWindow(kUnknownCardDialog);
  });
  bench::Wait(100);
}

}  // namespace

tWorkshop::tWorkshop() {
  if (!fs::exists(Stick())) {
    fs::create_directories(Stick());
    std::atexit([] { fs::remove_all(kFolder); });
    std::ofstream(kFolder / "Kestrin-10D.ini") << "[DRIVES]\nB=" << Stick().string() << "\n"
                                               << "[ETHERNET]\nInterface=\n";
    SetProgramPath(kFolder / "Kestrin-10D");
    KeepScreenTexts();
    bench::Boot(TaskTable(), [] {
      tCanDriver::SetLineSource([] { return Bus().Plug(); });
      tSerialPorts::SetLineSource([](int port) -> std::unique_ptr<host::SerialLine> {
        if (port == 0) return ReceiverCable().Plug();
        if (port != 1) return nullptr;
        return device.empty() ? Cable().Plug() : host::OpenSerialLine(device);
      });
      PrepareUnit();
    });
    bench::Wait(3000);
    bench::Run([] { tGroupManagerProxy().SetLanguage(tLanguage::English); });
    bench::Wait(100);
  }
  ClearAlarms();
  bench::Run([] {
    AlarmManager().SetEnabled(false);
    tGroupManagerProxy().CloseAllPopups();
    tGroupManagerProxy().SelectModeGroup(tPages::Gauges);  // of which there are none
  });
  bench::Wait(100);
}

void tWorkshop::InsertCard(const tFiles& files, bool isFormatted) {
  fs::remove(kFolder / "card.img");
  bench::Wait(2100);
  ASSERT_TRUE(
      Sh(isFormatted ? "mkfs.fat -n TRIP -C new.img 4096 >/dev/null" : "truncate -s 4M new.img"));
  for (const auto& [name, bytes] : files) {
    std::ofstream(kFolder / "file", std::ios::binary) << bytes;
    ASSERT_TRUE(Sh("mcopy -i new.img file '::" + name + "'"));
  }
  fs::rename(kFolder / "new.img", kFolder / "card.img");
  bench::Wait(2100);
  ClearAlarms();
}

void tWorkshop::TearFirstFile() {
  constexpr std::size_t kTable = 512, kEntries20And21 = 30;
  std::string card = ReadFile(kFolder / "card.img");
  card.replace(kTable + kEntries20And21, 3, "\xFF\xFF\xFF");
  fs::remove(kFolder / "card.img");
  bench::Wait(2100);
  std::ofstream(kFolder / "card.img", std::ios::binary) << card;
  bench::Wait(2100);
  ClearAlarms();
}

void tWorkshop::Browse(const tFiles& files) {
  bench::Run([] { tGroupManagerProxy().CloseAllPopups(); });
  InsertCard(files);
  bench::Run([] { Shell().OpenWindow(kBrowseFilesDialog); });
  bench::Wait(100);
}

tWorkshop::tFiles tWorkshop::FilesOnCard() {
  bench::Wait(1000);
  CutOutVolume(ReadFile(kFolder / "card.img"));
  EXPECT_TRUE(Sh("fsck.fat -n volume.img >fsck.txt")) << ReadFile(kFolder / "fsck.txt");
  Sh("rm -rf out; mkdir out; mcopy -i volume.img '::*' out 2>/dev/null");
  tFiles files;
  for (const auto& file : fs::directory_iterator(kFolder / "out")) {
    files[file.path().filename()] = ReadFile(file.path());
  }
  return files;
}

std::string tWorkshop::CardLabel() {
  CutOutVolume(ReadFile(kFolder / "card.img"));
  Sh("mlabel -i volume.img -s :: >label.txt");
  return ReadFile(kFolder / "label.txt");
}

fs::path tWorkshop::Stick() { return kFolder / "stick"; }

std::string tWorkshop::Screen() {
  bench::Wait(250);
  std::string screen;
  for (const std::string& text : ScreenTexts()) screen += text + " ";
  std::ranges::replace(screen, '\n', ' ');
  return screen;
}

std::string tWorkshop::ReadFile(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

std::string tWorkshop::Noise(std::size_t size) {
  std::string bytes(size, 0);
  std::ranges::generate(bytes, std::minstd_rand(size));
  return bytes;
}

tSerialCable& tWorkshop::Cable() {
  static auto& cable = *new tSerialCable;
  return cable;
}

tSerialCable& tWorkshop::ReceiverCable() {
  static auto& cable = *new tSerialCable;
  return cable;
}

void tWorkshop::UseDevice(const std::string& path) { device = path; }

tCanBus& tWorkshop::Bus() {
  static auto& bus = *new tCanBus;
  return bus;
}
