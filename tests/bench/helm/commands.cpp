#include <algorithm>
#include <charconv>
#include <filesystem>
#include <fstream>

#include "bench/helm/helm.h"
#include "bench/helm/ports.h"
#include "bench/helm/screen_shot.h"
#include "bench/task_bench.h"
#include "core/trace.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "kernel/host/device_keys.h"
#include "kernel/host/device_model.h"
#include "kernel/start.h"

namespace {

std::string model = "Mareva-10D";
std::filesystem::path folder;
std::filesystem::path temporaryFolder;
bool started = false;

int Number(const std::string& word) {
  int value = 0;
  const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
  if (error != std::errc() || end != word.data() + word.size() || value < 0) {
    throw tScriptError("not a number: " + word);
  }
  return value;
}

tDeviceKey Key(const std::string& name) {
  constexpr const char* kNames[kDeviceKeys] = {"UP",  "DOWN", "LEFT",  "RIGHT", "MENU", "EXIT",
                                               "ENT", "WPT",  "PAGES", "ZOUT",  "ZIN",  "PWR"};
  const auto* found = std::ranges::find(kNames, name);
  if (found == std::end(kNames)) throw tScriptError("no such key: " + name);
  return static_cast<tDeviceKey>(found - kNames);
}

void Start(const tWords& words) {
  if (started) throw tScriptError("the instrument runs already");
  if (folder.empty()) {
    std::string fresh = std::filesystem::temp_directory_path() / "helm-XXXXXX";
    if (!mkdtemp(fresh.data())) throw tScriptError("no temporary folder");
    folder = temporaryFolder = fresh;
  }
  std::filesystem::create_directories(folder);
  SetProgramPath(folder / model);
  std::string commandLine;
  for (const std::string& word : words) commandLine += word + ' ';
  ChooseTestMode(commandLine);
  ConnectPorts();
  PrepareUnit();
  bench::Boot(TaskTable());
  started = true;
}

void Press(const tWords& words) {
  constexpr int kUsualPressMs = 100;
  MoveDeviceKey(Key(words[0]), tKeyMove::Down);
  bench::Wait(kUsualPressMs);
  MoveDeviceKey(Key(words[0]), tKeyMove::Up);
  bench::Wait(kUsualPressMs);
}

void Move(const tWords& words, tKeyMove move) {
  MoveDeviceKey(Key(words[0]), move);
  bench::Wait(5);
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

struct tCommand {
  const char* name;
  std::size_t fewestWords, mostWords;
  bool needsStart;
  void (*run)(const tWords& words);
};

constexpr tCommand kCommands[] = {
    {"model", 1, 1, false, [](const tWords& words) { model = words[0]; }},
    {"dir", 1, 1, false, [](const tWords& words) { folder = words[0]; }},
    {"start", 0, 9, false, Start},
    {"key", 1, 1, true, Press},
    {"down", 1, 1, true, [](const tWords& words) { Move(words, tKeyMove::Down); }},
    {"up", 1, 1, true, [](const tWords& words) { Move(words, tKeyMove::Up); }},
    {"wait", 1, 1, true, [](const tWords& words) { bench::Wait(Number(words[0])); }},
    {"serial", 3, 3, true, UseSerialPort},
    {"can", 2, 2, true, UseCanPort},
    {"card", 2, 2, true,
     [](const tWords&) { throw tScriptError("the unit has no card slots yet"); }},
    {"shot", 1, 1, true, [](const tWords& words) { SaveScreen(words[0]); }},
    {"trace", 1, 1, true, SaveTrace},
    {"poweroff", 0, 0, true, PowerOff},
};

}  // namespace

void RunCommand(const tWords& words) {
  const auto* command = std::ranges::find(kCommands, words[0], &tCommand::name);
  if (command == std::end(kCommands)) throw tScriptError("no such command");
  const tWords rest(words.begin() + 1, words.end());
  if (rest.size() < command->fewestWords || rest.size() > command->mostWords) {
    throw tScriptError("wrong number of words");
  }
  if (command->needsStart && !started) throw tScriptError("the instrument has not started");
  SavePorts();  // before a "save" starts a file
  command->run(rest);
  SavePorts();
}

void CleanUp() {
  std::error_code ignored;
  if (!temporaryFolder.empty()) std::filesystem::remove_all(temporaryFolder, ignored);
}
