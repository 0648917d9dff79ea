#pragma once

#include <utility>

#include "kernel/component_server.h"
#include "kernel/mailbox.h"

/** Mail for the GPS service (nav/gps/receiver_mail.h); lost while that is not there. For any task and
 *  interrupt. */
template <class T, class... Args>
void TellGps(Args&&... args) {
  Post<T>(tComponentServer::Lookup(tComponent::Gps).address, std::forward<Args>(args)...);
}
