#include <gtest/gtest.h>

#include "bench/sound_recorder.h"
#include "bench/task_bench.h"
#include "bench/window_bench.h"
#include "core/settings_store.h"
#include "services/alarms/alarm_manager.h"
#include "services/alarms/alarm_popup.h"
#include "services/audio/audio.h"
#include "services/audio/audio_player.h"

namespace {

/** Notes when the pop-up is opened and closed. */
class tPopupNotes : public tShell {
 public:
  tPopupNotes() { SetShell(this); }
  ~tPopupNotes() override { SetShell(nullptr); }
  void OpenWindow(const tWindowKey&) override { notes += '+'; }
  void CloseWindow(const tWindowKey&) override { notes += '-'; }
  std::string notes;
};

class Alarms : public testing::Test {
 protected:
  void SetUp() override {
    kAudioSettings.Save({});
    Do([](auto& alarms) { alarms.Refresh(); });
  }
  void TearDown() override {
    Do([](auto& alarms) {
      for (int id = 0; id < kAlarms; ++id) alarms.Clear(id);
    });
    bench::Wait(10000);
  }

  static void Do(const std::function<void(tAlarmManager&)>& wish) {
    bench::Run([&] { wish(AlarmManager()); });
  }
  static std::string Top() {
    const auto top = AlarmManager().Top();
    return top ? top->text.ToUtf8() : "";
  }
  /** Whether anything is heard a while from now on. */
  static bool IsLoud() {
    bench::Wait(2000);
    return host::TheWaveOutput().MsLeft() > 0;
  }
};

}  // namespace

TEST_F(Alarms, MostImportantIsShown) {
  tPopupNotes shell;
  Do([&](auto& alarms) {
    alarms.Raise(kArrivalAlarm);
    alarms.Raise(kAnchorAlarm);  // as important, but later
    EXPECT_EQ(Top(), "Arrival Alarm");
    alarms.Raise(kShallowAlarm);
    alarms.Raise(kDeepAlarm);
    EXPECT_EQ(Top(), "Shallow Alarm");
    alarms.Clear(kShallowAlarm);
    EXPECT_EQ(Top(), "Deep Alarm");
    alarms.AcknowledgeTop();
    EXPECT_EQ(Top(), "Arrival Alarm");
    alarms.Raise(kArrivalAlarm, " at the pier");
    EXPECT_EQ(Top(), "Anchor Alarm") << "a new text has to wait its turn";
    alarms.Clear(kAnchorAlarm);
    EXPECT_EQ(Top(), "Arrival Alarm at the pier");
    alarms.Raise(kArrivalAlarm, " at the pier");
    alarms.Raise(-1);
    alarms.Raise(kAlarms);
    alarms.Raise(kCardFullAlarm);  // has nothing to say
    EXPECT_EQ(shell.notes, "++++++");
    alarms.Clear(kArrivalAlarm);
    EXPECT_EQ(shell.notes, "++++++-");
    for (const char* log : {"A.slg", "B.rlg", "A.slg"}) alarms.Raise(kCardFullAlarm, log);
    EXPECT_EQ(Top(), "A.slg\n\nB.rlg") << "nobody has read the first yet";
    alarms.AcknowledgeTop();
  });
}

TEST_F(Alarms, LeaveWhenTheirTimeIsOver) {
  Do([](auto& alarms) {
    alarms.Raise(kPositionAcquiredAlarm);
    alarms.Raise(kPositionLostAlarm);  // out of date is the other
    alarms.Clear(kPositionLostAlarm);
    EXPECT_EQ(Top(), "");
    alarms.Raise(kPositionLostAlarm);
  });
  bench::Wait(4900);
  EXPECT_EQ(Top(), "Position Lost");
  bench::Wait(200);
  EXPECT_EQ(Top(), "");

  Do([](auto& alarms) {
    alarms.Raise(kAnchorUnwatchedAlarm);
    alarms.Raise(kGpsSilentAlarm);
  });
  EXPECT_TRUE(IsLoud());
  bench::Wait(60000);
  EXPECT_EQ(Top(), "Position Lost") << "at anchor it stays";
  EXPECT_TRUE(IsLoud());
  Do([](auto& alarms) {
    alarms.Raise(kPositionAcquiredAlarm);
    alarms.Clear(kPositionAcquiredAlarm);
  });
  EXPECT_EQ(Top(), "GPS Module Not Responding");
}

