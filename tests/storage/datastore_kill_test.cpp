#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <csignal>
#include <random>

#include "datastore_file.h"

namespace {

constexpr int kItems = 200;
constexpr int kKills = 200;

/** What the owner of the data knows to be stored. It outlives the program that is killed. */
struct tLedger {
  std::array<std::atomic<int>, kItems> versions;
  std::atomic<int> writes;
  char fault[80];
};

std::string Content(int item, int version) {
  const int length = item * 7919 % 4000 + version * 31 % 80;
  return std::string(length, static_cast<char>(item + version));
}

class tWriter {
 public:
  tWriter(const std::string& path, tLedger& ledger) : ledger(ledger) {
    addresses.fill(tDSStore::kNoAddress);
    versions.fill(0);
    store.Open(path);
  }

  /** Loads all as the user's data are loaded, and deletes what was replaced. */
  bool IsAllThere() {
    store.Scan([this](const tDSObject& found) {
      int item = 0, version = 0;
      store.ReadInt32(item).ReadInt32(version);
      if (Payload(store, found.length - 8) != Content(item, version)) Blame("half-written", item);
      if (version < versions[item]) Blame("older one last", item);
      versions[item] = version;
      store.DeleteObject(std::exchange(addresses[item], found.address));
    });
    for (int item = 0; item < kItems; ++item) {
      const int lost = ledger.versions[item] - versions[item];
      if (lost > 0) Blame("lost", item);
      if (lost < -1) Blame("never written", item);
      ledger.versions[item] = versions[item];  // written, but killed before it was noted
    }
    return !ledger.fault[0];
  }

  void Replace(int item) {
    const int version = versions[item] + 1;
    const std::string content = Content(item, version);
    store.BeginObject(tDSType::Setting);
    store.WriteInt32(item).WriteInt32(version).WriteBytes(
        {reinterpret_cast<const std::uint8_t*>(content.data()), content.size()});
    const auto address = store.CommitObject();
    if (!address) return Blame("no room", item);
    ledger.versions[item] = versions[item] = version;
    ++ledger.writes;
    store.DeleteObject(std::exchange(addresses[item], *address));
    store.Compact([this](const tDSObject& copy, int oldAddress) {
      int moved = 0;
      store.ReadInt32(moved);
      if (addresses[moved] != oldAddress) return false;
      addresses[moved] = copy.address;
      return true;
    });
  }

 private:
  void Blame(const char* what, int item) {
    if (!ledger.fault[0]) std::snprintf(ledger.fault, sizeof ledger.fault, "%s: %d", what, item);
  }

  tLedger& ledger;
  tDSStore store;
  std::array<int, kItems> addresses, versions;
};

}  // namespace

using DataStoreKill = tDataStoreFile;

TEST_F(DataStoreKill, LosesNothingAtAnyMoment) {
  auto& ledger = *static_cast<tLedger*>(
      mmap(nullptr, sizeof(tLedger), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
  std::minstd_rand random;
  for (int kill = 0; kill < kKills && !ledger.fault[0]; ++kill) {
    const int writesBefore = ledger.writes;
    const pid_t child = fork();
    if (child == 0) {
      std::minstd_rand items(kill + 1);
      tWriter writer(path, ledger);
      while (!ledger.fault[0] && writer.IsAllThere()) {
        while (!ledger.fault[0]) writer.Replace(static_cast<int>(items() % kItems));
      }
      _exit(1);
    }
    // Now and then also while it starts.
    while (kill % 8 != 0 && ledger.writes == writesBefore && !ledger.fault[0]) usleep(1000);
    usleep(random() % 4000);
    ::kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
  }
  EXPECT_STREQ(ledger.fault, "");
  EXPECT_TRUE(tWriter(path, ledger).IsAllThere()) << ledger.fault;
  EXPECT_GT(ledger.writes, kKills);
  RecordProperty("writes", ledger.writes);
  munmap(&ledger, sizeof ledger);
}
