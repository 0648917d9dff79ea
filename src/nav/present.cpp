#include "nav/present.h"

#include <mutex>

#include "services/eventgen/event_generator.h"

tPresent& Present() {
  static auto& present = *new tPresent;
  return present;
}

tPresent PresentNow() {
  std::lock_guard guard(EventGenerator().mutex);
  return Present();
}
