#pragma once

#include <cstdint>
#include <span>

/** What a TCP/IP stack over the Ethernet port asks of the unit. */

/** Host order to network order, and back. */
std::uint32_t HostToNet32(std::uint32_t value);
std::uint16_t HostToNet16(std::uint16_t value);

/** The ones' complement sum of 16-bit words in the host's order, not complemented. A last odd byte
 *  counts by itself. */
std::uint16_t NetChecksum(std::span<const std::uint8_t> data);

/** The clock since some moment in the past: whole seconds, and ticks of about 55 ms. */
std::int64_t Seconds();
std::int64_t ClockTicks();

/** Deadlines on the millisecond clock. A tick is the 54.936 ms of the stack's own clock. */
std::int64_t SetTimeout(int seconds);
std::int64_t SetTickTimeout(int ticks);
bool TimeoutExpired(std::int64_t deadline);

/** The addresses of a unit that nobody has told others. */
struct tNetworkDefaults {
  const char* gateways[2];
  const char* netmask;
  const char* address;
};
constexpr tNetworkDefaults kNetworkDefaults = {
    {"192.3.2.254", "169.254.91.254"}, "255.255.255.0", "192.168.0.21"};
