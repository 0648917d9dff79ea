#pragma once

#include <functional>

#include "host/ethernet_line.h"
#include "kernel/mutex.h"
#include "kernel/task.h"
#include "n2k/eth/frames.h"
#include "n2k/rate.h"

struct tDatagram {
  tEthHost from;
  std::uint16_t fromPort;
  tBytes data;
};

/** One end of a UDP connection. Its owner fills it in, has it opened, and closes it before it goes. */
struct tSocket {
  std::string name = {};
  /** Datagrams of others are dropped, unless it is kNoIp or kBroadcastIp. */
  tEthHost remote = {};
  std::uint16_t localPort = 0;
  std::uint16_t remotePort = 0;
  /** Called from Pump. */
  std::function<void(const tDatagram&)> onReceive = {};

  // Kept by the layer.
  bool isOpen = false;
  std::int64_t receivedMs = 0;
  std::int64_t sentMs = 0;
};

/** A small IPv4 on raw Ethernet frames: ARP, ping and UDP. Nothing happens unless somebody pumps it.
 *  For any task; calls that wait keep the others out meanwhile. */
class tIpLayer {
 public:
  tIpLayer(host::EthernetLine& line, const tMacAddress& mac,
           std::function<void(int ms)> sleep = TaskSleep)
      : line(line), own{mac}, sleep(std::move(sleep)) {}

  tEthHost Own() const;
  void SetOwnIp(tIpAddress ip);

  /** Works on all frames that wait. A socket towards one address is kept alive by an empty datagram
   *  after 2.5 s without sending, and closed after 5 s without hearing. */
  void Pump();
  /** Pumps every 100 ms until it is so. False when the time has run out. */
  bool Await(const std::function<bool()>& isSo, int ms);

  /** Asks for up to 4 s unless it is known. */
  std::optional<tMacAddress> Resolve(tIpAddress ip);
  void Remember(const tEthHost& host);

  bool Ping(const tEthHost& to, std::uint32_t value);
  struct tEcho {
    std::uint32_t value;
    int roundTripMs;
  };
  /** Each answer once. */
  std::optional<tEcho> TakeEcho();

  /** Resolves the remote address. False, and closed, when nobody has it. */
  bool Open(tSocket& socket);
  void Close(tSocket& socket);
  bool Send(tSocket& socket, tBytes data) {
    return SendTo(socket, socket.remote, socket.remotePort, data);
  }
  bool SendTo(tSocket& socket, const tEthHost& to, std::uint16_t port, tBytes data,
              int identification = 0);
  /** The lowest from 0xC000 on. */
  std::uint16_t FreeLocalPort() const;
  struct tSocketInfo {
    std::uint16_t localPort;
    tIpAddress remote;
    std::string name;
  };
  /** The newest first. */
  std::vector<tSocketInfo> OpenSockets() const;

  /** Bytes of whole frames; the rates per second since the last call. */
  struct tTraffic {
    std::int64_t sent;
    std::int64_t received;
    int sendRate;
    int receiveRate;
  };
  tTraffic MeasureTraffic();

 private:
  bool Write(const tByteVector& frame);
  void OnFrame(tBytes frame);
  void OnArp(const tArpPacket& arp);
  void OnIcmp(const tIpPacket& packet);
  void OnUdp(const tIpPacket& packet);
  void TendSockets();
  tSocket* SocketAt(std::uint32_t localPort) const;
  std::optional<tMacAddress> Known(tIpAddress ip) const;

  mutable tMutex mutex;
  host::EthernetLine& line;
  tEthHost own;
  const std::function<void(int)> sleep;
  std::array<tEthHost, 256> neighbours;  // by the last byte of their address
  std::vector<tSocket*> sockets;
  std::int64_t pingMs = 0;
  std::optional<tEcho> echo;
  std::int64_t bytesSent = 0;
  std::int64_t bytesReceived = 0;
  tRate sendRate, receiveRate;
};

/** The layer on the unit's Ethernet plug, for the screens that test it. No task pumps it, so it has no
 *  address. The first call opens the plug. */
tIpLayer& UnitIpLayer();
