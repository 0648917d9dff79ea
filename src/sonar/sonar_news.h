#pragma once

#include "kernel/mailbox.h"
#include "kernel/subscriber_list.h"
#include "services/sensors/sonar_events.h"
#include "sonar/chart/column_history.h"
#include "sonar/frequency.h"

/** What the sonar tells, each with its message of services/sensors/sonar_events.h. */
enum class tSonarNews { NewColumn, Depth, Temperature, Speed, PingData, GainLevels, LogPosition };
constexpr int kSonarNews = 7;

/** Who hears what. One that lags behind by 100 messages is passed over until it has caught up. The
 *  owner guards it. */
class tSonarSubscribers {
 public:
  bool Add(tSonarNews what, int key, const tMailAddress& to, int samples);
  void Remove(tSonarNews what, int key, const tMailAddress& to) { ListOf(what).Remove(key, to); }

  /** Each gets a message of its own, which `fill` writes. */
  template <class tEvent>
  void Tell(tSonarNews what, const auto& fill) {
    for (const auto& subscriber : ListOf(what)) TellOne<tEvent>(subscriber.address, fill);
  }
  void TellPing(const tEchoes& echoes, const tSonarColumn& column, int threshold,
                tFrequency frequency);

 private:
  struct tList : tSubscriberList {
    tList() : tSubscriberList(2) {}
  };

  template <class tEvent>
  static void TellOne(const tMailAddress& to, const auto& fill) {
    const tRef<tEvent> event = MailCount(to) < 100 ? MakeRef<tEvent>() : nullptr;
    if (!event) return;
    fill(*event);
    Send(to, event);
  }
  tList& ListOf(tSonarNews what) { return lists[static_cast<int>(what)]; }

  std::array<tList, kSonarNews> lists;
};
