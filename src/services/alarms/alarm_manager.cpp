#include "services/alarms/alarm_manager.h"

#include <algorithm>
#include <mutex>
#include <utility>

#include "core/settings_store.h"
#include "core/text/translate.h"
#include "kernel/host/device_model.h"
#include "kernel/server.h"
#include "kernel/start.h"
#include "services/alarms/alarm_popup.h"
#include "services/audio/audio_player.h"
#include "services/demo/demo_mode.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

constexpr int kLongestInDemo = 5;

/** Who wants quiet keys wants to be woken all the same. Whoever wants no alarms can switch them off. */
constexpr int kLeastVolume = tAudioSettings::kVolumeStep;

/** How long an alarm is shown before another that is as silent, and between looks at whether the one
 *  on top still sounds. */
constexpr int kTurnMs = 5000;
constexpr std::int16_t kTurnTimer = -1;  // alarms have numbers from 0 on

bool IsForThisModel(const tAlarmRow& row) {
  return (row.concerned != tConcerned::Sonar || ModelHasSonar()) &&
         (row.concerned != tConcerned::Gps || ModelHasGps());
}

std::optional<tVariantList> StoredSound(int record) {
  tMemoryStream stream;
  if (record == 0 || SettingsStore().ReadSetting(record, 0, stream) != 0) return std::nullopt;
  return ReadVariantList(stream);
}

tVariantList SoundOf(const tAlarmRow& row) {
  if (row.tune == tAlarmTune::None) return {};
  const tAudioSettings settings = kAudioSettings.Load();
  // Silence, but it ends what was heard so far.
  if (!settings.alarmSounds) return {tToneItem{0, 1}};
  const auto stored = StoredSound(row.soundRecord);
  return stored ? *stored : AlarmSound(row.tune, settings.style);
}

int ShownSeconds(int seconds) {
  if (!DemoMode().IsOn()) return seconds;
  return seconds == tAlarmRow::kUntilCleared ? kLongestInDemo : seconds / 2;
}

}  // namespace

void tAlarmManager::Raise(int id, const tString& detail, const std::string& picture) {
  const tAlarmRow* row = FindAlarmRow(id);
  if (!row || !isEnabled || !IsForThisModel(*row)) return;
  tAlarm alarm;
  alarm.id = id;
  alarm.priority = row->priority;
  alarm.text = Tr(row->text) + detail;
  alarm.sound = SoundOf(*row);
  if (!picture.empty()) alarm.picture.Load(picture);

  std::lock_guard guard(mutex);
  NoteHeard();
  const int top = TopNumber();
  for (const int old : row->replaces) Remove(old);
  if (row->seconds == tAlarmRow::kSoundOnly || alarm.text.IsEmpty()) {
    PlayAlone(*row, std::move(alarm.sound));
  } else {
    if (row->addsText) alarm.text = WithUnreadText(alarm);
    Add(std::move(alarm), ShownSeconds(row->seconds));
  }
  TopNumber() != top ? ShowTop() : TimeTurn();
}

void tAlarmManager::NoteHeard() {
  if (!canShow || alarms.empty() || AudioPlayer().IsPlaying(topHandle)) return;
  alarms.front().isHeard = true;
}

tString tAlarmManager::WithUnreadText(const tAlarm& alarm) const {
  const auto old = std::ranges::find(alarms, alarm.id, &tAlarm::id);
  if (old == alarms.end()) return alarm.text;
  return old->text.FindString(alarm.text) >= 0 ? old->text : old->text + "\n\n" + alarm.text;
}

void tAlarmManager::Add(tAlarm alarm, int seconds) {
  const auto old = std::ranges::find(alarms, alarm.id, &tAlarm::id);
  if (old != alarms.end()) {
    if (old->text == alarm.text && !old->isHeard) return;
    alarms.erase(old);
  }
  alarm.number = newest = static_cast<std::int16_t>((newest + 1) & 0x7FFF);
  if (seconds > 0) {
    System().StartTimer(seconds * 1000, alarm.number,
                        tComponentServer::Lookup(tComponent::Alarms).address);
    // News that goes by itself takes the safety notice from nobody who reads it.
    alarm.isHeard = !alarms.empty() && alarms.front().id == kDisclaimerAlarm &&
                    alarm.priority <= alarms.front().priority;
  }
  alarms.push_back(std::move(alarm));
  Arrange();
}

void tAlarmManager::Arrange() {
  std::ranges::stable_sort(alarms, [](const tAlarm& a, const tAlarm& b) {
    return a.isHeard != b.isHeard ? b.isHeard : a.priority > b.priority;
  });
}

/** Nobody may be there to press EXIT: an alarm that has been heard makes room for one that has not,
 *  and in the end for the most important. */
