#pragma once

#include <array>

#include "kernel/mailbox.h"
#include "kernel/subscriber_list.h"
#include "services/sensors/radar_events.h"

/** What can be subscribed to, each by two mailboxes. */
enum class tRadarNews { NavData, Spoke, Range, Gain, SeaClutter, RainClutter, Interference };

struct tRadarRangeEvent : tMessageOf<tComponent::Radar, 55> {
  float nauticalMiles = 0;
};
template <int code>
struct tRadarLevelEvent : tMessageOf<tComponent::Radar, code> {
  int level = 0;
};
using tRadarGainEvent = tRadarLevelEvent<58>;
using tRadarSeaClutterEvent = tRadarLevelEvent<61>;
using tRadarRainClutterEvent = tRadarLevelEvent<64>;
using tRadarInterferenceEvent = tRadarLevelEvent<67>;

/** The radar never waits for a subscriber: one that lags behind misses the news. Its owner guards
 *  it. */
class tRadarSubscribers {
 public:
  tSubscriberList& Of(tRadarNews news) { return lists[static_cast<int>(news)].subscribers; }

  /** Each gets an event of its own, with the value in that field. */
  template <class tEvent, class T>
  void Publish(tRadarNews news, T tEvent::*field, const T& value) {
    constexpr int kLaggingMail = 100;
    for (const auto& subscriber : Of(news)) {
      const auto event = MailCount(subscriber.address) < kLaggingMail ? MakeRef<tEvent>() : nullptr;
      if (!event) continue;
      (*event).*field = value;
      Send(subscriber.address, event);
    }
  }

 private:
  struct tList {
    tSubscriberList subscribers{2};
  };
  std::array<tList, static_cast<int>(tRadarNews::Interference) + 1> lists;
};
