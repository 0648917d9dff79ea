#include <gtest/gtest.h>

#include "bench/task_bench.h"
#include "kernel/component_server.h"
#include "kernel/mailbox.h"
#include "services/alarm_notes.h"
#include "services/eventgen/event_generator.h"
#include "services/sunmoon/sun_moon_member.h"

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
      tSunMoonTimes times;
      if (mail->code == tSunTimesRequest::kCode) {
        const auto& request = mail->As<tSunTimesRequest>();
        times.rise = request.day.date;
        days += "s" + std::to_string(request.day.date.day) + " ";
        member.OnSun({request.key, times});
      } else {
        const auto& request = mail->As<tMoonTimesRequest>();
        times.rise = request.day.date;
        days += "m" + std::to_string(request.day.date.day) + " ";
        member.OnMoon({request.key, times});
      }
    }
    return days;
  }

 private:
  tMailbox mailbox;
};

tSunMoonDay Day(int day) {
  tSunMoonDay asked;
  asked.date.day = static_cast<std::int16_t>(day);
  return asked;
}

TEST(SunMoonMember, AsksTheFirstAndTheLatestOnly) {
  bench::Run([] {
    tSunMoonMember member;
    tAlarmNotes notes;
    member.AskSun(Day(30));  // lost: the service is not there yet

    tSlowService service;
    for (int day = 1; day <= 5; ++day) member.AskSun(Day(day));
    member.AskMoon(Day(9));
    EXPECT_EQ(service.Answer(member), "s1 m9 ");
    EXPECT_EQ(notes.Take(), "e22") << "of the moon";
    EXPECT_EQ(member.Sun(), std::nullopt);
    EXPECT_EQ(service.Answer(member), "s5 ");
    EXPECT_EQ(notes.Take(), "e22");
    EXPECT_EQ(member.Sun()->rise.day, 5);
    EXPECT_EQ(member.Moon()->rise.day, 9);
    EXPECT_EQ(service.Answer(member), "");
    member.AskSun(Day(6));
    EXPECT_EQ(member.Sun(), std::nullopt);
    EXPECT_EQ(service.Answer(member), "s6 ");
  });
}

}  // namespace
