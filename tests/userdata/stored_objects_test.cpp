#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <csignal>
#include <random>

#include "storage/datastore_file.h"
#include "userdata/data_storage.h"

namespace {

constexpr int kItems = 200;
constexpr int kKills = 200;

/** What the owner of the data knows to be stored. It outlives the program that is killed. */
struct tLedger {
  std::array<std::atomic<int>, kItems> versions;
  std::atomic<int> writes;
  char fault[80];
};

class tWriter {
 public:
  tWriter(const std::string& path, tLedger& ledger) : ledger(ledger) {
    versions.fill(0);
    flash.Open(path);
  }

  bool IsAllThere() {
    objects.Load([this](const tObjectKey& key, tMemoryStream& body) {
      int& version = versions[key.id];
      body.ReadInt32(version);
      if (!std::ranges::equal(body.Bytes(), Body(key.id, version))) Blame("half-written", key.id);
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
    const tObjectKey key{tDSType::Setting, static_cast<std::int16_t>(item)};
    if (!objects.Put(key, Body(item, version))) return Blame("no room", item);
    ledger.versions[item] = versions[item] = version;
    if (++ledger.writes % 16 == 0) objects.DeleteReplaced();
    objects.Compact();
  }

 private:
  static tByteArray Body(int item, int version) {
    tMemoryStream body;
    const int length = item * 7919 % 4000 + version * 31 % 80;
    body.WriteInt32(version).WriteBytes(
        tByteArray(length, static_cast<std::uint8_t>(item + version)));
    const auto bytes = body.Bytes();
    return {bytes.begin(), bytes.end()};
  }
  void Blame(const char* what, int item) {
    if (!ledger.fault[0]) std::snprintf(ledger.fault, sizeof ledger.fault, "%s: %d", what, item);
  }

  tLedger& ledger;
  tDSStore flash;
  tStoredObjects objects{flash};
  std::array<int, kItems> versions;
};

}  // namespace

using StoredObjects = tDataStoreFile;

TEST_F(StoredObjects, SurviveAKillAtAnyMoment) {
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

TEST_F(StoredObjects, WhatTheDiskRefusedToDeleteGoesLater) {
  const tObjectKey kept{tDSType::Setting, 1}, removed{tDSType::Setting, 2};
  const auto body = [](int version) {
    return tByteArray(3000, static_cast<std::uint8_t>(version));
  };
  {
    tDSStore flash;
    flash.Open(path);
    tStoredObjects objects(flash);
    ASSERT_TRUE(objects.Put(kept, body(0)) && objects.Put(removed, body(0)));
    {
      const tFailingDisk disk(0);
      objects.Remove(removed);
    }
    for (int version = 1; version < 5000; ++version) {
      ASSERT_TRUE(objects.Put(kept, body(version))) << version;
    }
  }
  tDSStore flash;
  flash.Open(path);
  std::vector<tObjectKey> loaded;
  tStoredObjects(flash).Load([&](const tObjectKey& key, auto&) { loaded.push_back(key); });
  EXPECT_EQ(loaded, std::vector{kept});
}

TEST_F(StoredObjects, ADiskThatFailsIsNoFullStore) {
  tDSStore flash;
  flash.Open(path);
  tDataStorage unit(flash);
  int id;
  ASSERT_EQ(unit.AddWaypoint({}, id), kStored);
  const float fill = unit.GetStorageFill();
  tWaypoint changed;
  changed.name = "Changed";
  {
    const tFailingDisk disk(0);
    EXPECT_EQ(unit.SetWaypoint(id, changed), kStorageFailed);
    EXPECT_EQ(unit.GetWaypoint(id), tWaypoint());
    tMemoryStream setting;
    setting.WriteInt32(7);
    unit.WriteSetting(64, 0, setting);
    EXPECT_EQ(unit.SaveAll(), kStorageFailed);
    EXPECT_TRUE(unit.IsRefusing()) << "the user shall hear of it";
  }
  EXPECT_EQ(unit.GetStorageFill(), fill) << "what has failed takes no room";
  EXPECT_EQ(unit.SaveAll(), kStored);
  EXPECT_FALSE(unit.IsRefusing());
  EXPECT_EQ(unit.SetWaypoint(id, changed), kStored);
}
