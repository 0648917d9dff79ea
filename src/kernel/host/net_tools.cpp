#include "kernel/host/net_tools.h"

#include <bit>

#include "host/clock.h"

namespace {

constexpr double kTickMs = 54.935999560512004;

std::int64_t Now() { return host::TheClock().Milliseconds(); }

}  // namespace

std::uint32_t HostToNet32(std::uint32_t value) {
  return std::endian::native == std::endian::big ? value : __builtin_bswap32(value);
}

std::uint16_t HostToNet16(std::uint16_t value) {
  return std::endian::native == std::endian::big ? value : __builtin_bswap16(value);
}

std::uint16_t NetChecksum(std::span<const std::uint8_t> data) {
  std::uint64_t sum = 0;
  for (std::size_t i = 0; i + 1 < data.size(); i += 2) sum += data[i] | data[i + 1] << 8;
  if (data.size() % 2) sum += data.back();
  while (sum >> 16) sum = (sum & 0xFFFF) + (sum >> 16);
  return static_cast<std::uint16_t>(sum);
}

std::int64_t Seconds() { return Now() / 1000; }
std::int64_t ClockTicks() { return Now() / 55; }

std::int64_t SetTimeout(int seconds) { return Now() + seconds * 1000LL; }

std::int64_t SetTickTimeout(int ticks) {
  return Now() + static_cast<std::int64_t>(ticks * kTickMs);
}

bool TimeoutExpired(std::int64_t deadline) { return Now() >= deadline; }
