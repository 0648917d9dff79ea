#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/stream.h"
#include "kernel/mutex.h"
#include "storage/datastore/ds_object.h"
#include "storage/datastore/flash_image.h"

/** Kinds of objects that a start-up can do away with. */
enum tDSPurge : std::uint16_t {
  PurgeSettings = 0x01,  // but for records 85 and 86, which belong to the unit, not to its user
  PurgePages = 0x02,
  PurgeWaypoints = 0x04,
  PurgeIcons = 0x08,
  PurgeRoutes = 0x10,
  PurgeTrails = 0x20,
  PurgeMapLayers = 0x40,
};

/** Keeps the user's data: a circular log of small checksummed objects in the internal flash. An
 *  object's owner knows it by its address. It never changes: the owner writes a new one and then
 *  deletes the old:
 *
 *      store.BeginObject(tDSType::Waypoint);
 *      store.WriteInt32(...).WriteString(...);
 *      if (const auto address = store.CommitObject()) {
 *        store.DeleteObject(waypoint.address);
 *        waypoint.address = *address;
 *      }
 *
 *  A program that dies between the two leaves both: the newer one counts. Where a power cut of the PC
 *  may take no old object either, a Sync stands between the two, since the PC brings its writes to
 *  the disk in any order. At start-up come Open, perhaps Purge, and Scan. The calls lock the store;
 *  it is the innermost lock but the kernel's. */
class tDSStore : public tStream {
 public:
  static constexpr int kNoAddress = -1;

  /** A store that was never opened works from memory, and starts erased. */
  tFlashImage::tOpened Open(const std::string& path);
  /** Deletes all objects of some kinds: a sum of tDSPurge. */
  void Purge(std::uint16_t kinds);

  /** Hands over every object, the oldest first, with its payload ready to be read from the store.
   *  The callback may delete objects that it got before. */
  void Scan(const std::function<void(const tDSObject&)>& onObject);

  /** Locks the store until CommitObject. What is written to the store in between is the payload, of
   *  at most tDSObject::kLongestPayload bytes. */
  void BeginObject(tDSType type);
  /** The new object's address. Nothing, and nothing written, when the payload was too long or there
   *  is no room left for this type: the more a user needs it, the longer there is. */
  std::optional<int> CommitObject();

  /** Makes an object's payload ready to be read from the store. Locks the store until EndAccess,
   *  which has to follow even when there is no sound object at the address. */
  std::optional<tDSObject> OpenObject(int address);
  void EndAccess() { mutex.Unlock(); }

  /** True when there is no sound object at the address any more: the PC's disk may refuse it. */
  bool DeleteObject(int address);

  /** Returns when all that was written is safe from a power cut. May last, so it locks nothing. */
  bool Sync() { return flash.Sync(); }

  /** Compaction takes the oldest sector back, once enough has been deleted to be worth it: copy the
   *  oldest objects, Sync, delete the originals, and erase the sector. */
  bool IsWorthCompaction() const;
  /** The addresses of those that begin in the oldest sector. */
  std::vector<int> OldestObjects() const;
  /** The copy's address. Nothing when there is no room, or no sound object. */
  std::optional<int> CopyObject(int address);
  /** False when the sector still holds an object. */
  bool EraseOldestSector();
  void EraseAll();

  /** True when the last object was refused because the PC's disk gives errors, not for want of room. */
  bool IsFailing() const { return isFailing; }
  /** True when it is time to warn the user. */
  bool IsLow() const;
  /** 0 empty to 1 full. */
  float GetFill() const;

 private:
  bool Refill() override { return false; }
  bool Flush() override { return false; }

  std::vector<tDSObject> FindLog();
  void Load(const tDSObject& object);
  std::optional<int> Append(int size, int reserve);
  bool Clear(const tDSObject& object);
  bool EraseDeadSectors();
  void SetStart(int sector);
  /** Only a damaged file lets the log grow up to its own beginning: nothing can be moved then. */
  bool IsJammed() const;
  int Reclaimable() const { return tFlashImage::kSize - free - live; }

  mutable tMutex mutex{tLockRank::UserData};
  tFlashImage flash;
  std::array<std::uint8_t, tDSObject::kLargest> frame;  // of the object being written or read
  tDSType currentType{};
  bool isFailing = false;

  // The log runs from the oldest sector round to where the next object goes.
  int startAddress = 0;
  int writeAddress = 0;
  int free = 0;  // erased bytes from writeAddress up to startAddress
  int live = 0;  // bytes of sound objects; what is neither free nor live can be reclaimed
};
