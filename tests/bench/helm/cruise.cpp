// An outing that goes on for hours: nothing piles up, and nothing is lost.

#include <malloc.h>

#include <cstdio>

#include "bench/helm/outing_commands.h"
#include "bench/outing/lap.h"
#include "bench/outing/logs.h"
#include "bench/task_bench.h"
#include "core/heap.h"
#include "core/kernel_lock.h"
#include "kernel/mailbox_registry.h"
#include "radar/radar_manager.h"
#include "sonar/sonar_manager.h"
#include "userdata/settings/nav_destination.h"

namespace {

constexpr const char* kLogName = "Cruise";
constexpr int kStretches = 6;

/** Bytes that stay in use while all else comes and goes. Most objects lie on the PC's heap. */
struct tHeapFloor {
  std::int64_t device = INT64_MAX, host = INT64_MAX;

  void Look() {
    const struct mallinfo2 heap = mallinfo2();
    device = std::min<std::int64_t>(device, DeviceHeapBytesInUse());
    host = std::min<std::int64_t>(host, heap.uordblks + heap.hblkhd);
  }
};

void Print(const std::string& when, const tHeapFloor& floor) {
  std::printf("%s: device heap %lld, the PC's %lld\n", when.c_str(),
              static_cast<long long>(floor.device), static_cast<long long>(floor.host));
  std::fflush(stdout);
}

/** Hears the sonar beside the EventGenerator, which does the recording. */
class tPingCounter {
 public:
  tPingCounter() {
    bench::Run([&] { Sonar().Subscribe(tSonarNews::PingData, 0, mailbox.Address(), 1); });
  }
  ~tPingCounter() {
    bench::Run([&] { Sonar().Unsubscribe(tSonarNews::PingData, 0, mailbox.Address()); });
  }
  std::int64_t Count() {
    while (mailbox.GetMail()) ++count;
    return count;
  }

 private:
  tMailbox mailbox;
  std::int64_t count = 0;
};

void DemandSame(const std::string& what, std::int64_t found, std::int64_t sent) {
  std::printf("%s: %lld of %lld\n", what.c_str(), static_cast<long long>(found),
              static_cast<long long>(sent));
  Demand(found == sent && sent > 0, "not all " + what);
}

void CheckLogs(const tLogCounts& sent, int fixes) {
  tPlayedLogs played;
  bench::Run([&] { played = PlayLogs(kLogName); });
  Demand(played.fault.empty(), played.fault);
  std::printf("logs played to their ends: %d\n", played.files);
  DemandSame("pings", played.pings, sent.pings);
  DemandSame("spokes", played.spokes, sent.spokes);
  DemandSame("fixes", played.fixes, fixes);
  // The sweep is faster than the scanner, but never passes the same frame three times.
  Demand(played.longestStill <= 360, "a frame of the scanner is lost");
  const std::string faults = CardFaults(CardInSlot(), false);
  Demand(faults.empty(), faults);
}

/** Caches fill during the first half; what may grow after that is the trail. An open log knows where
 *  its pieces lie, so the PC's heap is judged with the logs closed. */
void CheckHeaps(const std::array<tHeapFloor, kStretches>& floors) {
  constexpr std::int64_t kAllowance = 64 * 1024;
  const tHeapFloor& middle = floors[kStretches / 2];
  tHeapFloor closed;
  closed.Look();
  Print("logs closed", closed);
  Demand(floors.back().device <= middle.device + kAllowance, "the device heap creeps");
  Demand(closed.host <= middle.host + kAllowance, "the PC's heap creeps");
}

void CheckMailboxes() {
  constexpr int kLagging = 100;  // from here on sonar and radar pass a mailbox over
  tKernelLock lock;
  std::printf("most mail in one mailbox: %d\n", MailboxRegistry().MostMailQueued());
  Demand(MailboxRegistry().MostMailQueued() < kLagging, "a mailbox fills");
}

void CheckWay() {
  tNavDestination to;
  bench::Run([&] { to = kNavDestination.Load(); });
  // The unit turns to the next mark a little before the boat does.
  const int ahead = to.legIndex - lap::MarkAhead(Outing().FixesSent());
  Demand(ahead == 0 || ahead == 1, "the unit is on leg " + std::to_string(to.legIndex));
}

void Cruise(const tWords& words) {
  const int seconds = Number(words[0]) * 60;
  tOuting& outing = Outing();
  tPingCounter pings;
  const int fixesBefore = outing.FixesSent();
  const int framesBefore = tCanDriver::FramesReceived();
  const tFullBus::tQuestions questionsBefore = outing.Bus().Questions();
  outing.Record(kLogName);

  std::array<tHeapFloor, kStretches> floors;
  for (tHeapFloor& floor : floors) {
    for (int second = 0; second < seconds / kStretches; ++second) {
      bench::Wait(1000);
      pings.Count();
      floor.Look();
    }
    Print("minute " + std::to_string(outing.FixesSent() / 60), floor);
    const std::string missing = outing.Missing();
    Demand(missing.empty(), missing);
  }
  outing.StopRecording();
  CheckHeaps(floors);

  std::printf("frames of the bus: %d\n", tCanDriver::FramesReceived() - framesBefore);
  const tFullBus::tQuestions questions = outing.Bus().Questions();
  DemandSame("answers on the bus", questions.answered - questionsBefore.answered,
             questions.asked - questionsBefore.asked);
  CheckLogs(
      {.pings = pings.Count(), .spokes = std::int64_t{seconds} * 1000 / tRadarManager::kSweepMs},
      outing.FixesSent() - fixesBefore);
  CheckWay();
  CheckMailboxes();
}

const tCommands kCommands{
    {"cruise", "MINUTES", "goes on with an outing; fails when anything piles up or is lost",
     Cruise},
};

}  // namespace
