#include "n2k/eth/bootp.h"

#include "core/trace.h"
#include "kernel/host/net_tools.h"

namespace {

constexpr std::uint32_t kTransaction = 0x564D5831;
constexpr std::uint32_t kCookie = 0x63825363;
constexpr std::size_t kCookieAt = 236;
constexpr std::size_t kShortestReply = 272;
constexpr std::size_t kRequestBytes = 548;
enum tOption : std::uint8_t { kPadding = 0, kSubnetMask = 1, kMessageType = 53, kLastOption = 255 };

tByteVector Request(const tMacAddress& mac) {
  constexpr std::uint8_t kDiscover[] = {kMessageType, 1, 1, kLastOption};
  tByteVector request = {1, 1, 6, 0};  // a request, on Ethernet, with its addresses of six bytes
  AppendBig(request, kTransaction, 4);
  AppendBig(request, static_cast<std::uint32_t>(Seconds()), 2);
  request.resize(28);
  Append(request, mac);
  request.resize(kCookieAt);
  AppendBig(request, kCookie, 4);
  Append(request, kDiscover);
  request.resize(kRequestBytes);
  return request;
}

std::optional<tLease> AskServer(tIpLayer& layer) {
  constexpr int kTries = 4;
  std::optional<tLease> lease;
  tSocket socket{"DHCP", {.ip = kBroadcastIp}, 68, 67, [&](const tDatagram& datagram) {
                   if (!lease) lease = ReadBootpReply(datagram.data);
                 }};
  layer.Open(socket);
  for (int tries = 0; tries < kTries && !lease; ++tries) {
    DbgPrintf("BootP Sent");
    layer.Send(socket, Request(layer.Own().mac));
    if (!layer.Await([&] { return lease.has_value(); }, 1000)) DbgPrintf("TxReply=Timeout");
  }
  layer.Close(socket);
  DbgPrintf("%s", lease ? ("IP=" + IpText(lease->ip)).c_str() : "BootP failed");
  return lease;
}

tLease ProbeForFreeAddress(tIpLayer& layer) {
  for (tIpAddress ip = EthParseIp(kNetworkDefaults.address); (ip & 0xFF) != 0xFF; ++ip) {
    const bool isUsed = layer.Resolve(ip).has_value();
    DbgPrintf("[%s] IP=%s", isUsed ? "Used" : "Free", IpText(ip).c_str());
    if (!isUsed) return {ip};
  }
  DbgPrintf("Unabled to find a free IP");
  return {};
}

}  // namespace

std::optional<tLease> ReadBootpReply(tBytes reply) {
  tLease lease{ReadBig(reply, 16, 4)};
  if (reply.size() < kShortestReply || ReadBig(reply, 4, 4) != kTransaction || lease.ip == kNoIp) {
    return std::nullopt;
  }
  if (ReadBig(reply, kCookieAt, 4) != kCookie) return lease;
  for (tBytes rest = reply.subspan(kCookieAt + 4); rest.size() > 1 && rest[0] != kLastOption;) {
    if (rest[0] == kSubnetMask) lease.subnetMask = ReadBig(rest, 2, 4);
    rest = Tail(rest, rest[0] == kPadding ? 1 : 2U + rest[1]);
  }
  return lease;
}

tLease FindOwnAddress(tIpLayer& layer) {
  layer.SetOwnIp(kNoIp);
  const auto offered = AskServer(layer);
  const tLease lease = offered ? *offered : ProbeForFreeAddress(layer);
  layer.SetOwnIp(lease.ip);
  return lease;
}