TEST_F(Alarms, LetTheUserReadTheSafetyNotice) {
  Do([](auto& alarms) { alarms.Raise(kDisclaimerAlarm, "Take care."); });
  bench::Wait(3000);
  Do([](auto& alarms) { alarms.Raise(kSimulatorAlarm); });
  EXPECT_EQ(Top(), "Take care.");
  Do([](auto& alarms) { alarms.Raise(kAnchorAlarm); });
  EXPECT_EQ(Top(), "Anchor Alarm") << "it does not go by itself";
}

TEST_F(Alarms, SoundUntilTheirReasonIsGone) {
  Do([](auto& alarms) { alarms.Raise(kAnchorAlarm); });
  EXPECT_TRUE(IsLoud());
  Do([](auto& alarms) { alarms.Clear(kAnchorAlarm); });
  EXPECT_FALSE(IsLoud());

  // The alarm behind it is a silent one.
  Do([](auto& alarms) {
    alarms.Raise(kArrivalAlarm);
    alarms.Raise(kDemoModeAlarm);
    alarms.Clear(kArrivalAlarm);
  });
  EXPECT_EQ(Top(), "Demo Mode");
  EXPECT_FALSE(IsLoud());
  Do([](auto& alarms) { alarms.Clear(kDemoModeAlarm); });

  // With every ping while a fish is there.
  for (int i = 0; i < 3; ++i) {
    Do([](auto& alarms) { alarms.Raise(kZoneAlarm); });
    EXPECT_TRUE(IsLoud());
  }
  EXPECT_EQ(Top(), "");
  Do([](auto& alarms) { alarms.Clear(kZoneAlarm); });
  EXPECT_FALSE(IsLoud());
}

TEST_F(Alarms, SoundOnBehindAShortSignal) {
  Do([](auto& alarms) {
    alarms.Raise(kAnchorAlarm);
    alarms.Raise(kSmallFishAlarm);  // nobody cares now
    alarms.Raise(kCardInsertedAlarm);
  });
  EXPECT_TRUE(IsLoud());
  Do([](auto& alarms) { alarms.Clear(kCardInsertedAlarm); });
  EXPECT_TRUE(IsLoud());
  bench::Run(PlayKeyClick);
  EXPECT_FALSE(IsLoud()) << "a key says that somebody is there";
  EXPECT_EQ(Top(), "Anchor Alarm");
  Do([](auto& alarms) { alarms.Raise(kCardRemovedAlarm); });
  EXPECT_FALSE(IsLoud());
}

TEST_F(Alarms, AreNotHiddenByOneThatHasFallenSilent) {
  Do([](auto& alarms) { alarms.Raise(kRadarLostAlarm); });
  EXPECT_FALSE(IsLoud());
  Do([](auto& alarms) { alarms.Raise(kAnchorAlarm); });
  EXPECT_EQ(Top(), "Anchor Alarm") << "though it is less important";
  EXPECT_TRUE(IsLoud());
  Do([](auto& alarms) { alarms.Raise(kAlarmClockAlarm); });
  bench::Wait(10000);
  EXPECT_EQ(Top(), "Anchor Alarm") << "as long as it sounds";
  bench::Run(PlayKeyClick);
  bench::Wait(5000);
  EXPECT_EQ(Top(), "Alarm Clock");
  EXPECT_TRUE(IsLoud());
  Do([](auto& alarms) { alarms.AcknowledgeTop(); });
  EXPECT_EQ(Top().substr(0, 5), "Radar") << "the most important of those that he has heard";
  Do([](auto& alarms) { alarms.AcknowledgeTop(); });
  EXPECT_EQ(Top(), "Anchor Alarm");
}

