#pragma once

#include <cstdint>
#include <optional>
#include <vector>

/** Addresses that are asked in turn until they answer, each six times at most. */
class tAddressPollList {
 public:
  /** One that is on the list stays where it is. */
  void Add(std::uint8_t address);
  void MarkDone(std::uint8_t address);
  std::optional<std::uint8_t> Next();

 private:
  struct tEntry {
    std::uint8_t address;
    int tries = 0;
  };
  std::vector<tEntry> entries;  // the next one first
};
