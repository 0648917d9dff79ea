#pragma once

#include <array>
#include <cstdint>

#include "kernel/message.h"

/** Three words that a service registers with its address and that go out unchanged with it. */
using tServiceDescriptor = std::array<std::int16_t, 3>;

struct tServiceLocation {
  tMailAddress address;
  tServiceDescriptor descriptor{};
};

/** What the directory tells its subscribers. */
class tServiceMessage : public tMessage {
 public:
  enum tCode { Registered = 0, Located = 1, Removed = 2 };
  tServiceMessage(tCode code, tComponent component, const tServiceLocation& location)
      : tMessage(tComponent::ComponentServer, code), component(component), location(location) {}
  tComponent component;
  tServiceLocation location;
};

/** The component directory: which mailbox speaks for which service. The newest registration is the
 *  service's location. Interrupts may ask it too. */
class tComponentServer {
 public:
  static void Register(tComponent component, const tServiceLocation& location);
  /** The subscriber gets a Located message at once when the service is there, and whenever its
   *  location changes. */
  static void Watch(tComponent component, const tMailAddress& subscriber);
  /** The null address when the service has not registered. */
  static tServiceLocation Lookup(tComponent component);
};

/** Entry of the `ComponentServer` task, the directory's own speaker. */
void ComponentServerMain();
