#pragma once

#include "host/device_key.h"
#include "kernel/message.h"

/** A key of the case went down, or came up. */
template <int code>
struct tKeyMessageOf : tMessageOf<tComponent::KeyServer, code> {
  tKeyMessageOf(int listener, tDeviceKey key)
      : listener(static_cast<std::int16_t>(listener)), key(key) {}
  std::int16_t listener;  // the key under which the listener joined
  tDeviceKey key;
};
using tKeyDownMessage = tKeyMessageOf<0>;
using tKeyUpMessage = tKeyMessageOf<1>;

/** How key presses enter the firmware: each goes out once to every listener, in the order in which
 *  the keys move. Holds, repeats and double presses are the listener's to see. */
class tKeyServer {
 public:
  /** At most two; a third is not added. */
  static void AddListener(int key, const tMailAddress& address);
  /** Removes the first entry with both. */
  static void RemoveListener(int key, const tMailAddress& address);
  /** True when a key has moved since the last call. */
  static bool TakeUserActivity();
};

/** The service's row of the task table. */
void StartKeyServer();
