#include "ui/shell/shell_bench.h"

#include <utility>

#include "bench/task_bench.h"
#include "graphics/graphics.h"
#include "kernel/component_server.h"
#include "kernel/host/device_keys.h"
#include "kernel/host/frame_buffer.h"
#include "kernel/idle.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/shell/keyserver/key_server.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/shell/shell.h"
#include "ui/shell/small_system.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/data_storage_proxy.h"

namespace {

constexpr int kOnlyShown = 14;
constexpr int kFirstOpaque = 5900;

std::string keys, drawn, lastPicture;
int pictures = 0;

class tNotingWindow : public tWindow {
 public:
  explicit tNotingWindow(const tWindowOrder& order) : tWindow(order) {
    selectable = Key().id != kOnlyShown;
    configurable = Key().kind == kPageWindow && Key().id > 10;
    opaque = Key().id >= kFirstOpaque;
  }
  void HandleKey(int code) override {
    const std::string note = std::to_string(Key().id) + ':' + std::to_string(code) + ' ';
    if (code >= kUpKey && code <= kLastKey) {
      keys += note;
      return;
    }
    tWindow::HandleKey(code);
    if (code < kShowBehind || code > kCovered) return;
    drawn += note;
    // No two pictures are alike, so that each is seen.
    static int length = 0;
    length = length % 350 + 1;
    Canvas().SetColor(kSlotLine, kRed);
    Canvas().DrawHLine(Place().left + 20, Place().top + 50, Place().left + 20 + length);
    Canvas().SetLogicalColor(kSlotLine, kColourText);
  }
};

void AddPage(int group, int id, tScreenPoint at, tScreenPoint size) {
  tGroupWindow page;
  page.key = {kPageWindow, id};
  page.position = at;
  page.size = size;
  tDataStorageProxy()->AddGroupWindow(3, group, page);
}

void Prepare() {
  StartShell();
  StartSmallSystem();
  AddWindow<tNotingWindow>({kPageWindow, kAnyWindowId});
  AddWindow<tNotingWindow>({kDialogWindow, kAnyWindowId});
  AddWindow<tNotingWindow>({kAlarmWindow, kAnyWindowId});
  AddWindow<tNotingWindow>({kSteeringWindow, kAnyWindowId});
  kLanguageSetting.Save({tLanguage::English});
  AddPage(0, 10, {0, 0}, {800, 600});
  AddPage(1, 11, {0, 0}, {400, 300});
  AddPage(1, 12, {400, 0}, {400, 300});
  AddPage(1, 13, {0, 300}, {400, 300});
  AddPage(1, 14, {400, 300}, {400, 300});
  WatchFrames([] {
    ++pictures;
    lastPicture = std::exchange(drawn, "");
  });
}

constexpr tTaskRow kTable[] = {
    {"Idle", 0, tTaskRow::Task, IdleMain},
    {"ComponentServer", 255, tTaskRow::Task, ComponentServerMain},
    {"Graphics", 180, tTaskRow::Server, StartGraphicsServer},
    {"KeyServer", 200, tTaskRow::Server, StartKeyServer},
    {"EventGenerator", 140, tTaskRow::Task, SmallSystemMain},
    {"GroupManager", 100, tTaskRow::Task, GroupManagerMain},
};

std::string Taken(std::string& notes) {
  std::string all = std::exchange(notes, "");
  if (!all.empty()) all.pop_back();
  return all;
}

}  // namespace

void shell_bench::Begin(int mode, int group) {
  static bool started = false;
  if (!std::exchange(started, true)) bench::Boot(kTable, Prepare);
  Do([=](tGroupManagerProxy& shell) {
    MenuServer().CloseAllMenus();
    shell.CloseAllPopups();
    shell.SelectModeGroup(mode, group);
  });
  bench::Wait(300);
  keys.clear();
  pictures = 0;
}

void shell_bench::Do(const std::function<void(tGroupManagerProxy& shell)>& wish) {
  bench::Run([&] {
    tGroupManagerProxy shell;
    wish(shell);
  });
}

void shell_bench::Hold(tDeviceKey key) {
  MoveDeviceKey(key, tKeyMove::Down);
  bench::Wait(5);
}

void shell_bench::LetGo(tDeviceKey key) {
  MoveDeviceKey(key, tKeyMove::Up);
  bench::Wait(5);
}

void shell_bench::Press(tDeviceKey key) {
  Hold(key);
  LetGo(key);
}

std::string shell_bench::Keys() { return Taken(keys); }

std::string shell_bench::Picture() {
  std::string shown = lastPicture;
  return Taken(shown);
}

int shell_bench::Pictures() { return std::exchange(pictures, 0); }
