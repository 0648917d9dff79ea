#include "dialogs/service/files/drive_information.h"

#include "core/text/translate.h"
#include "dialogs/service/files/card_formatting.h"
#include "dialogs/service/files/file_texts.h"
#include "storage/flash_proxy.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;

enum { kLabel, kFormat, kFreeCaption, kFree, kTotalCaption, kTotal, kUnusable, kTitle };
constexpr tControlTemplate kControls[] = {
    {NameEntry, kLabel, {16, 32, 329, 57}, "Drive Label", "Enter a name label for this MMC card."},
    {PushButton, kFormat, {16, 192, 105, 33}, "Format##a card", "Format this MMC card."},
    {Label, kTotalCaption, {16, 112, 185, 25}, "Total Size:"},
    {Label, kTotal, {224, 112, 129, 25}},
    {Label, kFreeCaption, {16, 152, 193, 25}, "Free Space:"},
    {Label, kFree, {224, 152, 129, 25}},
    {Label, kUnusable, {16, 128, 185, 25}},
    {Title, kTitle, {}, "Drive Information"},
};

constexpr int kLongestLabel = 11;

class tDriveInfoWindow : public tWindow {
 public:
  tDriveInfoWindow(const tRef<tWindow>& opener, int drive)
      : tWindow(opener, kDriveInfoDialog, tSize{361, 249}), drive(drive) {}

  void BuildControls() override { CreateControls(kControls); }
  void Open() override {
    Entry().SetLanguage(tLanguage::English);  // cards know no other letters in their label
    Entry().SetFormat(kLongestLabel);
  }
  void OnDataChanged() override;
  void OnControlActivated(int id) override {
    if (id == kLabel) return Rename();
    AskToFormat(*this, drive, [this] { return Entry().GetText(); });
  }

 private:
  tNameEntry& Entry() const { return Control<tNameEntry>(kLabel); }
  void Rename();

  const int drive;
};

void tDriveInfoWindow::OnDataChanged() {
  const tFlashProxy flash;
  const tVolumeInfo volume = flash.GetVolumeInfo(drive);
  if (!Entry().IsEditing()) Entry().SetText(flash.GetVolumeLabel(drive));

  const bool isUsable = volume.present && volume.mounted;
  for (const int id : {kTotalCaption, kTotal, kFreeCaption, kFree})
    Control(id).SetVisible(isUsable);
  Control(kTotal).SetLabel(SizeText(volume.totalBytes));
  Control(kFree).SetLabel(SizeText(volume.freeBytes));
  Control(kUnusable).SetVisible(!isUsable);
  Control(kUnusable).SetLabel(volume.present ? Tr("Not Formatted") : Tr("Not Ready"));
}

void tDriveInfoWindow::Rename() {
  const tString typed = Entry().GetText();
  if (typed == tFlashProxy().GetVolumeLabel(drive)) return;
  const tVolumeResult result = tFlashProxy().SetVolumeLabel(drive, typed);
  if (result == tVolumeResult::IllegalName) return ShowError(*this, IllegalLabelText());
  if (result == tVolumeResult::ReadOnly) ShowError(*this, Tr("The MMC card is write protected."));
  // A card without a format keeps what was typed for when it gets one.
  if (result != tVolumeResult::NoVolume) Shell().NotifyDisplaySettingsChanged();
}

}  // namespace

void OpenDriveInformation(tWindow& opener, int drive) {
  OpenPopup<tDriveInfoWindow>(tRef<tWindow>(&opener), drive);
}
