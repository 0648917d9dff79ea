#include "storage/datastore/ds_store.h"

#include <algorithm>
#include <bitset>
#include <mutex>
#include <tuple>

#include "core/kernel_lock.h"
#include "core/trace.h"
#include "storage/datastore/erased_run.h"

namespace {

constexpr int kSize = tFlashImage::kSize;
constexpr int kSector = tFlashImage::kSectorSize;

/** How full the flash may get with each type, so that what the user needs most finds room longest
 *  and compaction always does; and which purge takes the type away. */
constexpr struct {
  int reservedSectors;
  int purge;
} kTypes[kDSTypes] = {
    {12, PurgeWaypoints},  // Waypoint
    {13, PurgeIcons},      // Icon
    {13, PurgeRoutes},     // Route
    {18, PurgeTrails},     // TrailHeader
    {18, 0},               // TrailChunk
    {12, PurgePages},      // PageMode
    {12, PurgePages},      // PageGroup
    {10, PurgeSettings},   // Setting
    {12, PurgePages},      // Selections
    {10, 0},
    {10, PurgeMapLayers},  // MapLayers
    {13, 0},
};
constexpr int kMostReservedSectors = 18;

/** Deleted bytes that make it worth moving objects. */
constexpr int kWorthCompaction = kSize * 13 / 100;
constexpr int kLowSpace = 21 * kSector;
/** Shown as full: what can be written until the first type finds no room. */
constexpr int kUsable = kSize - kWorthCompaction - kMostReservedSectors * kSector;
constexpr std::uint8_t kDead = 0;

int SectorOf(int address) { return address / kSector * kSector; }

/** Settings that tell of the unit itself: its demonstration mode, its total distance and hours. */
bool IsOfUnit(std::int16_t settingsRecord) { return settingsRecord == 85 || settingsRecord == 86; }

}  // namespace

tFlashImage::tOpened tDSStore::Open(const std::string& path) {
  std::lock_guard lock(mutex);
  return flash.Open(path);
}

void tDSStore::Purge(std::uint16_t kinds) {
  std::lock_guard lock(mutex);
  const auto bytes = flash.Bytes();
  for (auto found = FindObject(bytes, 0, kSize); found;
       found = FindObject(bytes, found->End(), kSize)) {
    if (!(kTypes[static_cast<int>(found->type)].purge & kinds)) continue;
    Load(*found);
    std::int16_t settingsRecord = 0;
    if (found->type == tDSType::Setting) ReadInt16(settingsRecord);
    if (!IsOfUnit(settingsRecord)) Clear(*found);
  }
}

void tDSStore::Scan(const std::function<void(const tDSObject&)>& onObject) {
  std::lock_guard lock(mutex);
  const std::vector<tDSObject> log = FindLog();
  DbgPrintf("DS: NewDataAdd: %X", writeAddress);
  DbgPrintf("DS: StartDataAdd: %X", startAddress);
  DbgPrintf("DS: Remaining: %i", free);
  for (const tDSObject& found : log) {
    if (OpenObject(found.address)) onObject(found);
    EndAccess();
  }
}

/** Learns where the log begins and ends. Returns its objects, the oldest first. */
std::vector<tDSObject> tDSStore::FindLog() {
  std::vector<tDSObject> log;
  const auto bytes = flash.Bytes();
  live = 0;
  for (auto found = FindObject(bytes, 0, kSize); found;
       found = FindObject(bytes, found->End(), kSize)) {
    log.push_back(*found);
    live += found->Size();
  }
  const tErasedRun gap = FindErasedRun(bytes, log);
  writeAddress = gap.start;
  SetStart(SectorOf((gap.start + gap.length) % kSize));
  free = std::min(free, gap.length);  // oldest and newest data may share a sector
  std::ranges::rotate(log, std::ranges::lower_bound(log, writeAddress, {}, &tDSObject::address));
  return log;
}

void tDSStore::SetStart(int sector) {
  startAddress = sector;
  free = sector - writeAddress + (sector > writeAddress ? 0 : kSize);
}

void tDSStore::Load(const tDSObject& object) {
  std::ranges::copy(flash.Bytes().subspan(object.address, object.Size()), frame.begin());
  SetBuffer(frame.data() + tDSObject::kHeader, object.length);
}

void tDSStore::BeginObject(tDSType type) {
  mutex.Lock();
  currentType = type;
  SetBuffer(frame.data() + tDSObject::kHeader, tDSObject::kLongestPayload);
}

