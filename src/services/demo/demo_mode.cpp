#include "services/demo/demo_mode.h"

#include <algorithm>
#include <utility>

#include "graphics/graphics.h"
#include "services/alarms/alarm_id.h"
#include "services/demo/demo_parts.h"
#include "services/demo/erase_user_data.h"
#include "services/eventgen/event_generator.h"
#include "storage/flash_proxy.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/shell/menus/reset_settings.h"
#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/trail_recording.h"

namespace {

struct tSetMessage : tMessageOf<tComponent::EventGenerator, 50> {
  explicit tSetMessage(bool on) : on(on) {}
  const bool on;
};

const tString kIceChart = "Ice Demo Sonar Chart.blg";

/** For a unit that shops sell to ice fishers, and only with the chart that was recorded for it. */
bool IsIceDemo(const std::vector<tFileInfo>& files) {
  return kPageLayoutSettings.Load().iceLayout &&
         std::ranges::any_of(files, [](auto& file) { return file.name == kIceChart; });
}

/** All but whom the unit is sold to. */
void ResetSettings() {
  const bool isForIce = kPageLayoutSettings.Load().iceLayout;
  ResetAllSettings();
  tPageLayoutSettings layout = kPageLayoutSettings.Load();
  layout.iceLayout = isForIce;
  kPageLayoutSettings.Save(layout);
}

}  // namespace

std::vector<tFileInfo> tDemoMode::ListFiles() const {
  return pretended ? *pretended : tFlashProxy().Files();
}

void tDemoMode::ShowFiles(bool onlyFollowers) {
  const std::vector<tFileInfo> files = ListFiles();
  const bool isIce = IsIceDemo(files);
  for (const tDemoPart& part : parts) {
    if (onlyFollowers && !part.followsCards) continue;
    std::ranges::any_of(files, [&](auto& file) { return part.show(file, isIce); });
  }
}

void tDemoMode::Begin() {
  isOn = true;
  for (const int alarm : {kDisclaimerAlarm, kMapNoticeAlarm, kNoticeAlarm}) {
    System().ClearAlarm(alarm);
  }
  tGroupManagerProxy().CloseAllPopups();
  System().RefreshAlarms();  // one that stays on top unseen would hide all that follow
  ResetSettings();
  tGraphics::SetDisplayPower(true);
  for (const tDemoPart& part : parts) part.begin();
  tDemoModeSetting setting = kDemoModeSetting.Load();
  setting.trailsAreDemos = trailsAreDemos = EraseUserDataForDemo(setting.trailsAreDemos);
  kDemoModeSetting.Save(setting);
  ShowFiles(false);
}

void tDemoMode::Set(bool on) {
  const bool hasEnded = isOn.exchange(on) && !on;
  if (!on && std::exchange(trailsAreDemos, false)) {
    tDataStorageProxy()->DeleteTrail(kActiveTrail.Load().id);  // the recorder begins another
    System().PostEvent(kUserDataEvent);
  }
  if (hasEnded) {
    for (const tDemoPart& part : parts) part.end();
    Shell().NotifyDisplaySettingsChanged();
  }
  // Together: a power cut is not to leave the demo's settings to the user.
  tDataStorageProxy()->SaveAll();
}

void tDemoMode::OnFilesChanged() {
  if (isOn) ShowFiles(true);
}

tDemoMode& DemoMode() {
  static auto& demo = *new tDemoMode;
  return demo;
}

void StartDemoMode() {
  AddDemoParts(DemoMode());
  tEventGenerator& system = EventGenerator();
  WhenSaved<tDemoModeSetting>(
      [&](const tDemoModeSetting& setting) { Post<tSetMessage>(system.Address(), setting.on); });
  system.mail.Handle<tSetMessage>([](auto& message) { DemoMode().Set(message.on); });

  using enum tStartUpStep;
  system.startUp.Add({Demo,
                      {tComponent::DataStorage, tComponent::Flash},
                      {Settings, Sonar, Radar, Navigation},
                      [] {
                        if (kDemoModeSetting.Load().on) DemoMode().Begin();
                      }});
}
