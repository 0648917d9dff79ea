#include "kernel/server.h"

#include "kernel/server_loop.h"

namespace {

struct tServer {
  tRef<tMailbox> mailbox;  // forwards to the shared one
  tServerHandler handler;
};

/** The servers by the slot of their own mailbox, which a message names as its destination. Written
 *  and read by the `Initialization` task only. */
struct tServers {
  tMailbox shared;
  std::array<tServer, 100> bySlot;
};

tServers* servers = nullptr;

}  // namespace

void StartServer(tComponent component, tServerHandler handler,
                 const tServiceDescriptor& descriptor) {
  if (!servers) servers = new tServers;
  auto mailbox = MakeRef<tMailbox>();
  if (!mailbox || !mailbox->Address()) return;
  mailbox->SetForward(servers->shared.Address());
  const tMailAddress address = mailbox->Address();
  servers->bySlot.at(static_cast<unsigned>(address.index)) = {mailbox, std::move(handler)};
  tComponentServer::Register(component, {address, descriptor});
}

void StartServerWithoutAddress(tComponent component) {
  tComponentServer::Register(component, {{}, {1, 0, 0}});
}

void ServeMail() {
  while (servers) {
    servers->shared.WaitForMail();
    const tRef<tMessage> message = servers->shared.GetMail();
    if (!message) continue;
    const auto& server = servers->bySlot.at(static_cast<unsigned>(message->destination));
    if (server.handler) server.handler(message);
  }
}
