#include <algorithm>
#include <filesystem>
#include <fstream>
#include <optional>

#include "bench/factory_files.h"
#include "bench/helm/helm.h"
#include "bench/helm/monkey.h"
#include "bench/helm/ports.h"
#include "bench/helm/screen_shot.h"
#include "bench/sound_recorder.h"
#include "bench/task_bench.h"
#include "core/trace.h"
#include "graphics/screen_texts.h"
#include "host/ini_file.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "kernel/host/device_keys.h"
#include "kernel/host/device_model.h"
#include "kernel/start.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "userdata/storage_tasks.h"

namespace {

std::string model = "Mareva-10D";
std::filesystem::path folder;
std::filesystem::path temporaryFolder;
bool started = false;
std::optional<tSoundRecorder> ears;

tDeviceKey Key(const std::string& name) {
  constexpr const char* kNames[kDeviceKeys] = {"UP",  "DOWN", "LEFT",  "RIGHT", "MENU", "EXIT",
                                               "ENT", "WPT",  "PAGES", "ZOUT",  "ZIN",  "PWR"};
  const auto* found = std::ranges::find(kNames, name);
  if (found == std::end(kNames)) throw tScriptError("no such key: " + name);
  return static_cast<tDeviceKey>(found - kNames);
}

void MakeFolder() {
  if (folder.empty()) {
    std::string fresh = std::filesystem::temp_directory_path() / "helm-XXXXXX";
    if (!mkdtemp(fresh.data())) throw tScriptError("no temporary folder");
    folder = temporaryFolder = fresh;
  }
  std::filesystem::create_directories(folder);
}

void InsertCard(const tWords& words) {
  if (words[0] != "0") throw tScriptError("no such slot: " + words[0]);
  MakeFolder();
  const auto slot = folder / "card.img";
  const bool isImage = words[1] != "none";
  if (isImage && !std::filesystem::exists(words[1]))
    throw tScriptError("no such file: " + words[1]);
  std::error_code isNoSuchSlot;
  if (isImage && std::filesystem::equivalent(words[1], slot, isNoSuchSlot)) return;  // already in
  std::filesystem::remove(slot);
  if (isImage) std::filesystem::create_symlink(std::filesystem::absolute(words[1]), slot);
}

void Start(const tWords& words) {
  if (started) throw tScriptError("the instrument runs already");
  MakeFolder();
  bench::AddFactoryFiles(folder);
  SetProgramPath(folder / model);
  // Left to itself, the unit would take the PC's own network for its Ethernet.
  if (!host::ReadIni(HostFiles().settings, "ETHERNET", "Interface")) {
    host::WriteIni(HostFiles().settings, "ETHERNET", "Interface", "");
  }
  ChooseTestMode(words);
  KeepScreenTexts();
  bench::Boot(TaskTable(), [] {
    ConnectPorts();
    ears.emplace();
    PrepareUnit();
    if (IsUserDataInUse()) throw tScriptError("another program runs this unit");
  });
  started = true;
}

void Press(const tWords& words) {
  constexpr int kUsualPressMs = 100;
  for (const std::string& word : words) {
    const std::size_t star = word.find('*');
    const tDeviceKey key = Key(word.substr(0, star));
    for (int n = star == word.npos ? 1 : Number(word.substr(star + 1)); n > 0; --n) {
      MoveDeviceKey(key, tKeyMove::Down);
      bench::Wait(kUsualPressMs);
      MoveDeviceKey(key, tKeyMove::Up);
      bench::Wait(kUsualPressMs);
    }
  }
}

void Move(const tWords& words, tKeyMove move) {
  MoveDeviceKey(Key(words[0]), move);
  bench::Wait(5);
}

void SaveSound(const tWords& words) {
  ears->Record();
  bench::Wait(Number(words[1]));
  if (!ears->Save(words[0])) throw tScriptError("cannot write " + words[0]);
}

void SaveTrace(const tWords& words) {
  std::ofstream file(words[0]);
  for (int line = kTraceLines; line-- > 0;) {
    if (const std::string text = TraceLine(line); !text.empty()) file << text << '\n';
  }
  if (!file.flush()) throw tScriptError("cannot write " + words[0]);
}

void PowerOff(const tWords&) {
  constexpr int kLongestMs = 60000;
  RequestPowerOff();
  for (int ms = 0; !QuitFlag(); ms += 100) {
    if (ms > kLongestMs) throw tScriptError("the instrument is still on after a minute");
    bench::Wait(100);
  }
}

/** Fails unless two numbers are the ones that are shown. */
void Expect(const tWords& words, int first, int second) {
  if (Number(words[0]) == first && Number(words[1]) == second) return;
  throw tScriptError("it is " + std::to_string(first) + " " + std::to_string(second));
}

void OpenWindow(const tWords& words) {
  tWindowKey key;
  key.kind = static_cast<decltype(key.kind)>(Number(words[0]));
  key.id = static_cast<decltype(key.id)>(Number(words[1]));
  bench::Run([key] { Shell().OpenWindow(key); });
}

const tCommands kCommands{
    {"model", "NAME", "the name the program is started under",
     [](const tWords& words) { model = words[0]; }, true},
    {"dir", "PATH", "the folder that stands for the program's own; a new one if none is named",
     [](const tWords& words) { folder = words[0]; }, true},
    {"start", "[WORDS]", "switches on, with the words of the command line", Start, true},
    {"key", "NAME[*N]...",
     "presses and releases UP DOWN LEFT RIGHT MENU EXIT ENT WPT PAGES ZOUT ZIN PWR", Press},
    {"down", "NAME", "presses a key", [](const tWords& words) { Move(words, tKeyMove::Down); }},
    {"up", "NAME", "releases it", [](const tWords& words) { Move(words, tKeyMove::Up); }},
    {"wait", "MS", "lets instrument time pass",
     [](const tWords& words) { bench::Wait(Number(words[0])); }},
    {"serial", "N HOW WHAT", "send FILE, save FILE, or a check: rate BAUD, sends TEXT, omits TEXT",
     UseSerialPort},
    {"can", "send|save FILE", "the same for the CAN bus, with candump logs", UseCanPort},
    {"card", "N FILE|none", "a card image into slot N (0), or none", InsertCard, true},
    {"alarm", "ID", "raises an alarm, as a service would",
     [](const tWords& words) {
       const int alarm = Number(words[0]);
       bench::Run([alarm] { System().RaiseAlarm(alarm); });
     }},
    {"open", "KIND ID", "opens a window by its key", OpenWindow},
    {"front", "KIND ID", "fails unless this window is on top",
     [](const tWords& words) { Expect(words, ShownGroup().front.kind, ShownGroup().front.id); }},
    {"page", "MODE GROUP", "fails unless these pages are shown",
     [](const tWords& words) { Expect(words, ShownGroup().mode, ShownGroup().group); }},
    {"monkey", "PRESSES SEED", "presses random keys, and fails when the unit no longer obeys",
     [](const tWords& words) {
       LetMonkeyPlay(Number(words[0]), static_cast<unsigned>(Number(words[1])));
     }},
    {"shot", "FILE.png", "the screen", [](const tWords& words) { SaveScreen(words[0]); }},
    {"sound", "FILE.wav MS", "what is heard while so much time passes", SaveSound},
    {"trace", "FILE", "the debug trace", SaveTrace},
    {"poweroff", "", "switches off, and fails when that takes longer than a minute", PowerOff},
};

}  // namespace

bool HasStarted() { return started; }

std::string UnitFolder() {
  MakeFolder();
  return folder;
}

void CleanUp() {
  std::error_code ignored;
  if (!temporaryFolder.empty()) std::filesystem::remove_all(temporaryFolder, ignored);
}
