// An outing with random keys, and cards that go in and out.

#include <cstdio>
#include <filesystem>
#include <mutex>
#include <random>

#include "bench/helm/monkey.h"
#include "bench/helm/outing_commands.h"
#include "bench/helm/write_watch.h"
#include "bench/task_bench.h"
#include "kernel/idle.h"
#include "kernel/tick.h"

namespace {

namespace fs = std::filesystem;

/** Changes the card in the slot now and then, also in the middle of a write. */
class tJuggler {
 public:
  explicit tJuggler(unsigned seed) : random(seed) {
    const std::string maps = UnitFolder() + "/Maps0/Practice Island";
    fs::remove(slot);
    fs::copy_file(SAMPLE_CARD, cards[0], fs::copy_options::overwrite_existing);
    Demand(MakeCard(cards[1], 10) && MakeCard(cards[2], 1024) &&  // one that is soon full
               CopyOntoCard(maps + ".at5", cards[2]) && CopyOntoCard(maps + ".nv2", cards[2]),
           "no cards");
    AddTickDuty(DeviceSearch, 1000, [this](int) { OnSecond(); });
    WatchWrites([this](const tFileWrite& write) { return !write.isToCard || Lets(write); });
  }

  /** Leaves the slot empty, and gives what is wrong with the cards. */
  std::string Stop() {
    {
      std::lock_guard guard(mutex);
      isStopped = true;
      Pull();
    }
    bench::Wait(3000);
    std::printf("cards pulled: %d, of them %d in a write\n", pulled, pulledInWrite);
    std::string faults;
    for (const std::string& card : cards) faults += CardFaults(card, true);
    return faults;
  }

 private:
  bool OneIn(unsigned count) { return !isStopped && random() % count == 0; }

  void Pull() {
    if (!inSlot) return;
    fs::rename(slot, *std::exchange(inSlot, nullptr));
    ++pulled;
  }

  void OnSecond() {
    AwaitAllTasks();  // or the PC would decide whether the unit looks at its slot before or after
    std::lock_guard guard(mutex);
    if (OneIn(30)) Pull();
    if (inSlot || !OneIn(3)) return;
    inSlot = &cards[random() % cards.size()];
    fs::rename(*inSlot, slot);
  }

  /** Single sectors are those of folders and tables, which are few and matter most. */
  bool Lets(const tFileWrite& write) {
    std::lock_guard guard(mutex);
    if (!OneIn(write.bytes <= 512 ? 100 : 1000)) return true;
    ++pulledInWrite;
    Pull();
    return false;
  }

  const std::string slot = CardInSlot();
  const std::array<std::string, 3> cards = {slot + ".sample", slot + ".small", slot + ".large"};
  std::mutex mutex;
  std::mt19937 random;
  const std::string* inSlot = nullptr;
  bool isStopped = false;
  int pulled = 0, pulledInWrite = 0;
};

template <void (*Play)(int presses, unsigned seed)>
void Storm(const tWords& words) {
  // The keys switch things off, too.
  constexpr int kPressesBetweenRepairs = 200;
  const int rounds = Number(words[0]) / kPressesBetweenRepairs;
  const auto seed = static_cast<unsigned>(Number(words[1]));
  auto& juggler = *new tJuggler(seed);
  int whole = 0;
  for (int round = 0; round < rounds; ++round) {
    whole += Outing().SetOut().empty();
    Play(kPressesBetweenRepairs, seed * 100000 + round);
  }
  std::printf("rounds that began with everything running: %d of %d\n", whole, rounds);
  const std::string faults = juggler.Stop();
  Demand(faults.empty(), faults);
}

const tCommands kCommands{
    {"storm", "PRESSES SEED", "random keys during an outing, with cards going in and out",
     Storm<LetMonkeyPlay>},
    {"rush", "PRESSES SEED", "the same without waiting for the unit; never twice alike",
     Storm<LetMonkeyRush>},
};

}  // namespace
