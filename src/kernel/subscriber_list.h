#pragma once

#include <cstdint>
#include <limits>
#include <vector>

#include "kernel/message.h"

/** The mailboxes that a service tells its news, each with what it asked for. The owner guards
 *  it. */
class tSubscriberList {
 public:
  static constexpr std::int32_t kAnyKey = std::numeric_limits<std::int32_t>::max();
  struct tSubscription {
    std::int32_t key;
    tMailAddress address;
    tRef<tObject> data;
  };

  explicit tSubscriberList(int capacity) : capacity(capacity) {}
  /** False when the list is full. The same key and address may stand in it twice. */
  bool Add(std::int32_t key, const tMailAddress& address, tRef<tObject> data = nullptr);
  /** Removes the first match. */
  bool Remove(std::int32_t key, const tMailAddress& address);
  void Clear() { entries.clear(); }

  int Count() const { return static_cast<int>(entries.size()); }
  auto begin() const { return entries.begin(); }
  auto end() const { return entries.end(); }

 private:
  int capacity;
  std::vector<tSubscription> entries;
};