TEST_F(Alarms, ComeBackUntilTheyHaveBeenHeard) {
  Do([](auto& alarms) {
    alarms.Raise(kAnchorAlarm);
    alarms.Raise(kRadarLostAlarm);
  });
  EXPECT_EQ(Top().substr(0, 5), "Radar");
  bench::Wait(5000);
  EXPECT_EQ(Top(), "Anchor Alarm") << "the other has only beeped";
  EXPECT_TRUE(IsLoud());

  bench::Run(PlayKeyClick);
  EXPECT_FALSE(IsLoud());
  Do([](auto& alarms) { alarms.Raise(kAnchorAlarm); });
  EXPECT_TRUE(IsLoud()) << "she drags again, over the old box";
}

TEST_F(Alarms, WithoutSoundTheMostImportantIsShownInTheEnd) {
  kAudioSettings.Save({.alarmSounds = false});
  Do([](auto& alarms) { alarms.Raise(kShallowAlarm); });
  bench::Wait(2000);
  Do([](auto& alarms) { alarms.Raise(kArrivalAlarm); });
  EXPECT_EQ(Top(), "Arrival Alarm");
  bench::Wait(4000);
  EXPECT_EQ(Top(), "Arrival Alarm") << "long enough to be read";
  bench::Wait(2000);
  EXPECT_EQ(Top(), "Shallow Alarm");
}

TEST_F(Alarms, OfTheZoneIsHeardOverASilencedBox) {
  Do([](auto& alarms) { alarms.Raise(kArrivalAlarm); });
  bench::Run(PlayKeyClick);
  EXPECT_FALSE(IsLoud());
  Do([](auto& alarms) { alarms.Raise(kZoneAlarm); });
  EXPECT_TRUE(IsLoud());
  Do([](auto& alarms) { alarms.Clear(kZoneAlarm); });
  EXPECT_FALSE(IsLoud());
}

TEST_F(Alarms, SoundAsTheUserWants) {
  kAudioSettings.Save({.alarmSounds = false});
  Do([](auto& alarms) { alarms.Raise(kAnchorAlarm); });
  EXPECT_FALSE(IsLoud());
  EXPECT_EQ(Top(), "Anchor Alarm");

  // A sound of his own.
  kAudioSettings.Save({});
  tMemoryStream sound;
  WriteVariantList(sound, {tToneItem{512, 100}});
  SettingsStore().WriteSetting(59, 0, sound);
  Do([](auto& alarms) {
    alarms.Clear(kAnchorAlarm);
    alarms.Raise(kUpTimerAlarm);
  });
  EXPECT_FALSE(IsLoud());
}

TEST_F(Alarms, ReachTheNetworkWhenAcknowledged) {
  std::vector<int> seen;
  AlarmManager().acknowledged.Listen([&](int id) { seen.push_back(id); });
  Do([](auto& alarms) {
    alarms.Raise(kLowFluidAlarm);
    alarms.Clear(kLowFluidAlarm);
    alarms.Raise(kLowFluidAlarm);
    alarms.Acknowledge(kLowFluidAlarm);
    alarms.Raise(kArrivalAlarm);
    alarms.AcknowledgeTop();
  });
  EXPECT_EQ(seen, (std::vector<int>{kLowFluidAlarm, kArrivalAlarm}));
  AlarmManager().acknowledged.Forget();
}

TEST_F(Alarms, PopupFitsItsText) {
  bench::Run([] {
    tSystem& services = System();
    std::optional<tWindowBench> windows(std::in_place);
    const auto open = [&](int id, const std::string& detail) {
      AlarmManager().Raise(id, detail);
      return windows->Open<tAlarmPopup>({kAlarmWindow, 0}).Place();
    };
    const tRect brief = open(kArrivalAlarm, "");
    EXPECT_EQ(brief.Height(), 86);
    EXPECT_LT(brief.Width(), 300);

    // The alarm that it shows goes, not one that came in the meantime.
    AlarmManager().Raise(kShallowAlarm);
    windows->Press("ENT EXIT");
    AlarmManager().Clear(kShallowAlarm);
    EXPECT_EQ(Top(), "");

    std::string notices;
    for (int i = 0; i < 200; ++i) notices += "A wreck lies off the northern pier. ";
    const tRect full = open(kMapNoticeAlarm, notices);
    EXPECT_GT(full.Height(), 500);
    EXPECT_TRUE((tRect{0, 0, 799, 599}).Contains(full));
    windows.reset();
    SetSystem(&services);
  });
}
