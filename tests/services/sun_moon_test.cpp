#include <gtest/gtest.h>

#include "bench/task_bench.h"
#include "kernel/component_server.h"
#include "kernel/mailbox.h"
#include "services/alarm_notes.h"
#include "services/eventgen/event_generator.h"
#include "services/sun_moon/sun_moon_member.h"

namespace {

/** Answers when it is told to, with the day that it was asked for as the rise. */
class tSlowService {
 public:
  tSlowService() { tComponentServer::Register(tComponent::SunMoon, {mailbox.Address(), {}}); }

  /** The requests that wait are answered; gives the days of them. */
  std::string Answer(tSunMoonMember& member) {
    std::string days;
    for (int waiting = MailCount(mailbox.Address()); waiting > 0; --waiting) {
      const auto mail = mailbox.GetMail();
      const bool isSun = mail->code == tSunRequestMessage::kCode;
      const tSkyQuestion question = isSun ? mail->As<tSunRequestMessage>().question
                                          : mail->As<tMoonRequestMessage>().question;
      tSkyTimes times;
      times.rise = question.date;
      isSun ? member.OnSun({question.key, times}) : member.OnMoon({question.key, times});
      days += (isSun ? "s" : "m") + std::to_string(question.date.day) + " ";
    }
    return days;
  }

 private:
  tMailbox mailbox;
};

tDateTime Day(int day) {
  tDateTime date;
  date.day = day;
  return date;
}

TEST(SunMoonMember, AsksTheFirstAndTheLatestOnly) {
  bench::Run([] {
    tSunMoonMember member;
    tAlarmNotes notes;
    member.AskSun({.date = Day(30)});  // lost: the service is not there yet

    tSlowService service;
    for (int day = 1; day <= 5; ++day) member.AskSun({.date = Day(day)});
    member.AskMoon({.date = Day(9)});
    EXPECT_EQ(service.Answer(member), "s1 m9 ");
    EXPECT_EQ(notes.Take(), "e22") << "of the moon";
    EXPECT_FALSE(member.Sun());
    EXPECT_EQ(service.Answer(member), "s5 ");
    EXPECT_EQ(notes.Take(), "e22");
    EXPECT_EQ(member.Sun()->rise->day, 5);
    EXPECT_EQ(member.Moon()->rise->day, 9);
    EXPECT_EQ(service.Answer(member), "");
    member.AskSun({.date = Day(6)});
    EXPECT_FALSE(member.Sun());
    EXPECT_EQ(service.Answer(member), "s6 ");
  });
}

}  // namespace
