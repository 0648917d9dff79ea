#pragma once

#include <compare>
#include <cstdint>
#include <functional>
#include <map>
#include <span>
#include <unordered_map>

#include "core/memory_stream.h"
#include "core/news.h"
#include "core/settings_record.h"
#include "kernel/mutex.h"
#include "storage/datastore/ds_store.h"
#include "userdata/store_result.h"

/** Names one object of the flash: its type, the number of the item, and the part of it where an
 * item has several. */
struct tObjectKey {
  tDSType type;
  std::int16_t id = 0;
  std::int32_t part = 0;
  auto operator<=>(const tObjectKey&) const = default;
};

/** The user's data in the flash, by name instead of by address. An object is replaced by writing
 * the new one. The old stays until the new is safe on the PC's disk: a power cut leaves both or the
 * old, and Load takes the newer.
 *
 *  Its mutex guards all user data, in memory and in the flash. It is the innermost lock: whoever
 *  holds it takes no other. */
class tStoredObjects {
 public:
  static constexpr int kLongestBody = tDSObject::kLongestPayload - 6;

  explicit tStoredObjects(tDSStore& flash) : flash(flash) {}

  mutable tMutex mutex{tLockRank::UserData};

  /** Hands over each object once, in the order of the keys. */
  void Load(const std::function<void(const tObjectKey&, tMemoryStream& body)>& onObject);

  /** Writes an object in place of the one that has the key. Costs next to nothing when it is the
   *  same. False when the flash refuses it: the old one stays, and Refusal says why. */
  bool Put(const tObjectKey& key, std::span<const std::uint8_t> body);
  /** For what is asked for by name after EraseAll. */
  bool PutEvenIfErased(const tObjectKey& key, std::span<const std::uint8_t> body);
  /** Put for anything with Fields(). */
  template <class T>
  bool PutRecord(const tObjectKey& key, T record) {
    tMemoryStream stream;
    tRecordFields<true> fields(stream);
    record.Fields(fields);
    return !stream.Overflow() && Put(key, stream.Bytes());
  }
  tStoreResult Refusal() const { return flash.IsFailing() ? kStorageFailed : kStorageFull; }
  void Remove(const tObjectKey& key);
  /** All objects of an item, or of a type. */
  void RemoveItem(tDSType type, int id);
  void RemoveAll(tDSType type);
  /** For good: Put writes nothing any more until the unit is switched on again, since others still
   *  remember what was there. */
  void EraseAll();

  /** Makes what was written until now safe from a power cut, and then deletes what it replaces. May
   *  last; others use the store meanwhile, unless the caller holds the mutex. */
  void DeleteReplaced();
  /** Reclaims some room from what was replaced and removed, in one short step; false when there is
   *  nothing more to do. */
  bool Compact();
  /** Told when there is something that might be reclaimed. */
  tNews<> garbageMade;
  /** Told when an object was written or deleted: what has changed along with it should follow soon, or
   *  a power cut leaves a state that never was. */
  tNews<> changed;

 protected:
  tDSStore& flash;

 private:
  using tAddresses = std::map<tObjectKey, int>;
  struct tReplaced {
    int address;
    int syncsBefore;  // a sync that was begun earlier does not make it superfluous
  };
  bool IsSame(int address, std::span<const std::uint8_t> body) const;
  void Place(const tObjectKey& key, int address);
  tAddresses::iterator Drop(tAddresses::iterator object);

  bool isErased = false;
  tAddresses addresses;
  std::unordered_map<int, tObjectKey> keys;  // by address
  std::multimap<tObjectKey, tReplaced> replaced;
  int syncs = 0;
};

/** Reads anything with Fields() from an object's body. What the body lacks stays as it was. */
template <class T>
void ReadFields(tStream& body, T& record) {
  tRecordFields<false> fields(body);
  record.Fields(fields);
}
