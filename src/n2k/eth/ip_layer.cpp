#include "n2k/eth/ip_layer.h"

#include <algorithm>
#include <mutex>
#include <utility>

#include "core/trace.h"
#include "host/clock.h"

namespace {

constexpr int kEchoReply = 0;
constexpr int kEchoRequest = 8;
constexpr std::size_t kIcmpHeader = 8;
constexpr std::size_t kUdpHeader = 8;
/** The identification of a packet that only says "I am still here". */
constexpr int kKeepAlive = 1;

std::int64_t Now() { return host::TheClock().Milliseconds(); }
bool IsOneHost(tIpAddress ip) { return ip != kNoIp && ip != kBroadcastIp; }

class tUnitLine : public host::EthernetLine {
  int Receive(std::span<std::uint8_t> room) override {
    const tBytes frame = Head(EthReceive(), room.size());
    std::ranges::copy(frame, room.begin());
    return static_cast<int>(frame.size());
  }
  bool Send(tBytes frame) override { return EthSend(frame); }
};

}  // namespace

tIpLayer& UnitIpLayer() {
  static tMutex mutex;
  static tUnitLine line;
  static tIpLayer* layer = nullptr;  // never ended, like the plug
  std::lock_guard guard(mutex);
  if (!layer) layer = new tIpLayer(line, EthGetMac());
  return *layer;
}

tEthHost tIpLayer::Own() const {
  std::lock_guard guard(mutex);
  return own;
}

void tIpLayer::SetOwnIp(tIpAddress ip) {
  std::lock_guard guard(mutex);
  own.ip = ip;
}

bool tIpLayer::Write(const tByteVector& frame) {
  bytesSent += std::ssize(frame);
  return line.Send(frame);
}

tIpLayer::tTraffic tIpLayer::MeasureTraffic() {
  std::lock_guard guard(mutex);
  return {bytesSent, bytesReceived, sendRate.Measure(bytesSent, Now()),
          receiveRate.Measure(bytesReceived, Now())};
}

void tIpLayer::Pump() {
  std::lock_guard guard(mutex);
  std::array<std::uint8_t, 1536> frame;
  for (int size; (size = line.Receive(frame)) > 0;)
    OnFrame(Head(frame, static_cast<std::size_t>(size)));
  TendSockets();
}

bool tIpLayer::Await(const std::function<bool()>& isSo, int ms) {
  constexpr int kStepMs = 100;
  for (; ms > 0 && !isSo(); ms -= kStepMs) {
    sleep(kStepMs);
    Pump();
  }
  return isSo();
}

void tIpLayer::OnFrame(tBytes frame) {
  constexpr int kArpFrameBytes = 42;
  if (const auto arp = tArpPacket::Read(frame)) {
    bytesReceived += kArpFrameBytes;
    return OnArp(*arp);
  }
  const auto packet = tIpPacket::Read(frame);
  if (!packet) return;
  bytesReceived += packet->payload.data() + packet->payload.size() - frame.data();
  // The plug hears all that goes over the wire, its own frames too.
  const bool isForUs = packet->to.mac == own.mac || packet->to.mac == kBroadcastMac;
  if (!isForUs || packet->from.mac == own.mac) return;
  if (packet->protocol == tIpPacket::Icmp) OnIcmp(*packet);
  if (packet->protocol == tIpPacket::Udp) OnUdp(*packet);
}

// ---- ARP

void tIpLayer::OnArp(const tArpPacket& arp) {
  if (arp.isReply) return Remember(arp.sender);
  if (IsOneHost(own.ip) && arp.target.ip == own.ip)
    Write(tArpPacket{true, own, arp.sender}.Frame());
}

void tIpLayer::Remember(const tEthHost& host) {
  std::lock_guard guard(mutex);
  if (!IsOneHost(host.ip) || host.mac == kBroadcastMac || host.mac == tMacAddress()) return;
  neighbours[host.ip & 0xFF] = host;
}

std::optional<tMacAddress> tIpLayer::Known(tIpAddress ip) const {
  const tEthHost& host = neighbours[ip & 0xFF];
  return host.ip == ip && ip != kNoIp ? std::optional(host.mac) : std::nullopt;
}

std::optional<tMacAddress> tIpLayer::Resolve(tIpAddress ip) {
  constexpr int kTries = 4;
  std::lock_guard guard(mutex);
  for (int tries = 0; tries < kTries && !Known(ip); ++tries) {
    Write(tArpPacket{false, own, {.ip = ip}}.Frame());
    Await([&] { return Known(ip).has_value(); }, 1000);
  }
  return Known(ip);
}

// ---- ping

