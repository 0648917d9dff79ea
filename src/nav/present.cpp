#include "nav/present.h"

#include <mutex>
#include <utility>

#include "nav/gps/gps.h"
#include "services/eventgen/event_generator.h"
#include "ui/toolkit/system_event.h"

namespace {

/** True when it was something else before. */
template <class T>
bool Update(T& known, const T& news) {
  std::lock_guard guard(EventGenerator().mutex);
  return std::exchange(known, news) != news;
}

void Listen() {
  using enum tGpsNews;
  for (const tGpsNews news : {Time, Fix, Satellites, Corrections}) {
    GPS().Subscribe(news, 0, EventGenerator().Address());
  }
}

}  // namespace

tPresent& Present() {
  static auto& present = *new tPresent;
  return present;
}

tPresent PresentNow() {
  std::lock_guard guard(EventGenerator().mutex);
  return Present();
}

void StartPresent() {
  tEventGenerator& system = EventGenerator();
  tPresent& present = Present();
  system.mail.Handle<tGpsTimeMessage>([&](auto& time) {
    Update(present.time, time.news);
    system.PostEvent(kGpsSecondEvent);
  });
  system.mail.Handle<tGpsFixMessage>([&](auto& message) {
    if (Update(present.nav.fix, message.fix)) system.PostEvent(kNavigationEvent);
  });
  system.mail.Handle<tSatelliteMessage>([&](auto& satellites) {
    if (Update(present.satellites, satellites.news)) system.PostEvent(kSatellitesEvent);
  });
  system.mail.Handle<tCorrectionMessage>([&](auto& corrections) {
    if (Update(present.corrections, corrections.news)) system.PostEvent(kReceiverStatusEvent);
  });
  system.startUp.Add({tStartUpStep::Navigation, {tComponent::Gps}, {}, Listen});
}
