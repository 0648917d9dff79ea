#pragma once

#include <atomic>

#include "n2k/eth/ip_layer.h"
#include "n2k/eth/remote_screen.h"

/** Units on one Ethernet find each other and offer each other their NMEA 2000 plug and their screen.
 *  One asks who is there, the others answer with what they offer, and it connects to what it can use.
 *  For the task that pumps the layer. */
class tUnitServices {
 public:
  enum tService : std::uint8_t { kN2kService = 1, kVideoService = 4 };
  /** A server has an NMEA 2000 plug of its own; a client wants one. */
  enum class tRole { Neither, Server, Client };
  static constexpr std::uint16_t kPort = 2050;

  tUnitServices(tIpLayer& layer, tRole role);
  ~tUnitServices();
  tUnitServices(const tUnitServices&) = delete;
  tUnitServices& operator=(const tUnitServices&) = delete;

  /** Finds an address, asks who is there, and pumps until `stop` is set. */
  void Serve(const std::atomic<bool>& stop);
  void AskWhoIsThere();
  /** To everybody. */
  void Offer(tService service);

  /** The addresses of the units that share a bus with this one. */
  std::vector<tIpAddress> N2kPartners() const;
  /** A client has got a plug of its own. */
  void CloseN2kClients();

  /** To all who have connected to it: see tRemoteScreen::Cut. */
  void SendScreen(tBytes picture, std::uint32_t width);
  const tRemoteScreen& Screen() const { return screen; }

 private:
  using tSockets = std::array<tSocket, 10>;

  void OnMessage(const tDatagram& message);
  void OnOffer(const tDatagram& offer);
  void OnConnect(const tDatagram& from, int service, std::uint16_t port);
  void OnReply(const tDatagram& from, int service, std::uint16_t port);
  bool OpenTowards(tSocket& socket, const char* name, const tEthHost& partner);
  void TellPort(const tDatagram& to, int type, int service, const tSocket& socket);

  tIpLayer& layer;
  tRole role;
  tSocket services;
  tSocket videoServer;
  tSockets videoClients;
  tSockets n2k;
  tRemoteScreen screen;
};

/** The task that finds the unit an address on the interface that its ".ini" file names, and answers others
 *  there. Without that line the unit stays off the PC's network. */
void UnitServicesMain();
