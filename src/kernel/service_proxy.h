#pragma once

#include "kernel/component_server.h"
#include "kernel/mailbox.h"

/** Base of every service's client. Made for one use on the caller's stack, or kept by one task.
 *  Finds the service when it is made: one made before its service registered stays without it.
 *
 *  A service's operations take one of three shapes: a direct call into the service object under its
 *  mutex (most), a posted message, or a request whose reply is waited for. */
class tServiceProxy {
 public:
  explicit tServiceProxy(tComponent service);

  bool IsMissing() const { return !target; }

 protected:
  template <class T, class... Args>
  int Post(Args&&... args) const {
    return ::Post<T>(target, std::forward<Args>(args)...);
  }
  /** Sends a request and waits for the reply of the given code, which `reply` then holds. After any
   *  failure a late reply finds a dead address. */
  int Transact(const tRef<tRequestMessage>& request, int replyCode, tRef<tMessage>& reply,
               int timeoutMs = kUsualTimeout);

 private:
  tComponent service;
  tMailAddress target;
  /** Made at the first request: most proxies only call directly or post. */
  tRef<tMailbox> replies;
};