std::optional<int> tDSStore::CommitObject() {
  std::unique_lock lock(mutex, std::adopt_lock);
  if (Overflow()) {
    DbgPrintf("DS: Invalid object size");
    return std::nullopt;
  }
  const int type = static_cast<int>(currentType);
  const int size = FrameObject(frame.data(), currentType, writePos);
  const auto address = Append(size, kTypes[type].reservedSectors * kSector);
  if (!address) DbgPrintf("DS: Out of storage writing type %i", type);
  return address;
}

/** Writes the framed object behind the newest one, if `reserve` bytes stay free. A bad place is
 *  passed over. Where many are bad it is the PC's disk that fails: they stay free. */
std::optional<int> tDSStore::Append(int size, int reserve) {
  constexpr int kTries = 8;
  const auto before = std::pair(writeAddress, free);
  isFailing = false;
  for (int i = 0; i < kTries; ++i) {
    // No object reaches the end of the flash: the rest there is given up.
    const int tail = writeAddress + size >= kSize ? kSize - writeAddress : 0;
    if (free < tail + size + reserve) return std::nullopt;
    if (tail > 0) {
      flash.Fill(writeAddress, tail, kDead);
      writeAddress = 0;
      free -= tail;
    }
    const int address = writeAddress;
    writeAddress += size;
    free -= size;
    isFailing = !flash.Write(address, std::span(frame).first(size));
    if (!isFailing) {
      live += size;
      return address;
    }
    DbgPrintf("DS: Write failed - retrying %X", address);
    flash.Fill(address, size, kDead);
    KernelSafePoint();
  }
  std::tie(writeAddress, free) = before;
  return std::nullopt;
}

std::optional<tDSObject> tDSStore::OpenObject(int address) {
  mutex.Lock();
  const auto found = ReadObject(flash.Bytes(), address);
  SetBuffer(frame.data(), 0);
  if (found) Load(*found);
  return found;
}

bool tDSStore::DeleteObject(int address) {
  std::lock_guard lock(mutex);
  const auto found = ReadObject(flash.Bytes(), address);
  return !found || Clear(*found);
}

bool tDSStore::Clear(const tDSObject& object) {
  const bool done = flash.Fill(object.address, object.Size(), kDead);
  if (done) {
    live -= object.Size();
  } else {
    DbgPrintf("DS: Delete failed %X", object.address);
  }
  return done;
}

bool tDSStore::IsWorthCompaction() const {
  std::lock_guard lock(mutex);
  return Reclaimable() >= kWorthCompaction;
}

bool tDSStore::IsJammed() const { return SectorOf(writeAddress) == startAddress && free < kSector; }

std::vector<int> tDSStore::OldestObjects() const {
  std::lock_guard lock(mutex);
  std::vector<int> addresses;
  if (IsJammed()) return addresses;
  const auto bytes = flash.Bytes();
  const int end = startAddress + kSector;
  for (auto found = FindObject(bytes, startAddress, end); found;
       found = FindObject(bytes, found->End(), end)) {
    addresses.push_back(found->address);
  }
  return addresses;
}

std::optional<int> tDSStore::CopyObject(int address) {
  std::lock_guard lock(mutex);
  const auto object = ReadObject(flash.Bytes(), address);
  if (!object) return std::nullopt;
  Load(*object);
  return Append(object->Size(), 1);
}

bool tDSStore::EraseOldestSector() {
  std::lock_guard lock(mutex);
  if (IsJammed()) return EraseDeadSectors();
  if (!OldestObjects().empty() || !flash.EraseSector(startAddress)) return false;
  SetStart((startAddress + kSector) % kSize);
  return true;
}

/** Sectors without any object can be erased even when nothing can be moved. */
bool tDSStore::EraseDeadSectors() {
  std::bitset<tFlashImage::kSectors> used;
  for (const tDSObject& found : FindLog()) {
    used.set(found.address / kSector);
    used.set((found.End() - 1) / kSector);
  }
  for (int i = 0; i < tFlashImage::kSectors; ++i) {
    if (!used[i]) flash.EraseSector(i * kSector);
  }
  FindLog();
  return !used.all();
}

void tDSStore::EraseAll() {
  std::lock_guard lock(mutex);
  for (int i = 0; i < tFlashImage::kSectors; ++i) flash.EraseSector(i * kSector);
  FindLog();
}

bool tDSStore::IsLow() const {
  std::lock_guard lock(mutex);
  return free + Reclaimable() < kLowSpace;
}

float tDSStore::GetFill() const {
  std::lock_guard lock(mutex);
  return std::min(1.0F, static_cast<float>(live) / kUsable);
}
