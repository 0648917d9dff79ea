#include "n2k/eth/frames.h"

#include <algorithm>
#include <cstdlib>

#include "kernel/host/net_tools.h"

namespace {

constexpr std::uint32_t kIpType = 0x0800;
constexpr std::uint32_t kArpType = 0x0806;
constexpr std::size_t kEthernetHeader = 14;
constexpr std::size_t kIpHeader = 20;
constexpr std::size_t kArpBytes = 28;

tByteVector BeginFrame(const tMacAddress& to, const tMacAddress& from, std::uint32_t type) {
  tByteVector frame(to.begin(), to.end());
  Append(frame, from);
  AppendBig(frame, type, 2);
  return frame;
}

/** Empty for a frame of another type. */
tBytes Contents(tBytes frame, std::uint32_t type) {
  return ReadBig(frame, 12, 2) == type ? frame.subspan(kEthernetHeader) : tBytes();
}

tMacAddress MacAt(tBytes bytes, std::size_t at) {
  tMacAddress mac;
  std::ranges::copy(bytes.subspan(at, mac.size()), mac.begin());
  return mac;
}

}  // namespace

tIpAddress EthParseIp(const std::string& text) {
  tIpAddress ip = 0;
  std::size_t at = 0;
  for (int number = 0; number < 4; ++number) {
    if (number > 0 && (at = text.find('.', at) + 1) == 0) return kNoIp;
    ip = ip << 8 | static_cast<std::uint8_t>(std::strtoul(text.c_str() + at, nullptr, 10));
  }
  return ip;
}

std::string IpText(tIpAddress ip) {
  std::string text = std::to_string(ip >> 24);
  for (const int shift : {16, 8, 0}) text += "." + std::to_string(ip >> shift & 0xFF);
  return text;
}

std::uint32_t ReadBig(tBytes bytes, std::size_t at, std::size_t count) {
  if (at + count > bytes.size()) return 0;
  std::uint32_t value = 0;
  for (const std::uint8_t byte : bytes.subspan(at, count)) value = value << 8 | byte;
  return value;
}

void AppendBig(tByteVector& bytes, std::uint32_t value, int count) {
  while (count-- > 0) bytes.push_back(static_cast<std::uint8_t>(value >> 8 * count));
}

void Append(tByteVector& bytes, tBytes more) {
  for (const std::uint8_t byte : more) bytes.push_back(byte);
}

void SetChecksum(std::span<std::uint8_t> bytes, std::size_t at) {
  StoreLittle(&bytes[at], static_cast<std::uint16_t>(~NetChecksum(bytes)));
}

tByteVector tArpPacket::Frame() const {
  constexpr std::uint8_t kOfIpOnEthernet[] = {0, 1, 8, 0, 6, 4};
  tByteVector frame = BeginFrame(kBroadcastMac, sender.mac, kArpType);
  Append(frame, kOfIpOnEthernet);
  AppendBig(frame, isReply ? 2 : 1, 2);
  for (const tEthHost& host : {sender, target}) {
    Append(frame, host.mac);
    AppendBig(frame, host.ip, 4);
  }
  return frame;
}

std::optional<tArpPacket> tArpPacket::Read(tBytes frame) {
  const tBytes arp = Contents(frame, kArpType);
  const std::uint32_t operation = ReadBig(arp, 6, 2);
  if (arp.size() < kArpBytes || (operation != 1 && operation != 2)) return std::nullopt;
  return tArpPacket{
      operation == 2, {MacAt(arp, 8), ReadBig(arp, 14, 4)}, {MacAt(arp, 18), ReadBig(arp, 24, 4)}};
}

tByteVector tIpPacket::Frame() const {
  constexpr std::uint32_t kVersionAndHeaderLength = 0x4500;
  tByteVector frame = BeginFrame(to.mac, from.mac, kIpType);
  AppendBig(frame, kVersionAndHeaderLength, 2);
  AppendBig(frame, static_cast<std::uint32_t>(kIpHeader + payload.size()), 2);
  AppendBig(frame, static_cast<std::uint32_t>(identification) << 16, 4);  // and no fragments
  AppendBig(frame, protocol == Udp ? 254 : 128, 1);                       // hops to live
  AppendBig(frame, static_cast<std::uint32_t>(protocol) << 16, 3);        // and the checksum
  AppendBig(frame, from.ip, 4);
  AppendBig(frame, to.ip, 4);
  SetChecksum(std::span(frame).subspan(kEthernetHeader), 10);
  Append(frame, payload);
  return frame;
}

std::optional<tIpPacket> tIpPacket::Read(tBytes frame) {
  const tBytes ip = Contents(frame, kIpType);
  if (ip.size() < kIpHeader || ip[0] >> 4 != 4) return std::nullopt;
  const std::size_t header = (ip[0] & 0x0FU) * 4;
  const std::size_t total = ReadBig(ip, 2, 2);
  const bool isFragment = (ReadBig(ip, 6, 2) & 0x3FFF) != 0;
  if (header < kIpHeader || total < header || total > ip.size() || isFragment) return std::nullopt;
  return tIpPacket{{MacAt(frame, 6), ReadBig(ip, 12, 4)},
                   {MacAt(frame, 0), ReadBig(ip, 16, 4)},
                   ip[9],
                   static_cast<int>(ReadBig(ip, 4, 2)),
                   ip.subspan(header, total - header)};
}