void tAlarmManager::TimeTurn() {
  const bool isSettled = std::ranges::all_of(alarms, &tAlarm::isHeard);
  if (!canShow || alarms.size() < 2 || isSettled || std::exchange(isTurnTimed, true)) return;
  System().StartTimer(kTurnMs, kTurnTimer, tComponentServer::Lookup(tComponent::Alarms).address);
}

void tAlarmManager::Remove(int id) {
  std::erase_if(alarms, [id](const tAlarm& alarm) { return alarm.id == id; });
}

void tAlarmManager::End(int id, bool byUser) {
  std::lock_guard guard(mutex);
  const int top = TopNumber();
  Remove(id);
  if (TopNumber() != top) {
    if (!alarms.empty()) alarms.front().isHeard = false;  // it comes to light again
    ShowTop(byUser);
  }
  if (id == alone.id) StopAlone();
}

void tAlarmManager::Clear(int id) { End(id, false); }

void tAlarmManager::Acknowledge(int id) {
  End(id, true);
  acknowledged.Tell(id);
}

void tAlarmManager::AcknowledgeTop() {
  if (const auto top = Top()) Acknowledge(top->id);
}

void tAlarmManager::Refresh() {
  std::lock_guard guard(mutex);
  NoteHeard();
  canShow = true;
  ShowTop();
}

std::optional<tShownAlarm> tAlarmManager::Top() const {
  std::lock_guard guard(mutex);
  if (alarms.empty()) return std::nullopt;
  return alarms.front();
}

void tAlarmManager::ShowTop(bool isForUser) {
  if (!canShow) return;
  PlayTop();
  if (!alarms.empty()) {
    isPopupOpen = true;
    // When the safety notice comes up nothing has been worked on that EXIT could be meant for.
    if (alarms.front().id != kDisclaimerAlarm) tGroupManagerProxy().HoldExit();
    Shell().OpenWindow(kAlarmPopup);
  } else if (std::exchange(isPopupOpen, false)) {
    Shell().CloseWindow(kAlarmPopup);
    tGroupManagerProxy().HoldExit(!isForUser);
  }
  if (std::exchange(isTurnTimed, false)) {
    System().CancelTimer(kTurnTimer, tComponentServer::Lookup(tComponent::Alarms).address);
  }
  TimeTurn();
}

// ---- what is heard. A sound that is refused leaves the handle of the one that plays.

void tAlarmManager::PlayTop() {
  // A silent alarm takes the place of one that may have been heard until now.
  if (alarms.empty() || alarms.front().isHeard || alarms.front().sound.empty()) {
    return AudioPlayer().StopSound(topHandle);
  }
  topHandle =
      AudioPlayer().PlaySound(alarms.front().sound, false, kLeastVolume).value_or(topHandle);
}

void tAlarmManager::PlayAlone(const tAlarmRow& row, tVariantList sound) {
  const bool isSilence = alarms.empty() || alarms.front().isHeard;
  if (!canShow || (!isSilence && alarms.front().priority >= row.priority)) return;
  // The sound of the alarm on top goes on behind it.
  const bool goesOn = !isSilence && AudioPlayer().IsPlaying(topHandle);
  if (goesOn) std::ranges::copy(alarms.front().sound, std::back_inserter(sound));
  const auto handle = AudioPlayer().PlaySound(std::move(sound), row.onlyIfIdle, kLeastVolume);
  if (!handle) return;
  alone = {row.id, *handle};
  if (goesOn) topHandle = *handle;
}

void tAlarmManager::StopAlone() {
  const bool goesOn = alone.handle == topHandle && AudioPlayer().IsPlaying(topHandle);
  AudioPlayer().StopSound(alone.handle);
  alone = {};
  if (goesOn) PlayTop();
}

void tAlarmManager::OnTimeOver(std::int16_t number) {
  std::lock_guard guard(mutex);
  if (number == kTurnTimer) {
    isTurnTimed = false;
    NoteHeard();
    const int top = TopNumber();
    Arrange();
    return TopNumber() != top ? ShowTop() : TimeTurn();
  }
  const auto alarm = std::ranges::find(alarms, number, &tAlarm::number);
  if (alarm != alarms.end()) Clear(alarm->id);
}

tAlarmManager& AlarmManager() {
  static auto& manager = *new tAlarmManager;
  return manager;
}

void StartAlarms() {
  AlarmManager().SetEnabled(TestMode() == tTestMode::None);
  AddWindow<tAlarmPopup>({kAlarmWindow, kAnyWindowId});
}

void StartAlarmsServer() {
  StartServer(tComponent::Alarms, [](const tRef<tMessage>& message) {
    const bool isTimer =
        message->service == tComponent::EventGenerator && message->code == tTimerMessage::kCode;
    if (isTimer) AlarmManager().OnTimeOver(message->As<tTimerMessage>().key);
  });
}
