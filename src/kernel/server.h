#pragma once

#include <functional>

#include "kernel/component_server.h"
#include "kernel/mailbox.h"

using tServerHandler = std::function<void(const tRef<tMessage>&)>;

/** A server is a service without a task of its own: the `Initialization` task (priority 250) runs
 *  its handler for each message, one at a time, before a less urgent sender's post returns. A
 *  handler never sends a request to another server, which would wait for itself.
 *
 *  Called by the server's start function, once. A null address in the directory is for servers
 *  whose clients only call directly. */
void StartServer(tComponent component, tServerHandler handler,
                 const tServiceDescriptor& descriptor = {1, 0, 0});
void StartServerWithoutAddress(tComponent component);
