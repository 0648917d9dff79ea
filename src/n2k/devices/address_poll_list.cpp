#include "n2k/devices/address_poll_list.h"

#include <algorithm>

#include "n2k/can/pgn.h"

void tAddressPollList::Add(std::uint8_t address) {
  const bool isListed = std::ranges::count(entries, address, &tEntry::address) > 0;
  if (!isListed && address < kNullAddress) entries.push_back({address});
}

void tAddressPollList::MarkDone(std::uint8_t address) {
  std::erase_if(entries, [address](const tEntry& entry) { return entry.address == address; });
}

std::optional<std::uint8_t> tAddressPollList::Next() {
  constexpr int kMostTries = 6;
  if (entries.empty()) return std::nullopt;
  tEntry entry = entries.front();
  entries.erase(entries.begin());
  if (++entry.tries < kMostTries) entries.push_back(entry);
  return entry.address;
}
