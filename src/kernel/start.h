#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

/** One row of the task table, in start order. */
struct tTaskRow {
  const char* name;
  int priority;
  /** A task's entry runs on a thread of its own; a server's runs once, inside the walk, and calls
   *  StartServer. A row without an entry is passed over. */
  enum { Task, Server } kind;
  void (*entry)();
};

/** Files that stand next to the program and carry its name. */
struct tHostFiles {
  std::string folder;
  std::string dataStore;    // ".dat"
  std::string settings;     // ".ini"
  std::string deviceImage;  // ".fl0"
};
const tHostFiles& HostFiles();
/** Cuts the extension of the path's last component only. */
void SetProgramPath(const std::string& programPath);

/** What the unit was started for: a word on the command line makes it a test unit, which raises no
 *  alarms. Chosen before the kernel starts. */
enum class tTestMode { None, Test, LcdTest, TuningTest };
tTestMode TestMode();
/** "TEST", "LCDTEST" or "TUNINGTEST"; of several the last in this order counts. */
void ChooseTestMode(const std::vector<std::string>& arguments);

/** Starts the `Initialization` task, which walks the table and then serves the servers' mail.
 *  Returns at once. Time stands still until StartTick (kernel/tick.h). */
void StartKernel(std::span<const tTaskRow> table);

/** The unit is off: the last step of the power-off. */
void SetQuitFlag();
bool QuitFlag();
/** Who ends the program then, on any thread; told at once when the unit is off already. */
void WatchQuitFlag(std::function<void()> onQuit);
