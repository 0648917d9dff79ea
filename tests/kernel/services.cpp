#include <gmock/gmock.h>

#include "bench/task_bench.h"
#include "kernel/server.h"
#include "kernel/service_proxy.h"
#include "kernel/task.h"

namespace {

constexpr int kAnswer = 5;
struct tAsk : tRequestOf<tComponent::Alarms, kFirstRequestCode> {
  explicit tAsk(int value) : value(value) {}
  int value;
};
template <tComponent from>
struct tAnswerFrom : tMessageOf<from, kAnswer> {
  explicit tAnswerFrom(int value) : value(value) {}
  int value;
};
using tAnswer = tAnswerFrom<tComponent::Alarms>;

/** A server that doubles numbers, with a few moods. */
enum tMood { Proper, Silent, AsSomebodyElse } mood = Proper;
tMailAddress unanswered;

void OnAlarmsMail(const tRef<tMessage>& message) {
  const auto& ask = message->As<tAsk>();
  if (mood == Proper) Post<tAnswer>(ask.replyTo, ask.value * 2);
  if (mood == Silent) unanswered = ask.replyTo;
  if (mood == AsSomebodyElse) Post<tAnswerFrom<tComponent::Gps>>(ask.replyTo, 1);
}

const bench::tServices services{
    {"Alarms", 130, tTaskRow::Server, [] { StartServer(tComponent::Alarms, OnAlarmsMail); }},
    {"MenuServer", 150, tTaskRow::Server,
     [] { StartServerWithoutAddress(tComponent::MenuServer); }},
};

struct tAlarmsProxy : tServiceProxy {
  tAlarmsProxy() : tServiceProxy(tComponent::Alarms) {}
  int Ask(int value, int& answer) {
    tRef<tMessage> reply;
    const int result = Transact(MakeRef<tAsk>(value), kAnswer, reply, 500);
    if (result == kDone) answer = reply->As<tAnswer>().value;
    return result;
  }
};

TEST(Services, AServerAnswersBeforeTheRequestReturns) {
  mood = Proper;
  bench::Run([] {
    tAlarmsProxy alarms;
    int answer = 0;
    EXPECT_EQ(alarms.Ask(21, answer), kDone);
    EXPECT_EQ(answer, 42);
  });
}

TEST(Services, AFailedRequestLeavesTheNextOneUndisturbed) {
  bench::Run([] {
    tAlarmsProxy alarms;
    int answer = 0;
    mood = AsSomebodyElse;
    EXPECT_EQ(alarms.Ask(1, answer), kWrongReply);
    mood = Silent;
    EXPECT_EQ(alarms.Ask(1, answer), kTimedOut);
    EXPECT_EQ(Post<tAnswer>(unanswered, 13), kNoSuchMailbox);
    mood = Proper;
    EXPECT_EQ(alarms.Ask(4, answer), kDone);
    EXPECT_EQ(answer, 8);
  });
}

TEST(Services, ProxiesOfAbsentServicesSaySo) {
  struct tGpsProxy : tServiceProxy {
    tGpsProxy() : tServiceProxy(tComponent::Gps) {}
    using tServiceProxy::Post;
  };
  bench::Run([] {
    tGpsProxy gps;
    EXPECT_TRUE(gps.IsMissing());
    EXPECT_EQ(gps.Post<tAnswer>(1), kNoSuchMailbox);
  });
}

TEST(Services, WatchersHearOfEachNewLocation) {
  bench::Run([] {
    tMailbox watcher, first, second;
    const auto heard = [&] {
      const auto message = watcher.GetMail();
      return message ? message->As<tServiceMessage>().location.address : tMailAddress{99, 99};
    };
    const tMailAddress nothing{99, 99};
    tComponentServer::Watch(tComponent::Radar, watcher.Address());
    EXPECT_EQ(heard(), nothing);
    tComponentServer::Register(tComponent::Radar, {first.Address(), {1, 0, 0}});
    EXPECT_EQ(heard(), first.Address());
    tComponentServer::Register(tComponent::Radar, {first.Address(), {1, 0, 0}});
    EXPECT_EQ(heard(), nothing);
    tComponentServer::Register(tComponent::Radar, {second.Address(), {2, 0, 0}});
    EXPECT_EQ(heard(), second.Address());
    tComponentServer::Watch(tComponent::Radar, watcher.Address());
    EXPECT_EQ(heard(), second.Address());
    EXPECT_EQ(tComponentServer::Lookup(tComponent::Radar).descriptor[0], 2);
    EXPECT_FALSE(tComponentServer::Lookup(static_cast<tComponent>(7)).address);
  });
}

}  // namespace
