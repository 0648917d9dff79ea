#include <random>
#include <thread>

#include "core/kernel_lock.h"
#include "kernel/event_flags.h"
#include "map/database/database_proxy.h"
#include "map/search/search_test.h"
#include "storage/file_system_lock.h"
#include "storage/volume_manager.h"

namespace {

/** The search runs for so long in real time, and is then interrupted wherever it stands. */
void LetSearchRun(int microseconds) {
  static tEventFlags& due = *new tEventFlags(1);
  std::thread([=] {
    std::this_thread::sleep_for(std::chrono::microseconds(microseconds));
    const tKernelLock interrupt;
    due.Set(1);
  }).detach();
  due.Wait();
}

std::string MapOf(const std::string& word) {
  tMadeMap map;
  for (int i = 0; i < 3000; ++i) {
    map.Point(word + std::to_string(i), {i, i % 50});
    map.Street("Main", {{i, 0}, {i, 9}}, {word + std::to_string(i % 40)});
  }
  return map.Bytes();
}

void ExpectOneMap(const tNames& names, std::size_t count) {
  EXPECT_TRUE(names.empty() || names.size() <= count);
  for (const std::string& name : names) EXPECT_EQ(name.substr(0, 3), names[0].substr(0, 3));
}

}  // namespace

SEARCH_TEST(Requests, OnlyTheNewestIsAnsweredAndOnlyOnce) {
  tSearchSlot<int> slot(kRouteLengthEvent);
  int runs = 0;
  for (const int answer : {1, 2}) slot.Ask([&, answer](auto&) { return ++runs, answer; });
  EXPECT_TRUE(slot.IsBusy());
  EXPECT_EQ(Answer(slot), 2);
  EXPECT_EQ(runs, 1);
  EXPECT_FALSE(slot.IsBusy() || slot.Take());

  slot.Ask([&](auto& request) {
    request.report(3);
    EXPECT_TRUE(slot.Take() == 3 && slot.IsBusy());
    slot.Cancel();
    EXPECT_TRUE(request.abort);
    request.report(4);
    return 5;
  });
  AwaitSearches();
  EXPECT_FALSE(slot.Take());
}

SEARCH_TEST(Requests, OneThatCannotBePostedSaysSoAndBlocksNothing) {
  while (PostSearchWork([] {})) continue;
  EXPECT_FALSE(SearchBridge().RequestNameSearch({}, "", 9, 4));
  EXPECT_FALSE(SearchBridge().names.IsBusy());
  LetSearchRun(50'000);
  AwaitDrives();
  EXPECT_TRUE(SearchBridge().RequestNameSearch({}, "", 9, 4));
  EXPECT_THAT(Answer(SearchBridge().names).rows, IsEmpty());
}

SEARCH_TEST(Requests, SurviveCancelsAndChangesOfMapsAtAnyMoment) {
  const std::string maps[] = {MapOf("Old"), MapOf("New")};
  tSearchBridge& bridge = SearchBridge();
  std::mt19937 random(3);
  std::filesystem::path last;
  for (int round = 0; round < 100; ++round) {
    bridge.RequestSearchAll({.most = 300});
    bridge.RequestNameSearch({}, "O", 300, 150);
    bridge.RequestStreetLocalities({"Main"}, {});
    LetSearchRun(random() % 6000);
    const bool cancels = random() % 3 == 0;
    if (cancels) {
      bridge.places.Cancel(), bridge.names.Cancel(), bridge.streets.Cancel();
    } else {
      if (!last.empty()) std::filesystem::remove(last);
      const std::string name = std::to_string(round) + ".at5";
      map_bench::PutFile(name, maps[random() % 2]);
      last = map_bench::Folder() / "Maps0" / name;
      {
        tFileSystemGuard guard;  // the search may be in the middle of a read
        VolumeManager().Volume(1)->Mount();
      }
      tDatabaseProxy().RequestRescan();
    }
    AwaitSearches();
    const auto places = bridge.places.Take();
    const auto names = bridge.names.Take();
    const auto streets = bridge.streets.Take();
    EXPECT_EQ(streets.has_value(), !cancels);
    EXPECT_FALSE(cancels && (places || names));
    EXPECT_FALSE(bridge.places.IsBusy() || bridge.names.IsBusy());
    if (places) ExpectOneMap(NamesOf(places->places), 300);
    if (names) ExpectOneMap(NamesOf(names->rows), 300);
  }
  AwaitDrives();
  EXPECT_EQ(FindPlaces({.most = 300}).size(), 300u);
}
