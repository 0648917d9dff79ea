#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <vector>

#include "userdata/n2k_name.h"

/** Which devices the boat has had, and who of them was on the network together with whom, on earlier days
 *  too. It tells the new device in an old one's place from one that has always been there beside it. */
class tDeviceHistory {
 public:
  /** A device speaks. */
  void OnHeard(const tN2kName& name);
  /** It has left the network. */
  void OnGone(const tN2kName& name);
  /** One that has been here before anybody kept a history. */
  void AddOld(const tN2kName& name);

  bool Knows(const tN2kName& name) const { return Find(name) != nullptr; }
  /** The boat has got it after the other one, or never had that, and they were never there together. */
  bool CameAfter(const tN2kName& newer, const tN2kName& other) const;

  /** When there is something new. */
  void Save();
  void Load();

 private:
  struct tKnown {
    tN2kName name;
    std::deque<bool> hasMet;                 // each of those that came before it
    std::optional<std::int64_t> lastWord{};  // by number, while it is on the network
  };
  struct tStored;

  const tKnown* Find(const tN2kName& name) const;
  void Add(const tN2kName& name, bool hasMetAll);

  std::vector<tKnown> devices;  // in the order in which they came
  std::int64_t words = 0;
  bool hasNews = false;
};
