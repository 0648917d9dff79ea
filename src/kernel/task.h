#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

/** The kernel runs one task at a time, the most urgent that is ready (priority 0 to 255). A task
 *  gives way at safe points only: a kernel call, the outermost KernelUnlock, a heap call and
 *  KernelSafePoint. Equals take turns every 100 ms. */
class tTask;

/** A task whose host thread runs `entry` when its turn comes. Tasks live as long as the program. */
tTask* CreateTask(int priority, const char* name, std::function<void()> entry);
/** Makes a created task ready; a more urgent one runs before this returns. */
void StartTask(tTask* task);
tTask* CurrentTask();
const char* TaskName(const tTask* task);

/** Sleeps in steps of 100 ms; below that it only lets more urgent tasks run. */
void TaskSleep(int ms);

/** Raises the calling task's own priority for a while (ms -1: until the end is called). */
void TaskStartPriorityBoost(int priority, int ms);
void TaskEndPriorityBoost();

/** A thread that is no task (the window, a serial reader, the tick, sound) enters the firmware as
 *  an interrupt: it holds the kernel lock for the life of this object, may post messages and set
 *  event flags, and never waits. Tasks made ready run at the running task's next safe point. */
class tInterrupt {
 public:
  tInterrupt();
  ~tInterrupt();
  tInterrupt(const tInterrupt&) = delete;
  tInterrupt& operator=(const tInterrupt&) = delete;
};
bool InInterrupt();

/** One line for each task and one ("IRQ") for interrupts: time used in the last whole second.
 *  Measured while gDebugMode is on. */
struct tTaskLoad {
  std::string name;
  int microseconds;
};
std::vector<tTaskLoad> TaskLoads();

/** The longest time that a task ran without a safe point since the last call, and who called when it
 *  ended. Measured from the first call on. */
struct tLongestRun {
  std::string task;
  int microseconds = 0;
  std::string stack;
};
tLongestRun TakeLongestRun();
