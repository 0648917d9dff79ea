// An outing that ends in SIGKILL or a power cut of the PC, and what the next start finds. One life of the unit is:
//
//     doom SEED, start, aftermath, outing, chores

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <random>

#include "bench/helm/chores.h"
#include "bench/helm/outing_commands.h"
#include "bench/helm/write_watch.h"
#include "bench/outing/logs.h"
#include "bench/task_bench.h"
#include "host/clock.h"
#include "radar/logs/radar_log_recorder.h"

namespace {

constexpr int kMinuteMs = 60000;
constexpr int kChoreMs = 1000;
/** All is saved each minute, which takes a moment. */
constexpr int kSafeMs = kMinuteMs + kChoreMs;

/** What one life leaves to the next, in a file. */
struct tWill {
  int safeChore = 0;  // the last that was older than a minute
  int begunChore = 0;
  tLogCounts committed;
} will;
std::string willFile;
std::map<std::int64_t, int> choresByTime;

/** Only a write changes what the next start finds, and most of them are the logs' records. So the
 *  moment is chosen among the writes of one kind, after a random time. */
struct tDoom {
  enum tKind { AnyWrite, UserData, CardTables, Kinds } kind = AnyWrite;
  std::int64_t afterMs = 0;
  int writes = 0;
  std::optional<int> percentWritten;  // for a power cut

  bool Counts(const tFileWrite& write) const {
    if (kind == CardTables) return write.isToCard && write.bytes <= 512;
    return kind == AnyWrite || !write.isToCard;
  }
} doom;

/** Comes behind the real recorders, and so knows what they have committed. */
class tWitness : public tLogRecorder {
  void WritePing(const tSonarPing&) override { Count(heard.pings); }
  void WriteSpoke(const tRadarSpoke&) override { Count(heard.spokes); }
  void Flush() override { will.committed = heard; }

  static void Count(std::int64_t& count) { count += RadarLogRecorder().IsRecording(); }
  tLogCounts heard;
};

void Die(const tFileWrite& write) {
  const std::int64_t now = host::TheClock().Milliseconds();
  for (const auto& [ms, chore] : choresByTime) {
    if (ms < now - kSafeMs) will.safeChore = chore;
  }
  const auto [pings, spokes] = will.committed;
  std::ofstream(willFile) << will.safeChore << ' ' << will.begunChore << ' ' << pings << ' '
                          << spokes << '\n';
  std::printf("%s after %.3f s, writing %zu bytes to the %s\n",
              doom.percentWritten ? "power cut" : "killed", static_cast<double>(now) / 1000,
              write.bytes, write.isToCard ? "card" : "user data");
  std::fflush(stdout);
  write.begin();
  if (doom.percentWritten) CutPower(*doom.percentWritten);
  std::raise(SIGKILL);
}

void Doom(const tWords& words) {
  willFile = UnitFolder() + "/will";
  auto& [pings, spokes] = will.committed;
  std::ifstream(willFile) >> will.safeChore >> will.begunChore >> pings >> spokes;
  const std::string faults =
      std::filesystem::exists(CardInSlot()) ? CardFaults(CardInSlot(), true) : "";
  Demand(faults.empty(), faults);
  if (words.empty()) return;

  std::mt19937 random(static_cast<unsigned>(Number(words[0])));
  doom.kind = static_cast<tDoom::tKind>(random() % tDoom::Kinds);
  // Logs are committed after five minutes; until then no table of the card changes.
  const int latestMs = (doom.kind == tDoom::CardTables ? 5 : 7) * kMinuteMs;
  doom.afterMs = random() % 4 == 0 ? 0 : static_cast<int>(random() % latestMs);
  const unsigned mostWrites = 1U << random() % (doom.kind == tDoom::CardTables ? 7 : 9);
  doom.writes = static_cast<int>(random() % mostWrites);
  if (random() % 2 == 0) doom.percentWritten = static_cast<int>(random() % 100);
  WatchWrites([](const tFileWrite& write) {
    const bool isDue = host::TheClock().Milliseconds() >= doom.afterMs && doom.Counts(write);
    if (isDue && doom.writes-- == 0) Die(write);
    return true;
  });
}

void CheckAftermath(const tWords&) {
  bench::Wait(1000);
  std::string missing;
  tPlayedLogs played;
  bench::Run([&] {
    missing = tChores().Missing(will.safeChore, will.begunChore);
    played = PlayLogs(tOuting::kLogName);
  });
  Demand(missing.empty(), missing);
  Demand(played.fault.empty(), played.fault);
  const tLogCounts committed = std::exchange(will.committed, {});
  std::printf("found chores up to %d, and %lld pings of %lld committed\n", will.safeChore,
              static_cast<long long>(played.pings), static_cast<long long>(committed.pings));
  Demand(played.pings >= committed.pings && played.spokes >= committed.spokes,
         "a log ends before what was committed");
  LogRecorders().push_back(new tWitness);
}

void DoChores(const tWords&) {
  constexpr int kLongestLifeMs = 30 * kMinuteMs;
  std::optional<tChores> chores;
  bench::Run([&] { chores.emplace(); });
  for (int chore = will.safeChore + 1, ms = 0; ms < kLongestLifeMs; ++chore, ms += kChoreMs) {
    will.begunChore = std::max(will.begunChore, chore);
    bool isDone = false;
    bench::Run([&] { isDone = chores->Do(chore); });
    Demand(isDone, "the unit refuses chore " + std::to_string(chore));
    choresByTime[host::TheClock().Milliseconds()] = chore;
    bench::Wait(kChoreMs);
  }
  constexpr const char* kAwaited[] = {"anything", "user data", "a table of the card"};
  const auto [pings, spokes] = will.committed;
  throw tScriptError("the unit lives on, since it so seldom writes " +
                     std::string(kAwaited[doom.kind]) + "; its logs have committed " +
                     std::to_string(pings) + " pings and " + std::to_string(spokes) + " spokes");
}

const tCommands kCommands{
    {"doom", "[SEED]", "checks the card; with a seed, has helm killed at a random moment", Doom,
     true},
    {"aftermath", "", "fails when the last kill has cost more than it may", CheckAftermath},
    {"chores", "", "changes waypoints, routes and settings until the kill", DoChores},
};

}  // namespace
