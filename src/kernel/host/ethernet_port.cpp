#include "kernel/host/ethernet_port.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <string>

#include "core/geo/random.h"
#include "core/kernel_lock.h"
#include "core/trace.h"
#include "host/ethernet_line.h"
#include "kernel/host/plugs.h"

namespace {

constexpr std::size_t kShortestFrame = 64;
constexpr std::size_t kLongestFrame = 1536;
/** Marks an address that no maker has given out. */
constexpr std::array<std::uint8_t, 3> kMacPrefix = {0x02, 0x4E, 0x56};

struct tPort {
  std::unique_ptr<host::EthernetLine> line;
  std::array<std::uint8_t, kLongestFrame> received;
};

tPort& Port() {
  static tPort& port = *new tPort;
  return port;
}

tMacAddress MakeMac() {
  const auto value = static_cast<std::uint32_t>(NextRandom());
  return {kMacPrefix[0],
          kMacPrefix[1],
          kMacPrefix[2],
          static_cast<std::uint8_t>(value),
          static_cast<std::uint8_t>(value >> 8),
          static_cast<std::uint8_t>(value >> 16)};
}

std::optional<std::string> Interface() { return PluggedIn("ETHERNET", "Interface"); }

void Open(const tMacAddress& mac) {
  DbgPrintf("EthInit");
  if (EthIsOpen()) return;
  const auto named = Interface();
  const std::string interface = named ? *named : host::FirstEthernetInterface();
  if (interface.empty()) {
    DbgPrintf("No Eth");
    return;
  }
  std::string error;
  auto line = host::OpenEthernetLine(interface, error);
  DbgPrintf("Eth: %s", line ? interface.c_str() : error.c_str());
  if (!line && named) TellUnopened(*named, error);
  if (!line) return;
  DbgPrintf("Eth: MAC=%02X:%02X:%02X:%02X:%02X:%02X", mac[0], mac[1], mac[2], mac[3], mac[4],
            mac[5]);
  EthPlugIn(std::move(line));
}

}  // namespace

bool EthIsNamed() { return !Interface().value_or("").empty(); }

bool EthIsOpen() {
  tKernelLock lock;
  return Port().line != nullptr;
}

void EthPlugIn(std::unique_ptr<host::EthernetLine> line) {
  tKernelLock lock;
  Port().line = std::move(line);
}

tMacAddress EthGetMac() {
  const tMacAddress mac = MakeMac();
  Open(mac);
  return mac;
}

std::span<const std::uint8_t> EthReceive() {
  tKernelLock lock;
  tPort& port = Port();
  const int count = port.line ? port.line->Receive(port.received) : 0;
  return std::span(port.received).first(static_cast<std::size_t>(count));
}

bool EthSend(std::span<const std::uint8_t> frame) {
  tKernelLock lock;
  if (!Port().line) return true;
  if (frame.size() >= kShortestFrame) return Port().line->Send(frame);
  std::array<std::uint8_t, kShortestFrame> padded{};
  std::ranges::copy(frame, padded.begin());
  return Port().line->Send(padded);
}
