#pragma once

#include <compare>
#include <cstdint>
#include <functional>
#include <map>
#include <span>
#include <unordered_map>

#include "core/byte_array.h"
#include "core/memory_stream.h"
#include "core/settings_record.h"
#include "kernel/mutex.h"

class tObjectFlash;

/** What an object of the flash holds. The numbers are those of the flash data store. */
enum class tObjectType : std::int32_t {
  Waypoint = 0,
  Icon = 1,
  Route = 2,
  Trail = 3,
  TrailPoints = 4,
  PageMode = 5,
  PageGroup = 6,
  Setting = 7,
  Selections = 8,
  MapLayers = 10,
};

/** Names one object: the type, the number of the item, and its part where an item has several. */
struct tObjectKey {
  tObjectType type;
  std::int16_t id = 0;
  std::int32_t part = 0;
  auto operator<=>(const tObjectKey&) const = default;
};

/** The flash behind the user's data, with a name for each object instead of an address. Replacing
 * an object is safe at any moment: the new copy is written before the old one goes, and after a
 * crash between the two the newer counts.
 *
 *  Its mutex guards all user data, memory and flash alike. It is the innermost lock: whoever holds
 *  it takes no other. */
class tStoredObjects {
 public:
  static constexpr int kLongestBody = 4080;

  /** Without a flash everything stays in memory and is always "written". */
  explicit tStoredObjects(tObjectFlash* flash = nullptr) : flash(flash) {}

  mutable tMutex mutex{tLockRank::UserData};

  /** Hands over each object once, in the order of the keys. */
  void Load(const std::function<void(const tObjectKey&, tMemoryStream& body)>& onObject);

  /** Writes an object in place of the one that has the key. Costs nothing when it is the same.
   *  False when the flash is full, or the body too long: the old one stays. */
  bool Put(const tObjectKey& key, std::span<const std::uint8_t> body);
  /** The same for anything with Fields(). */
  template <class T>
  bool PutRecord(const tObjectKey& key, T record) {
    tMemoryStream stream;
    tRecordFields<true> fields(stream);
    record.Fields(fields);
    return !stream.Overflow() && Put(key, stream.Bytes());
  }
  void Remove(const tObjectKey& key);
  /** All objects of an item, or of a type. */
  void RemoveItem(tObjectType type, int id);
  void RemoveAll(tObjectType type);
  /** Erases the flash. */
  void EraseAll();

  /** Makes room in the flash for a moment; false when nothing is left to do. */
  bool Compact();
  /** Told when an object was replaced or removed, so that there may be something to compact. */
  std::function<void()> onGarbage = [] {};

  bool IsLow() const;
  /** 0 empty to 1 full. */
  float Fill() const;

 private:
  struct tPlace {
    int address;
    std::uint32_t version;
  };

  bool IsSame(const tPlace& place, std::span<const std::uint8_t> body) const;
  void Drop(std::map<tObjectKey, tPlace>::iterator object);

  tObjectFlash* flash;
  std::map<tObjectKey, tPlace> places;
  std::unordered_map<int, tObjectKey> keys;  // by address
  std::uint32_t lastVersion = 0;             // of two copies of an object the higher one counts
};

/** Reads anything with Fields() from an object's body. What the body lacks stays as it was. */
template <class T>
void ReadFields(tStream& body, T& record) {
  tRecordFields<false> fields(body);
  record.Fields(fields);
}
