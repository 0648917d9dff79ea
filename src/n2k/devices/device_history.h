#pragma once

#include <vector>

#include "userdata/n2k_name.h"

/** Which devices the boat has had, and who of them was on the network together with whom, on earlier days
 *  too. It tells the new device in an old one's place from one that has always been there beside it. */
class tDeviceHistory {
 public:
  /** A device speaks. */
  void OnHeard(const tN2kName& name);
  /** One that has been here before anybody kept a history. */
  void AddOld(const tN2kName& name);

  bool Knows(const tN2kName& name) const { return Find(name) != nullptr; }
  /** The boat has got it only after the other one was last heard, or never had that. */
  bool CameAfter(const tN2kName& newer, const tN2kName& other) const;

  /** When there is something new. */
  void Save();
  void Load();

 private:
  struct tKnown {
    tN2kName name;
    int number = 0;  // in the order in which they came; 0 for the old ones
    int newestMet = 0;

    void Fields(auto& record) { record.Part(name).UInt16(number, newestMet); }
  };
  struct tStored;

  const tKnown* Find(const tN2kName& name) const;
  void Add(const tKnown& known);

  std::vector<tKnown> devices;
  int newest = 0;
  bool hasNews = false;
};
