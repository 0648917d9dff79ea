#include "services/cards/card_watcher.h"

#include "services/alarms/alarm_id.h"
#include "services/demo/demo_mode.h"
#include "services/eventgen/background.h"
#include "services/eventgen/event_generator.h"
#include "storage/flash_proxy.h"
#include "storage/volume_type.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_names.h"
#include "userdata/gps_runs.h"
#include "userdata/settings/recordings.h"

namespace {

void ListenToDrives() {
  const tFlashProxy flash;
  const tMailAddress& address = EventGenerator().Address();
  flash.RegisterFileListener(0, address);
  flash.RegisterVolumeListener(0, address);
  flash.RegisterRemovalListener(0, address);
}

/** GPS runs go to the card in drive A. */
void FollowRuns(int drive) {
  if (drive == 0) RunInBackground([] { GpsRuns().Load(); });
}

}  // namespace

tVolumeResult tCardWatcher::CopyFile(std::int32_t source, int drive, std::int32_t& fileId) {
  return StartFileCopy(source, drive, EventGenerator().Address(), fileId);
}

tCardWatcher::tCopyProgress tCardWatcher::CopyProgress() const {
  const auto guard = Guard();
  return copy;
}

void tCardWatcher::OnFilesChanged() {
  Shell().NotifyDisplaySettingsChanged();
  // Without a recording the sonar looks for its example again.
  if (const auto simulator = kSonarSimulator.Load(); !simulator.on) kSonarSimulator.Save(simulator);
  DemoMode().OnFilesChanged();
  System().PostEvent(kVolumesEvent);
}

void tCardWatcher::OnCardInserted(int drive) {
  Shell().NotifyDisplaySettingsChanged();
  const tVolumeInfo volume = tFlashProxy().GetVolumeInfo(drive);
  const bool isCard = IsCardVolumeType(volume.type) || volume.type == VolumeTypeMapDirectory;
  if (isCard) System().RaiseAlarm(kCardInsertedAlarm);
  if (volume.present && !volume.mounted) Shell().OpenWindow(kUnknownCardDialog);
  FollowRuns(drive);
}

void tCardWatcher::OnCardRemoved(int drive) {
  Shell().NotifyDisplaySettingsChanged();
  Shell().CloseWindow(kUnknownCardDialog);
  System().PostEvent(kVolumesEvent);  // also for a card without files
  System().RaiseAlarm(kCardRemovedAlarm);
  FollowRuns(drive);
}

void tCardWatcher::OnCopyProgress(const tCopyProgressMessage& now) {
  {
    const auto guard = Guard();
    copy = {now.fileId, now.copied, now.total, now.ended, now.result};
  }
  System().PostEvent(kCardNoticeEvent);
}

tCardWatcher& CardWatcher() {
  static auto& watcher = *new tCardWatcher;
  return watcher;
}

void StartCardWatcher() {
  tEventGenerator& system = EventGenerator();
  // Only then can the user be told of a card that was there before.
  system.startUp.Add({tStartUpStep::Cards,
                      {tComponent::Flash, tComponent::GroupManager},
                      {tStartUpStep::Resume},
                      ListenToDrives});
  const auto handle = [&](tFlashNews news, std::function<void(const tFlashNotice&)> handler) {
    system.mail.Handle(tComponent::Flash, static_cast<int>(news), std::move(handler));
  };
  handle(tFlashNews::Files, [](auto&) { CardWatcher().OnFilesChanged(); });
  handle(tFlashNews::VolumeMounted, [](auto& n) { CardWatcher().OnCardInserted(n.volume); });
  handle(tFlashNews::VolumeRemoved, [](auto& n) { CardWatcher().OnCardRemoved(n.volume); });
  system.mail.Handle<tCopyProgressMessage>([](auto& now) { CardWatcher().OnCopyProgress(now); });
}
