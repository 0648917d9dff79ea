#pragma once

#include <map>
#include <utility>

#include "userdata/data_storage.h"
#include "userdata/object_flash.h"

/** A flash with as much room as a test gives it. What is deleted takes room until it is compacted.
 */
class tFlashInMemory : public tObjectFlash {
 public:
  struct tObject {
    int type;
    tByteArray bytes;
  };
  std::map<int, tObject> objects;
  int room = 4 << 20;
  int writes = 0;

  void Scan(const std::function<void(int, int, std::span<const std::uint8_t>)>& onObject) override {
    for (const auto& [address, object] : objects) onObject(address, object.type, object.bytes);
  }
  std::optional<int> Write(int type, std::span<const std::uint8_t> bytes) override {
    const int size = static_cast<int>(bytes.size()) + 6;
    if (used + size > room) return std::nullopt;
    used += size;
    ++writes;
    objects[++lastAddress] = {type, {bytes.begin(), bytes.end()}};
    return lastAddress;
  }
  tByteArray Read(int address) override {
    const auto found = objects.find(address);
    return found == objects.end() ? tByteArray() : found->second.bytes;
  }
  void Delete(int address) override { objects.erase(address); }
  bool Compact(const std::function<bool(int, int)>& onMoved) override {
    int living = 0;
    for (const auto& [address, object] : objects) living += object.bytes.size() + 6;
    if (living == used) return false;
    used = living;
    for (auto& [address, object] : std::exchange(objects, {})) {
      if (onMoved(address, ++lastAddress)) objects[lastAddress] = std::move(object);
    }
    return true;
  }
  void EraseAll() override {
    objects.clear();
    used = 0;
  }
  bool IsLow() const override { return used > room / 2; }
  float Fill() const override { return static_cast<float>(used) / static_cast<float>(room); }

 private:
  int used = 0;
  int lastAddress = 0;
};

/** The unit's store, which a test can switch off and on again. */
class tUnitStore {
 public:
  explicit tUnitStore(tObjectFlash& flash) : objects(&flash), store(objects) {}
  tDataStorage* operator->() { return &store; }

 private:
  tStoredObjects objects;
  tDataStorage store;
};
