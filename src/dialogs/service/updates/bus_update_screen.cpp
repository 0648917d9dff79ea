#include "dialogs/service/updates/bus_update_screen.h"

#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "dialogs/service/updates/bus_update.h"
#include "dialogs/service/updates/update_screen.h"
#include "n2k/devices/device_manager.h"
#include "n2k/devices/software_updates.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/percent_bar.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system_event.h"

namespace {

class tBusUpdateScreen : public tUpdateScreen {
 public:
  tBusUpdateScreen(const tRef<tWindow>& opener, tImage file)
      : tUpdateScreen(opener), file(std::move(file)) {
    events = {kBlinkEvent};
  }

  void Open() override;
  void OnHide() override;
  void OnTimer(int) override { LookForEnd(); }
  void Draw() override;

 private:
  void Confirm(const tString& question, std::function<void()> onYes);
  void OnDeviceStatus(const tImageStatus& status);
  void LookForEnd();
  void DrawDevice(const tBusUpdate::tDevice& device, int top);

  const tImage file;
  std::optional<tBusUpdate> update;  // while the screen is open
  bool wasInDemo = false;
  /** A device may say the same again and again. */
  tString lastComplaint;
};

void tBusUpdateScreen::Open() {
  wasInDemo = kDemoModeSetting.Load().on;
  if (wasInDemo) kDemoModeSetting.Save({false});
  update.emplace(file);
  N2kSoftwareUpdates().Watch([screen = tRef<tBusUpdateScreen>(this)](const tImageStatus& status) {
    std::lock_guard guard(screen->Mutex());
    screen->OnDeviceStatus(status);
  });

  const auto start = [this] { update->Start(); };
  Confirm(Tr("Are you sure you want to update these devices?"), [this, start] {
    if (!update->Devices().empty()) return start();
    Confirm(Tr("No units have been found to reprogram.  Do you want to try anyway?"), start);
  });
}

void tBusUpdateScreen::Confirm(const tString& question, std::function<void()> onYes) {
  const auto leave = [this] { Close(); };
  const auto begin = [this, onYes] { update ? onYes() : Close(); };
  AskFirst(*this, question, begin, leave);
}

void tBusUpdateScreen::OnHide() {
  N2kSoftwareUpdates().Watch({});
  update.reset();
  N2kRequestPositions();  // a receiver that has started anew is silent until it is asked
  if (wasInDemo) kDemoModeSetting.Save({true});
}

void tBusUpdateScreen::OnDeviceStatus(const tImageStatus& status) {
  if (!update) return;
  const std::optional<tString> complaint = update->OnStatus(status);
  if (complaint && *complaint != std::exchange(lastComplaint, *complaint)) {
    ShowError(*this, *complaint);
  }
  LookForEnd();
  Shell().RequestRedraw(tRedraw::Lazy);
}

void tBusUpdateScreen::LookForEnd() {
  const auto end = update->TakeEnd();
  if (!end) return;
  if (end == tBusUpdate::tEnd::Success) {
    Close();
    return ShowNote(*this, Tr("Reprogram successful!"), kReadingMs, Tr("Reprogram"));
  }
  TellFirst(*this,
            {.text = end == tBusUpdate::tEnd::TimeOut
                         ? Tr("Some devices timed out and may not have finished reprogramming.")
                         : Tr("Some devices had checksum errors and may need to be reprogrammed."),
             .title = Tr("Error"),
             .icon = kErrorIcon},
            [this] { Close(); });
}

void tBusUpdateScreen::Draw() {
  ShowBar(update->Devices().empty());
  SetPercent(update->Percent());
  tUpdateScreen::Draw();
  Canvas().SelectFont(12);
  Canvas().DrawText(Place().left + 400, 36, Tr("Updating %s", {update->ProductName()}),
                    kTextCentred);
  int top = 70;
  for (const tBusUpdate::tDevice& device : update->Devices()) {
    DrawDevice(device, top);
    top += 38;
  }
}

void tBusUpdateScreen::DrawDevice(const tBusUpdate::tDevice& device, int top) {
  constexpr int kGap = 11;
  const tRect at = tRect::At({Place().left + 134, top}, {398, 35});
  tPercentBar bar(at);
  bar.SetValue(update->Percent(device));
  bar.Draw(Canvas());

  const int middle = (at.top + at.bottom) / 2;
  const tString who = IntText(device.address) + "/" + IntText(device.uniqueNumber);
  Canvas().SelectFont(10);
  Canvas().DrawText(at.left - kGap, middle, who, kTextRight | kTextCapMiddle);
  Canvas().DrawText(at.right + kGap, middle, Tr(device.status), kTextCapMiddle);
}

}  // namespace

void RunBusUpdate(tWindow& opener, tImage file) {
  OpenPopup<tBusUpdateScreen>(tRef<tWindow>(&opener), std::move(file));
}
