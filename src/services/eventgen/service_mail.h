#pragma once

#include <functional>
#include <map>
#include <utility>

#include "core/news.h"
#include "kernel/message.h"

/** Who takes which broadcast of a service. */
class tServiceMail {
 public:
  /** Any number of handlers for each class of messages, called in the order of their entry. */
  template <class T>
  void Handle(std::function<void(const T&)> handler) {
    Handle<T>(T::kService, T::kCode, std::move(handler));
  }
  /** For a class that several codes share. */
  template <class T>
  void Handle(tComponent service, int code, std::function<void(const T&)> handler) {
    handlers[{service, code}].Listen(
        [handler = std::move(handler)](tMessage& message) { handler(message.As<T>()); });
  }
  /** What nobody handles is dropped. */
  void Give(tMessage& message) const {
    const auto handler = handlers.find({message.service, message.code});
    if (handler != handlers.end()) handler->second.Tell(message);
  }

 private:
  std::map<std::pair<tComponent, int>, tNews<tMessage&>> handlers;
};
