#pragma once

#include <atomic>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/news.h"
#include "core/text/string.h"
#include "graphics/skin_image.h"
#include "kernel/mutex.h"
#include "services/alarms/alarm_table.h"

/** What the pop-up shows. */
struct tShownAlarm {
  int id = 0;
  tString text;
  tSkinImage picture;  // in place of the text, when there is one
};

/** The unit's warnings. The user gets the first one: its text in a pop-up and its sound. Those that
 *  he has not heard yet come first, and then the more important ones. An alarm has been heard when
 *  its sound has ended, by itself or by a key. It ends when its reason does (Clear), when the user has
 *  seen it (Acknowledge), or when its time is over. For any task.
 *
 *  Some alarms are only heard: over a text alarm that is less important, whose sound goes on behind
 *  theirs, or that has been heard. */
class tAlarmManager {
 public:
  /** Shows the alarm's text with the detail behind it. The picture is a file of the skin. The same
   *  alarm again takes the old one's place, unless that has the same text and is still to be heard,
   *  or joins it where both are to be read (tAlarmRow::addsText). */
  void Raise(int id, const tString& detail = {}, const std::string& picture = {});
  void Clear(int id);
  /** The user has seen it: as Clear, and those who gave the alarm hear of it. */
  void Acknowledge(int id);
  void AcknowledgeTop();
  /** Windows can be opened, or all have been closed: shows what there is. */
  void Refresh();

  std::optional<tShownAlarm> Top() const;

  /** Off, nothing can be raised. */
  void SetEnabled(bool on) { isEnabled = on; }
  bool IsEnabled() const { return isEnabled; }

  /** The user has seen this one. */
  tNews<int> acknowledged;

 private:
  friend void StartAlarmsServer();
  struct tAlarm : tShownAlarm {
    int priority = 0;
    std::int16_t number = 0;  // names its timer, too
    tVariantList sound;
    bool isHeard = false;
  };

  int TopNumber() const { return alarms.empty() ? -1 : alarms.front().number; }
  tString WithUnreadText(const tAlarm& alarm) const;
  void NoteHeard();
  void Add(tAlarm alarm, int seconds);
  void Arrange();
  void Remove(int id);
  void ShowTop(bool isForUser = false);
  void TimeTurn();
  void End(int id, bool byUser);
  void PlayTop();
  void PlayAlone(const tAlarmRow& row, tVariantList sound);
  void StopAlone();
  void OnTimeOver(std::int16_t number);

  mutable tMutex mutex{tLockRank::Service};
  std::vector<tAlarm> alarms;  // those with a text, the first on top
  std::int16_t newest = 0;
  std::atomic<bool> isEnabled = true;
  bool canShow = false;
  bool isPopupOpen = false;
  bool isTurnTimed = false;

  static constexpr int kNone = -1;
  int topHandle = kNone;  // of the sound of the alarm on top
  /** The alarm that was heard last without being shown. */
  struct {
    int id = kNone;
    int handle = kNone;
  } alone;
};

tAlarmManager& AlarmManager();

/** Before the tasks start. */
void StartAlarms();
/** The service's row of the task table. */
void StartAlarmsServer();
