#pragma once

#include <algorithm>
#include <cstdlib>
#include <sstream>
#include <string>

#include "bench/task_bench.h"
#include "kernel/host/device_keys.h"

/** The keys of a whole unit that a test has booted, named as in helm scripts. */
namespace bench {

inline void Hold(const std::string& key, int ms) {
  const char* const names[] = {"UP",  "DOWN", "LEFT",  "RIGHT", "MENU", "EXIT",
                               "ENT", "WPT",  "PAGES", "ZOUT",  "ZIN",  "PWR"};
  const auto found = std::ranges::find(names, key);
  if (found == std::end(names)) std::abort();
  MoveDeviceKey(static_cast<tDeviceKey>(found - names), tKeyMove::Down);
  Wait(ms);
  MoveDeviceKey(static_cast<tDeviceKey>(found - names), tKeyMove::Up);
  Wait(100);
}

/** "MENU DOWN*3 ENT" */
inline void Press(const std::string& script) {
  std::istringstream keys(script);
  for (std::string key; keys >> key;) {
    const std::size_t star = key.find('*');
    const int times = star == std::string::npos ? 1 : std::stoi(key.substr(star + 1));
    for (int i = 0; i < times; ++i) Hold(key.substr(0, star), 100);
  }
}

}  // namespace bench
