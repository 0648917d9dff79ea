#pragma once

#include <cassert>
#include <cstdint>

#include "core/ref.h"
#include "kernel/component.h"

/** Where mail goes: a slot of the mailbox registry and the generation that was stamped on it, so
 *  that mail for a mailbox that is gone never reaches its slot's next owner. */
struct tMailAddress {
  std::int16_t index = -1;
  std::int16_t generation = 0;
  bool operator==(const tMailAddress&) const = default;
  explicit operator bool() const { return index >= 0; }
};

/** Codes from here up are requests, whose sender waits for the reply. */
constexpr int kFirstRequestCode = 10000;

/** One piece of mail. Every message is a class of its own with its payload as fields. The sender
 *  makes one for each destination: a message waits in one queue at a time. */
class tMessage : public tObject {
 public:
  tMessage(tComponent service, int code)
      : service(service), code(static_cast<std::int16_t>(code)) {}

  bool IsRequest() const { return code >= kFirstRequestCode; }
  /** The message as the class that its service and code name. */
  template <class T>
  T& As() {
    assert(dynamic_cast<T*>(this));
    return static_cast<T&>(*this);
  }

  const tComponent service;
  const std::int16_t code;
  /** The slot that the sender addressed, before any forwarding. Written by the post. */
  std::int16_t destination = -1;

 private:
  friend class tMessageQueue;
  tRef<tMessage> next;
};

class tRequestMessage : public tMessage {
 public:
  using tMessage::tMessage;
  tMailAddress replyTo;
};

/** Gives a message class its service and code: `struct tRedraw :
 *  tMessageOf<tComponent::GroupManager, 3>` with the payload as fields. */
template <tComponent service, int code, class Base = tMessage>
class tMessageOf : public Base {
 public:
  static constexpr tComponent kService = service;
  static constexpr int kCode = code;
  tMessageOf() : Base(service, code) {}
};
template <tComponent service, int code>
using tRequestOf = tMessageOf<service, code, tRequestMessage>;
