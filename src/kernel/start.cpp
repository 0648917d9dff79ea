#include "kernel/start.h"

#include <mutex>
#include <utility>

#include "core/first_settings.h"
#include "kernel/host/device_model.h"
#include "kernel/host/frame_buffer.h"
#include "kernel/mailbox_registry.h"
#include "kernel/scheduler.h"
#include "kernel/server_loop.h"
#include "kernel/task.h"
#include "kernel/task_load.h"
#include "kernel/tick.h"

namespace {

std::mutex quitLock;
bool quit = false;
std::function<void()> whenQuit = [] {};

void Walk(std::span<const tTaskRow> table) {
  for (const tTaskRow& row : table) {
    if (!row.entry) continue;
    if (row.kind == tTaskRow::Server) {
      row.entry();
    } else {
      StartTask(CreateTask(row.priority, row.name, row.entry));
    }
  }
  ServeMail();
}

}  // namespace

void StartKernel(std::span<const tTaskRow> table) {
  ClearFrameBuffer();
  BeginWith24Hours(GetProductBrand() == tBrand::Altavane);
  AddTickDuty(KernelDuty, 100, [](int) {
    MailboxRegistry().ServiceTimeouts();
    scheduler::Service();
    task_load::Service();
  });
  StartTask(CreateTask(250, "Initialization", [table] { Walk(table); }));
}

void SetQuitFlag() {
  std::lock_guard hold(quitLock);
  quit = true;
  whenQuit();
}

bool QuitFlag() {
  std::lock_guard hold(quitLock);
  return quit;
}

void WatchQuitFlag(std::function<void()> onQuit) {
  std::lock_guard hold(quitLock);
  whenQuit = std::move(onQuit);
  if (quit) whenQuit();
}