bool tIpLayer::Ping(const tEthHost& to, std::uint32_t value) {
  std::lock_guard guard(mutex);
  tByteVector request(kIcmpHeader);
  request[0] = kEchoRequest;
  AppendBig(request, value, 4);
  SetChecksum(request, 2);
  echo.reset();
  pingMs = Now();
  return Write(tIpPacket{own, to, tIpPacket::Icmp, 0, request}.Frame());
}

std::optional<tIpLayer::tEcho> tIpLayer::TakeEcho() {
  std::lock_guard guard(mutex);
  return std::exchange(echo, std::nullopt);
}

void tIpLayer::OnIcmp(const tIpPacket& packet) {
  if (packet.payload.size() < kIcmpHeader) return;
  const int type = packet.payload[0];
  if (type == kEchoReply) {
    echo = {ReadBig(packet.payload, kIcmpHeader, 4), static_cast<int>(Now() - pingMs)};
  } else if (type == kEchoRequest) {
    tByteVector reply(4);
    Append(reply, packet.payload.subspan(4));
    SetChecksum(reply, 2);
    Write(tIpPacket{own, packet.from, tIpPacket::Icmp, packet.identification, reply}.Frame());
  } else {
    DbgPrintf("Eth: unknown ICMP [%i]", type);
  }
}

// ---- UDP

tSocket* tIpLayer::SocketAt(std::uint32_t localPort) const {
  const auto socket = std::ranges::find(sockets, localPort, &tSocket::localPort);
  return socket == sockets.end() ? nullptr : *socket;
}

std::uint16_t tIpLayer::FreeLocalPort() const {
  std::lock_guard guard(mutex);
  std::uint16_t port = 0xC000;
  while (SocketAt(port)) ++port;
  return port;
}

std::vector<tIpLayer::tSocketInfo> tIpLayer::OpenSockets() const {
  std::lock_guard guard(mutex);
  std::vector<tSocketInfo> list;
  for (const tSocket* socket : sockets)
    list.push_back({socket->localPort, socket->remote.ip, socket->name});
  return list;
}

bool tIpLayer::Open(tSocket& socket) {
  std::lock_guard guard(mutex);
  Close(socket);
  const tIpAddress ip = socket.remote.ip;
  const auto mac = IsOneHost(ip) ? Resolve(ip) : ip == kNoIp ? tMacAddress() : kBroadcastMac;
  if (!mac) {
    DbgPrintf("Eth: UDP open failed (resolve failed)");
    return false;
  }
  socket.remote.mac = *mac;
  socket.receivedMs = socket.sentMs = Now();
  sockets.insert(sockets.begin(), &socket);
  return socket.isOpen = true;
}

void tIpLayer::Close(tSocket& socket) {
  std::lock_guard guard(mutex);
  std::erase(sockets, &socket);
  socket.isOpen = false;
}

bool tIpLayer::SendTo(tSocket& socket, const tEthHost& to, std::uint16_t port, tBytes data,
                      int identification) {
  std::lock_guard guard(mutex);
  tByteVector datagram;
  AppendBig(datagram, socket.localPort, 2);
  AppendBig(datagram, port, 2);
  AppendBig(datagram, static_cast<std::uint32_t>(kUdpHeader + data.size()) << 16,
            4);  // no checksum
  Append(datagram, data);
  socket.sentMs = Now();
  return Write(tIpPacket{own, to, tIpPacket::Udp, identification, datagram}.Frame());
}

void tIpLayer::OnUdp(const tIpPacket& packet) {
  const tBytes udp = packet.payload;
  const std::size_t length = ReadBig(udp, 4, 2);
  tSocket* socket = SocketAt(ReadBig(udp, 2, 2));
  if (!socket || length < kUdpHeader || length > udp.size()) return;
  if (IsOneHost(socket->remote.ip) && packet.from.ip != socket->remote.ip) return;
  socket->receivedMs = Now();
  if (packet.identification == kKeepAlive && length == kUdpHeader) return;
  if (!socket->onReceive) return DbgPrintf("Eth: UDP->No Rx function %i", socket->localPort);
  socket->onReceive({packet.from, static_cast<std::uint16_t>(ReadBig(udp, 0, 2)),
                     udp.subspan(kUdpHeader, length - kUdpHeader)});
}

void tIpLayer::TendSockets() {
  constexpr int kSilenceMs = 5000;
  const std::int64_t now = Now();
  for (tSocket* socket : std::vector(sockets)) {
    if (!IsOneHost(socket->remote.ip)) continue;
    if (now - socket->receivedMs > kSilenceMs) {
      Close(*socket);
    } else if (now - socket->sentMs > kSilenceMs / 2) {
      SendTo(*socket, socket->remote, socket->remotePort, {}, kKeepAlive);
    }
  }
}
