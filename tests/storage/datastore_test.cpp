#include <gmock/gmock.h>

#include "core/trace.h"
#include "datastore_file.h"
#include "ordinary_user.h"
#include "storage/datastore/ds_store.h"

using namespace std::string_literals;
using testing::ElementsAre;

namespace {

constexpr int kSize = tFlashImage::kSize;
constexpr int kSector = tFlashImage::kSectorSize;
constexpr auto Kept = tFlashImage::tOpened::Kept;

/** An object as it lies in the flash. */
std::string Framed(tDSType type, const std::string& payload) {
  std::string bytes(tDSObject::kHeader, '\0');
  bytes += payload + "cs";
  FrameObject(reinterpret_cast<std::uint8_t*>(bytes.data()), type,
              static_cast<int>(payload.size()));
  return bytes;
}

}  // namespace

class DataStore : public tDataStoreFile {
 protected:
  /** Turns the unit off and on again. */
  std::vector<std::string> Restart() {
    store.emplace();
    EXPECT_EQ(store->Open(path), Kept);
    return ScanPayloads(*store);
  }
  std::optional<int> Write(tDSType type, const std::string& payload) {
    return ::Write(*store, type, payload);
  }
  /** Moves everything that is in use. */
  bool Compact() {
    if (!store->IsWorthCompaction()) return false;
    for (const int old : store->OldestObjects()) {
      if (store->CopyObject(old)) store->DeleteObject(old);
    }
    return store->EraseOldestSector();
  }

  std::optional<tDSStore> store;
};

TEST_F(DataStore, KeepsObjectsInTheOrderInWhichTheyWereWritten) {
  EXPECT_THAT(Restart(), ElementsAre());
  EXPECT_EQ(Write(tDSType::Setting, "U"), 0);
  EXPECT_EQ(Write(tDSType::Waypoint, "Brest"), 7);
  EXPECT_EQ(Write(tDSType::Waypoint, "Ouessant"), 18);
  store->DeleteObject(7);
  store->DeleteObject(7);
  store->DeleteObject(tDSStore::kNoAddress);

  EXPECT_EQ(Peek(0, 8), std::string("Z\7\1\0U\x48\xFF\0", 8));
  EXPECT_THAT(Restart(), ElementsAre("U", "Ouessant"));
  EXPECT_EQ(TraceLine(0), "DS: Remaining: 4194272");
  EXPECT_EQ(std::filesystem::file_size(path), std::uintmax_t{kSize});
}

TEST_F(DataStore, OpensSoundObjectsOnly) {
  const std::string sound = Framed(tDSType::Route, "a route");
  const struct {
    int offset;
    std::string bytes;
    const char* trace;
  } cases[] = {
      {0, "z", "DS: Invalid Signal"},
      {1, "\x0C", "DS: Invalid Object"},
      {2, "\xFB\x0F", "DS: Invalid object size"},
      {2, "\xFF\xFF", "DS: Invalid object size"},
      {5, "A", "DS: Invalid object checksum"},
      {12, "?", "DS: Invalid object checksum"},
  };
  for (const auto& test : cases) {
    Poke(100, sound);
    Poke(100 + test.offset, test.bytes);
    Restart();
    EXPECT_FALSE(store->OpenObject(100)) << test.trace;
    std::int32_t untouched = 5;
    store->ReadInt32(untouched);
    EXPECT_EQ(untouched, 5);
    store->EndAccess();
    EXPECT_EQ(TraceLine(0), test.trace);
  }
  Poke(100, sound);
  Poke(kSize - 3, "Z\1\0");
  Restart();
  const auto object = store->OpenObject(100);
  ASSERT_TRUE(object);
  EXPECT_EQ(object->type, tDSType::Route);
  EXPECT_EQ(Payload(*store, 100), "a route" + std::string(93, '\0'));
  store->EndAccess();
  for (const int outside : {-2, kSize - 3, kSize, INT32_MAX}) {
    EXPECT_FALSE(store->OpenObject(outside));
    store->EndAccess();
  }
}

TEST_F(DataStore, RefusesPayloadsThatNoObjectHolds) {
  Restart();
  EXPECT_EQ(Write(tDSType::Waypoint, std::string(4091, 'x')), std::nullopt);
  EXPECT_EQ(Write(tDSType::Waypoint, std::string(4090, 'x')), 0);
  EXPECT_THAT(Restart(), ElementsAre(std::string(4090, 'x')));
}

