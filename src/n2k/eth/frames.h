#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "kernel/host/ethernet_port.h"
#include "n2k/can/message.h"

/** Ethernet frames with ARP and IPv4 in them, highest byte first. Readers give nothing for a frame
 *  that is shorter than it says. */

using tIpAddress = std::uint32_t;  // the first of its four numbers is the highest byte
constexpr tIpAddress kNoIp = 0;
constexpr tIpAddress kBroadcastIp = 0xFFFFFFFF;
constexpr tMacAddress kBroadcastMac = {0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF};

/** "192.168.0.21"; kNoIp when a dot is missing. */
tIpAddress EthParseIp(const std::string& text);
std::string IpText(tIpAddress ip);

struct tEthHost {
  tMacAddress mac = {};
  tIpAddress ip = kNoIp;
};

using tByteVector = std::vector<std::uint8_t>;
/** Of up to four bytes; 0 when they are not all there. */
std::uint32_t ReadBig(tBytes bytes, std::size_t at, std::size_t count);
void AppendBig(tByteVector& bytes, std::uint32_t value, int count);
void Append(tByteVector& bytes, tBytes more);
/** Fills in the Internet checksum of all the bytes, whose place at `at` holds zeros. */
void SetChecksum(std::span<std::uint8_t> bytes, std::size_t at);

struct tArpPacket {
  bool isReply = false;
  tEthHost sender;
  tEthHost target;

  /** Always for everybody. */
  tByteVector Frame() const;
  static std::optional<tArpPacket> Read(tBytes frame);
};

struct tIpPacket {
  enum tProtocol : int { Icmp = 1, Udp = 17 };

  tEthHost from;
  tEthHost to;
  int protocol = Udp;
  int identification = 0;
  tBytes payload;

  tByteVector Frame() const;
  /** Whole packets only: no fragments. The payload lies in the frame. */
  static std::optional<tIpPacket> Read(tBytes frame);
};
