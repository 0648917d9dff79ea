#include "userdata/stored_objects.h"

#include <algorithm>
#include <mutex>

#include "core/trace.h"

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
    if (const auto older = addresses.find(key); older != addresses.end()) {
      flash.DeleteObject(older->second);
    }
    addresses[key] = object.address;
  });
  for (const auto& [key, address] : addresses) keys[address] = key;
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
  while (!address && Compact()) address = write();
  if (!address) return false;

  if (const auto old = addresses.find(key); old != addresses.end()) Drop(old);
  addresses[key] = *address;
  keys[*address] = key;
  return true;
}

tStoredObjects::tAddresses::iterator tStoredObjects::Drop(tAddresses::iterator object) {
  flash.DeleteObject(object->second);
  keys.erase(object->second);
  garbageMade.Tell();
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
  flash.EraseAll();
  isErased = true;
}

bool tStoredObjects::Compact() {
  std::lock_guard lock(mutex);
  return flash.Compact([this](const tDSObject& copy, int oldAddress) {
    auto moved = keys.extract(oldAddress);
    if (moved.empty()) return false;
    addresses[moved.mapped()] = copy.address;
    moved.key() = copy.address;
    keys.insert(std::move(moved));
    return true;
  });
}