TEST_F(DataStore, KeepsRoomForWhatMattersMost) {
  const struct {
    tDSType type;
    int reserve;
  } cases[] = {
      {tDSType::TrailHeader, 2359296}, {tDSType::TrailChunk, 2359296}, {tDSType::Icon, 1703936},
      {tDSType::Route, 1703936},       {tDSType::Waypoint, 1572864},   {tDSType::PageMode, 1572864},
      {tDSType::PageGroup, 1572864},   {tDSType::Selections, 1572864}, {tDSType::Setting, 1310720},
      {tDSType::MapLayers, 1310720},
  };
  Restart();
  const std::string largest(tDSObject::kLongestPayload, 'x');
  int written = 0;
  for (const auto& [type, reserve] : cases) {
    while (Write(type, largest)) written += tDSObject::kLargest;
    EXPECT_EQ(written, kSize - reserve) << int(type);
    EXPECT_EQ(TraceLine(0), "DS: Out of storage writing type " + std::to_string(int(type)));
  }
  EXPECT_TRUE(store->IsLow());
  EXPECT_EQ(store->GetFill(), 1);
  store->Purge(PurgeSettings | PurgePages | PurgeWaypoints | PurgeIcons | PurgeRoutes |
               PurgeTrails | PurgeMapLayers);
  EXPECT_LT(store->GetFill(), 1) << "what is deleted takes no room";
  store->EraseAll();
  EXPECT_FALSE(store->IsLow());
  EXPECT_EQ(store->GetFill(), 0);
  EXPECT_EQ(Write(tDSType::TrailChunk, "again"), 0);
}

TEST_F(DataStore, CompactsTheOldestSectorOnceEnoughIsDeleted) {
  Restart();
  const auto writeAndDelete = [&](int count, int size) {
    const std::string payload(size - tDSObject::kFrame, 'x');
    while (count-- > 0) store->DeleteObject(*Write(tDSType::Icon, payload));
  };
  Write(tDSType::Setting, "wanted");
  writeAndDelete(31, 4096);
  const std::string crossing(4084, 'c');
  EXPECT_EQ(Write(tDSType::Route, crossing), kSector - 4084);
  writeAndDelete(102, 4096);
  writeAndDelete(1, 545259 - 133 * 4096 - 6);
  EXPECT_FALSE(store->IsWorthCompaction());
  writeAndDelete(1, 6);

  EXPECT_THAT(store->OldestObjects(), ElementsAre(0, kSector - 4084));
  EXPECT_FALSE(store->EraseOldestSector());
  EXPECT_TRUE(Compact());
  EXPECT_EQ(Peek(0, kSector), std::string(kSector, '\xFF'));
  EXPECT_FALSE(Compact());
  EXPECT_THAT(Restart(), ElementsAre("wanted", crossing));
}

TEST_F(DataStore, GoesRoundAndStillKnowsTheNewerOfTwo) {
  Restart();
  // 1024 of these would fill the flash, but none may reach its end.
  const std::string largest(tDSObject::kLongestPayload, 'x');
  int address = 0;
  for (int i = 1; i < 1024; ++i) {
    address = *Write(tDSType::Setting, largest);
    if (i < 1023) store->DeleteObject(address);
    while (Compact()) continue;
  }
  EXPECT_EQ(address, kSize - 2 * 4096);
  const std::string newer(tDSObject::kLongestPayload, 'n');
  EXPECT_EQ(Write(tDSType::Setting, newer), 0);
  EXPECT_EQ(Peek(kSize - 4096, 4096), std::string(4096, '\0'));
  EXPECT_THAT(Restart(), ElementsAre(largest, newer));
}

/** Each used to give up the rest before the flash's end once more. */
TEST_F(DataStore, RefusedObjectsCostNothing) {
  Restart();
  Poke(12 * kSector, std::string(20 * kSector - 100, 'x'));
  Restart();
  for (int i = 0; i < 30000; ++i) EXPECT_FALSE(Write(tDSType::TrailChunk, std::string(200, 'x')));
  EXPECT_EQ(Write(tDSType::Setting, std::string(200, 'x')), 0);
}

TEST_F(DataStore, NeverWritesOverWhatIsNotErased) {
  // The only gap lies within one sector, between the newest and the oldest data.
  std::string full(kSize, 'x');
  full.replace(5 * kSector + 1000, 3000, 3000, '\xFF');
  const std::string kept = Framed(tDSType::Waypoint, "kept");
  full.replace(5 * kSector + 4000, kept.size(), kept);
  Poke(0, full);
  EXPECT_THAT(Restart(), ElementsAre("kept"));
  EXPECT_EQ(TraceLine(0), "DS: Remaining: 3000");
  EXPECT_FALSE(Write(tDSType::Setting, "no room"));
  EXPECT_EQ(Peek(0, kSize), full);

  // What a damaged file holds besides goes, so that the unit works again.
  while (Compact()) continue;
  EXPECT_TRUE(Write(tDSType::Waypoint, "new"));
  EXPECT_THAT(Restart(), ElementsAre("kept", "new"));
}

