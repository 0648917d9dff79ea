#include "userdata/stored_objects.h"

#include <algorithm>
#include <mutex>

namespace {

/** In front of each body. */
constexpr int kHeadSize = tDSObject::kLongestPayload - tStoredObjects::kLongestBody;

tObjectKey ReadKey(tDSStore& flash, tDSType type) {
  tObjectKey key{type};
  flash.ReadInt16(key.id).ReadInt32(key.part);
  return key;
}

/** The rest of the object that is open. */
tByteArray ReadBody(tDSStore& flash, const tDSObject& object) {
  tByteArray body(std::max(0, object.length - kHeadSize));
  flash.ReadBytes(body);
  return body;
}

}  // namespace

void tStoredObjects::Load(
    const std::function<void(const tObjectKey&, tMemoryStream& body)>& onObject) {
  std::lock_guard lock(mutex);
  std::map<tObjectKey, tByteArray> bodies;
  flash.Scan([&](const tDSObject& object) {
    const tObjectKey key = ReadKey(flash, object.type);
    bodies[key] = ReadBody(flash, object);
    Place(key, object.address);
  });
  for (const auto& [key, body] : bodies) {
    tMemoryStream stream(body);
    onObject(key, stream);
  }
}

bool tStoredObjects::IsSame(int address, std::span<const std::uint8_t> body) const {
  const auto object = flash.OpenObject(address);
  bool isSame = object && object->length == kHeadSize + static_cast<int>(body.size());
  if (isSame) {
    ReadKey(flash, object->type);
    isSame = std::ranges::equal(ReadBody(flash, *object), body);
  }
  flash.EndAccess();
  return isSame;
}

bool tStoredObjects::Put(const tObjectKey& key, std::span<const std::uint8_t> body) {
  std::lock_guard lock(mutex);
  return isErased || PutEvenIfErased(key, body);
}

bool tStoredObjects::PutEvenIfErased(const tObjectKey& key, std::span<const std::uint8_t> body) {
  std::lock_guard lock(mutex);
  if (const auto old = addresses.find(key); old != addresses.end() && IsSame(old->second, body)) {
    return true;
  }
  const auto write = [&] {
    flash.BeginObject(key.type);
    flash.WriteInt16(key.id).WriteInt32(key.part).WriteBytes(body);
    return flash.CommitObject();
  };
  auto address = write();
  if (!address) DeleteReplaced();
  while (!address && Compact()) address = write();
  if (!address) return false;
  Place(key, *address);
  changed.Tell();
  return true;
}

/** The object at the address counts from now on. The one before stays until a sync. */
void tStoredObjects::Place(const tObjectKey& key, int address) {
  const auto [object, isNew] = addresses.try_emplace(key, address);
  if (!isNew) {
    keys.erase(object->second);
    replaced.emplace(key, tReplaced{object->second, syncs});
    object->second = address;
  }
  keys[address] = key;
}

void tStoredObjects::DeleteReplaced() {
  std::unique_lock lock(mutex);
  const int sync = ++syncs;
  lock.unlock();
  if (!flash.Sync()) return;
  lock.lock();
  const auto deleted = std::erase_if(replaced, [&](const auto& entry) {
    const tReplaced& old = entry.second;
    return old.syncsBefore < sync && flash.DeleteObject(old.address);
  });
  if (deleted > 0) garbageMade.Tell();
}

/** With the ones before it, or the next start would bring one back. What the PC's disk refuses to
 *  delete now goes with the next DeleteReplaced. */
tStoredObjects::tAddresses::iterator tStoredObjects::Drop(tAddresses::iterator object) {
  replaced.emplace(object->first, tReplaced{object->second, syncs});
  const auto [first, last] = replaced.equal_range(object->first);
  for (auto old = first; old != last;) {
    old = flash.DeleteObject(old->second.address) ? replaced.erase(old) : std::next(old);
  }
  keys.erase(object->second);
  garbageMade.Tell();
  changed.Tell();
  return addresses.erase(object);
}

void tStoredObjects::Remove(const tObjectKey& key) {
  std::lock_guard lock(mutex);
  if (const auto object = addresses.find(key); object != addresses.end()) Drop(object);
}

void tStoredObjects::RemoveItem(tDSType type, int id) {
  std::lock_guard lock(mutex);
  const auto number = static_cast<std::int16_t>(id);
  auto object = addresses.lower_bound({type, number, INT32_MIN});
  while (object != addresses.end() && object->first.type == type && object->first.id == number) {
    object = Drop(object);
  }
}

void tStoredObjects::RemoveAll(tDSType type) {
  std::lock_guard lock(mutex);
  auto object = addresses.lower_bound({type, INT16_MIN, INT32_MIN});
  while (object != addresses.end() && object->first.type == type) object = Drop(object);
}

void tStoredObjects::EraseAll() {
  std::lock_guard lock(mutex);
  addresses.clear();
  keys.clear();
  replaced.clear();
  flash.EraseAll();
  isErased = true;
}

bool tStoredObjects::Compact() {
  {
    std::lock_guard lock(mutex);
    if (!flash.IsWorthCompaction()) return false;
    for (const int old : flash.OldestObjects()) {
      const auto key = keys.find(old);
      if (key == keys.end()) continue;  // replaced
      const auto copy = flash.CopyObject(old);
      if (!copy) return false;
      Place(tObjectKey(key->second), *copy);
    }
  }
  DeleteReplaced();
  return flash.EraseOldestSector();
}
