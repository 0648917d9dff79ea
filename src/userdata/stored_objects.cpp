#include "userdata/stored_objects.h"

#include <algorithm>
#include <mutex>

#include "core/trace.h"
#include "userdata/object_flash.h"

namespace {

/** What precedes the body of each object. The flash itself looks at the first field of settings. */
struct tObjectHead {
  std::int16_t id = 0;
  std::int32_t part = 0;
  std::uint32_t version = 0;

  static constexpr int kSize = 10;
  void Fields(auto& record) { record.Int16(id).Int32(part).UInt32(version); }
};
static_assert(tObjectHead::kSize + tStoredObjects::kLongestBody == tObjectFlash::kLongestObject);

}  // namespace

void tStoredObjects::Load(
    const std::function<void(const tObjectKey&, tMemoryStream& body)>& onObject) {
  std::lock_guard lock(mutex);
  if (!flash) return;
  std::map<tObjectKey, tByteArray> bodies;
  std::vector<int> outdated;
  flash->Scan([&](int address, int type, std::span<const std::uint8_t> bytes) {
    if (bytes.size() < tObjectHead::kSize) return;
    tObjectHead head;
    tMemoryStream stream(bytes);
    ReadFields(stream, head);
    const tObjectKey key{static_cast<tObjectType>(type), head.id, head.part};
    lastVersion = std::max(lastVersion, head.version);

    const auto [object, isFirst] = places.try_emplace(key, tPlace{address, head.version});
    if (!isFirst) {
      const bool isNewer = head.version > object->second.version;
      outdated.push_back(isNewer ? object->second.address : address);
      if (!isNewer) return;
      object->second = {address, head.version};
    }
    const auto body = bytes.subspan(tObjectHead::kSize);
    bodies[key].assign(body.begin(), body.end());
  });
  for (const int address : outdated) flash->Delete(address);
  for (const auto& [key, place] : places) keys[place.address] = key;
  for (const auto& [key, body] : bodies) {
    tMemoryStream stream(body);
    onObject(key, stream);
  }
}

bool tStoredObjects::IsSame(const tPlace& place, std::span<const std::uint8_t> body) const {
  const tByteArray bytes = flash->Read(place.address);
  return bytes.size() >= tObjectHead::kSize &&
         std::ranges::equal(std::span(bytes).subspan(tObjectHead::kSize), body);
}

bool tStoredObjects::Put(const tObjectKey& key, std::span<const std::uint8_t> body) {
  std::lock_guard lock(mutex);
  if (body.size() > kLongestBody) {
    DbgPrintf("User data: object %d/%d is too long", static_cast<int>(key.type), key.id);
    return false;
  }
  if (!flash) return true;
  const auto old = places.find(key);
  if (old != places.end() && IsSame(old->second, body)) return true;

  tObjectHead head{key.id, key.part, ++lastVersion};
  tMemoryStream stream;
  tRecordFields<true> fields(stream);
  head.Fields(fields);
  stream.WriteBytes(body);
  auto address = flash->Write(static_cast<int>(key.type), stream.Bytes());
  while (!address && Compact()) {
    address = flash->Write(static_cast<int>(key.type), stream.Bytes());
  }
  if (!address) return false;

  if (const auto before = places.find(key); before != places.end()) Drop(before);
  places[key] = {*address, head.version};
  keys[*address] = key;
  return true;
}

void tStoredObjects::Drop(std::map<tObjectKey, tPlace>::iterator object) {
  const int address = object->second.address;
  places.erase(object);
  keys.erase(address);
  flash->Delete(address);
  onGarbage();
}

void tStoredObjects::Remove(const tObjectKey& key) {
  std::lock_guard lock(mutex);
  if (const auto object = places.find(key); object != places.end()) Drop(object);
}

void tStoredObjects::RemoveItem(tObjectType type, int id) {
  std::lock_guard lock(mutex);
  const auto number = static_cast<std::int16_t>(id);
  auto object = places.lower_bound({type, number, INT32_MIN});
  while (object != places.end() && object->first.type == type && object->first.id == number) {
    Drop(object++);
  }
}

void tStoredObjects::RemoveAll(tObjectType type) {
  std::lock_guard lock(mutex);
  auto object = places.lower_bound({type, INT16_MIN, INT32_MIN});
  while (object != places.end() && object->first.type == type) Drop(object++);
}

void tStoredObjects::EraseAll() {
  std::lock_guard lock(mutex);
  places.clear();
  keys.clear();
  if (flash) flash->EraseAll();
}

bool tStoredObjects::Compact() {
  std::lock_guard lock(mutex);
  return flash && flash->Compact([this](int from, int to) {
    const auto moved = keys.extract(from);
    if (moved.empty()) return false;
    places.at(moved.mapped()).address = to;
    keys[to] = moved.mapped();
    return true;
  });
}

bool tStoredObjects::IsLow() const {
  std::lock_guard lock(mutex);
  return flash && flash->IsLow();
}

float tStoredObjects::Fill() const {
  std::lock_guard lock(mutex);
  return flash ? flash->Fill() : 0;
}
