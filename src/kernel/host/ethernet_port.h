#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>

namespace host {
class EthernetLine;
}

/** The unit's Ethernet plug: whole frames on an interface of the PC, the first one that it lists or
 *  the one in the ".ini" file:
 *
 *      [ETHERNET]
 *      Interface=eth0
 *
 *  With nothing behind the "=" it has no plug.
 *  The PC lets only privileged programs do this. While the port is closed nothing is received and
 *  what is sent goes nowhere. */

using tMacAddress = std::array<std::uint8_t, 6>;

/** Opens the port under a fresh address, which it returns whether or not there is an interface. */
tMacAddress EthGetMac();

/** The ".ini" file names an interface. */
bool EthIsNamed();
bool EthIsOpen();

/** The next frame, at most 1536 bytes; empty when there is none. Valid until the next call. */
std::span<const std::uint8_t> EthReceive();

/** Short frames are filled up to 64 bytes with zeros. False when an open port refused the frame. */
bool EthSend(std::span<const std::uint8_t> frame);

/** Another line in place of the PC's interface, which is then left alone. For tests. */
void EthPlugIn(std::unique_ptr<host::EthernetLine> line);