TEST_F(DataStore, TriesAgainFurtherOnWhereTheFlashFails) {
  Restart();
  Poke(kSize - 200, Framed(tDSType::Waypoint, "old"));
  Restart();
  {
    const tFailingDisk disk(kSize - 150);
    EXPECT_EQ(Write(tDSType::Waypoint, std::string(80, 'n')), 0);
  }
  EXPECT_THAT(Restart(), ElementsAre("old", std::string(80, 'n')));
}

TEST_F(DataStore, PurgesKindsOfObjects) {
  using enum tDSType;
  const std::pair<tDSType, std::string> objects[] = {
      {Waypoint, "waypoint"},  {Icon, "icon"},          {Route, "route"},
      {TrailHeader, "header"}, {TrailChunk, "chunk"},   {PageMode, "mode"},
      {PageGroup, "group"},    {Setting, "\x54\0 84"s}, {Setting, "\x55\0 85"s},
      {Setting, "\x56\0 86"s}, {Selections, "order"},   {MapLayers, "layers"}};
  const struct {
    int kinds;
    std::vector<std::string> gone;
  } cases[] = {
      {PurgeSettings, {"\x54\0 84"s}}, {PurgePages, {"mode", "group", "order"}},
      {PurgeWaypoints, {"waypoint"}},  {PurgeIcons, {"icon"}},
      {PurgeRoutes, {"route"}},        {PurgeTrails, {"header"}},
      {PurgeMapLayers, {"layers"}},    {PurgeRoutes | PurgeIcons, {"icon", "route"}},
  };
  for (const auto& [kinds, gone] : cases) {
    std::filesystem::remove(path);
    Restart();
    std::vector<std::string> left;
    for (const auto& [type, payload] : objects) {
      Write(type, payload);
      if (std::ranges::find(gone, payload) == gone.end()) left.push_back(payload);
    }
    store->Purge(static_cast<std::uint16_t>(kinds));
    EXPECT_EQ(ScanPayloads(*store), left) << kinds;
  }
}

TEST_F(DataStore, BelongsToOneProgram) {
  Restart();
  Write(tDSType::Waypoint, "mine");
  tDSStore second;
  EXPECT_EQ(second.Open(path), tFlashImage::tOpened::InUse);
  EXPECT_THAT(ScanPayloads(second), ElementsAre());
  store.reset();
  EXPECT_EQ(second.Open(path), Kept);
  EXPECT_THAT(ScanPayloads(second), ElementsAre("mine"));
}

TEST_F(DataStore, CompletesAShortFile) {
  Poke(0, Framed(tDSType::Waypoint, "whole") + Framed(tDSType::Waypoint, "cut off").substr(0, 9));
  EXPECT_THAT(Restart(), ElementsAre("whole"));
  EXPECT_TRUE(Write(tDSType::Waypoint, "new"));
  EXPECT_THAT(Restart(), ElementsAre("whole", "new"));
  EXPECT_EQ(std::filesystem::file_size(path), std::uintmax_t{kSize});
}

TEST_F(DataStore, ReadsAFileThatItCannotWrite) {
  Poke(0, Framed(tDSType::Waypoint, "old"));
  std::filesystem::permissions(folder, std::filesystem::perms(0755));
  std::filesystem::permissions(path, std::filesystem::perms(0444));
  tOrdinaryUser user;
  tDSStore guarded;
  EXPECT_EQ(guarded.Open(path), tFlashImage::tOpened::MemoryOnly);
  EXPECT_THAT(ScanPayloads(guarded), ElementsAre("old"));
  EXPECT_TRUE(::Write(guarded, tDSType::Waypoint, "for now"));
}

TEST_F(DataStore, WorksFromMemoryWithoutAFile) {
  tDSStore volatileStore;
  EXPECT_EQ(volatileStore.Open(folder), tFlashImage::tOpened::MemoryOnly);
  EXPECT_THAT(ScanPayloads(volatileStore), ElementsAre());
  EXPECT_EQ(::Write(volatileStore, tDSType::Waypoint, "for now"), 0);
  EXPECT_THAT(ScanPayloads(volatileStore), ElementsAre("for now"));
}
