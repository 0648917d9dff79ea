#include "n2k/eth/unit_services.h"

#include <algorithm>

#include "core/trace.h"
#include "n2k/eth/bootp.h"

namespace {

enum tMessageType : std::uint8_t { kOffer = 1, kConnect = 2, kReply = 3, kQuery = 4 };
constexpr std::uint8_t kEndOfList = 255;

tSocket* OpenTo(std::span<tSocket> sockets, tIpAddress ip) {
  const auto socket = std::ranges::find_if(
      sockets, [ip](const tSocket& socket) { return socket.isOpen && socket.remote.ip == ip; });
  return socket == sockets.end() ? nullptr : &*socket;
}

tSocket* FreeOf(std::span<tSocket> sockets) {
  const auto socket = std::ranges::find(sockets, false, &tSocket::isOpen);
  return socket == sockets.end() ? nullptr : &*socket;
}

}  // namespace

tUnitServices::tUnitServices(tIpLayer& layer, tRole role) : layer(layer), role(role) {
  services = {"Services", {.ip = kBroadcastIp}, kPort, kPort, [this](auto& message) {
                OnMessage(message);
              }};
  videoServer.onReceive = [this](const tDatagram& datagram) { screen.Take(datagram.data); };
  for (tSocket& socket : n2k) socket.onReceive = [](const tDatagram&) {};
  layer.Open(services);
}

tUnitServices::~tUnitServices() {
  layer.Close(services);
  layer.Close(videoServer);
  for (tSocket& socket : videoClients) layer.Close(socket);
  for (tSocket& socket : n2k) layer.Close(socket);
}

void tUnitServices::Serve(const std::atomic<bool>& stop) {
  FindOwnAddress(layer);
  AskWhoIsThere();
  while (!stop) layer.Await([&] { return stop.load(); }, 1000);
}

void tUnitServices::AskWhoIsThere() { layer.Send(services, std::array<std::uint8_t, 1>{kQuery}); }

void tUnitServices::Offer(tService service) {
  layer.Send(services, std::array<std::uint8_t, 3>{kOffer, service, kEndOfList});
}

std::vector<tIpAddress> tUnitServices::N2kPartners() const {
  std::vector<tIpAddress> partners;
  for (const tSocket& socket : n2k) {
    if (socket.isOpen && socket.remotePort != 0) partners.push_back(socket.remote.ip);
  }
  return partners;
}

void tUnitServices::CloseN2kClients() {
  if (role != tRole::Client) return;
  role = tRole::Neither;
  for (tSocket& socket : n2k) layer.Close(socket);
}

void tUnitServices::SendScreen(tBytes picture, std::uint32_t width) {
  for (tSocket& client : videoClients) {
    if (!client.isOpen) continue;
    tRemoteScreen::Cut(picture, width, [&](tBytes datagram) { layer.Send(client, datagram); });
  }
}

void tUnitServices::OnMessage(const tDatagram& message) {
  const tBytes data = message.data;
  const auto type = static_cast<int>(ReadBig(data, 0, 1));
  const auto service = static_cast<int>(ReadBig(data, 1, 1));
  DbgPrintf("RxSrvc: %i,%i", type, service);
  if (type == kQuery) {
    DbgPrintf("TxSrvc: %i,%i to IP=%s", kOffer, kN2kService, IpText(message.from.ip).c_str());
    const std::uint8_t offer[] = {kOffer, kN2kService, kEndOfList};
    layer.SendTo(services, message.from, message.fromPort, offer);
  }
  if (type == kOffer) OnOffer(message);
  if (data.size() < 4) return;
  const auto port = LoadLittle<std::uint16_t>(&data[2]);
  if (type == kConnect) OnConnect(message, service, port);
  if (type == kReply) OnReply(message, service, port);
}

bool tUnitServices::OpenTowards(tSocket& socket, const char* name, const tEthHost& partner) {
  // Asking for his address would pump the layer from inside its own pump.
  const bool isOneHost = partner.ip != kNoIp && partner.ip != kBroadcastIp &&
                         partner.mac != kBroadcastMac && partner.mac != tMacAddress();
  if (!isOneHost) return false;
  layer.Remember(partner);
  socket.name = name;
  socket.remote = partner;
  socket.localPort = layer.FreeLocalPort();
  socket.remotePort = 0;
  return layer.Open(socket);
}

void tUnitServices::TellPort(const tDatagram& to, int type, int service, const tSocket& socket) {
  DbgPrintf("Eth: Connect send port %i", socket.localPort);
  const tN2kMessage message =
      tN2kMessage().Byte(type).Byte(service).Put<std::uint16_t>(socket.localPort);
  layer.SendTo(services, to.from, to.fromPort, message.Bytes());
}

void tUnitServices::OnOffer(const tDatagram& offer) {
  for (const std::uint8_t service : offer.data.subspan(1)) {
    if (service == kEndOfList) return;
    tSocket* socket = nullptr;
    if (service == kVideoService && !videoServer.isOpen) socket = &videoServer;
    if (service == kN2kService && role == tRole::Client && !OpenTo(n2k, offer.from.ip)) {
      socket = FreeOf(n2k);
      if (!socket) DbgPrintf("Eth: No free N2k sockets");
    }
    const char* name = service == kN2kService ? "NMEA 2000 Server" : "Video Server";
    if (socket && OpenTowards(*socket, name, offer.from))
      TellPort(offer, kConnect, service, *socket);
  }
}

void tUnitServices::OnConnect(const tDatagram& from, int service, std::uint16_t port) {
  const bool isN2k = service == kN2kService;
  if (!isN2k && service != kVideoService) return DbgPrintf("ETH:Unknown service requested");
  if (isN2k && role != tRole::Server) return;
  tSockets& sockets = isN2k ? n2k : videoClients;
  tSocket* socket = OpenTo(sockets, from.from.ip);
  if (!socket) socket = FreeOf(sockets);
  const char* name = isN2k ? "NMEA 2000 Client" : "Video Client";
  if (!socket || (!socket->isOpen && !OpenTowards(*socket, name, from.from))) {
    return DbgPrintf("Eth: Connect request failed");
  }
  socket->remotePort = port;
  TellPort(from, kReply, service, *socket);
}

void tUnitServices::OnReply(const tDatagram& from, int service, std::uint16_t port) {
  const bool isN2k = service == kN2kService;
  if (!isN2k && service != kVideoService) return DbgPrintf("ETH:Connect reply unknown");
  tSocket* socket = isN2k ? OpenTo(n2k, from.from.ip) : OpenTo({&videoServer, 1}, from.from.ip);
  if (!socket) return DbgPrintf("ETH:Connect reply fail");
  socket->remotePort = port;
  if (isN2k) DbgPrintf("Eth: Connect reply N2k out port %i", port);
}

void UnitServicesMain() {
  if (!EthIsNamed()) return;
  tIpLayer& layer = UnitIpLayer();
  if (!EthIsOpen()) return;
  const std::atomic<bool> ends = false;
  tUnitServices(layer, tUnitServices::tRole::Neither).Serve(ends);
}
