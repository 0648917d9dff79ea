#include "dialogs/service/files/copy_to.h"

#include "core/text/translate.h"
#include "dialogs/service/files/copy_progress.h"
#include "dialogs/service/files/drives.h"
#include "dialogs/service/files/file_texts.h"
#include "dialogs/service/trade_knowledge.h"
#include "services/cards/card_watcher.h"
#include "storage/flash_proxy.h"
#include "ui/toolkit/choice_spinner.h"
#include "ui/toolkit/key_sequence.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;

enum { kTo, kCopy, kCancel, kName, kFrom, kTitle };
constexpr tControlTemplate kControls[] = {
    {NameEntry, kName, {12, 32, 379, 60}, "Name"},
    {NameEntry, kFrom, {12, 97, 379, 60}, "Copy From"},
    {ChoiceSpinner, kTo, {12, 162, 379, 59}, "To", "", {.up = kCopy, .down = kCopy}},
    {PushButton, kCopy, {49, 236, 130, 35}, "Copy", "", {.left = kCancel}},
    {PushButton, kCancel, {229, 236, 130, 35}, "Cancel", "", {.right = kCopy}},
    {Title, kTitle, {}, "Copy To..."},
};

class tCopyFileWindow : public tWindow {
 public:
  tCopyFileWindow(const tRef<tWindow>& opener, std::int32_t fileId)
      : tWindow(opener, kCopyToDialog, tSize{401, 292}),
        file(tFlashProxy().GetFileInfoById(fileId)) {}

  void BuildControls() override { CreateControls(kControls); }
  void Open() override;
  void OnDataChanged() override;
  void OnControlActivated(int id) override { id == kCopy ? Copy() : Close(); }
  void OnZoomIn(bool pressed) override { OnZoom(kZoomInKey, pressed); }
  void OnZoomOut(bool pressed) override { OnZoom(kZoomOutKey, pressed); }

 private:
  static constexpr int kNoDrive = -1;

  tChoiceSpinner& Targets() const { return Control<tChoiceSpinner>(kTo); }
  void OnZoom(int key, bool pressed);
  void Copy();
  void Refuse(const tString& why, int icon = kErrorIcon) {
    Show({.title = Tr("Copy Error"), .text = why, .icon = icon});
  }

  const tFileInfo file;
  tKeySequence refill{kRefillKeys};
};

void tCopyFileWindow::Open() {
  Control<tNameEntry>(kName).SetText(file.name);
  Control<tNameEntry>(kFrom).SetText(tFlashProxy().GetVolumeLabel(file.volume));
  for (const int id : {kName, kFrom}) Control(id).SetFocusable(false);
}

void tCopyFileWindow::OnDataChanged() {
  tChoiceSpinner& targets = Targets();
  const int chosen = targets.IsEmpty() ? kNoDrive : targets.GetTag();
  targets.Clear();
  for (const int drive : UsersDrives()) {
    const tVolumeInfo volume = tFlashProxy().GetVolumeInfo(drive);
    // The unit's own folder of maps is only read, and so has no size.
    if (drive == file.volume || !volume.mounted || volume.totalBytes == 0) continue;
    targets.AddItem(DriveText(drive), drive);
    if (drive == chosen) targets.SetSelection(targets.GetCount() - 1);
  }
  if (targets.IsEmpty()) targets.AddItem(Tr("None"), kNoDrive);
}

void tCopyFileWindow::OnZoom(int key, bool pressed) {
  if (pressed) return BeepOnce();
  if (!refill.IsCompletedBy(key)) return;
  OnDataChanged();
  RequestRedraw();
}

void tCopyFileWindow::Copy() {
  const int drive = Targets().GetTag();
  if (drive == kNoDrive) return Refuse(Tr("No drive to copy to"), kNoticeIcon);
  std::int32_t copyId = tFileInfo::kNoFile;
  switch (CardWatcher().CopyFile(file.fileId, drive, copyId)) {
    case tVolumeResult::Done:
      return ShowCopyProgress(*this, file.name, copyId, [this](bool isCopied) {
        isCopied ? Close() : ShowError(*this, Tr("The file could not be copied."));
      });
    case tVolumeResult::Full:
      return ShowError(*this, Tr("Insufficient space on selected drive"));
    case tVolumeResult::ReadOnly:
      return ShowError(*this, Tr("The MMC card is write protected."));
    case tVolumeResult::NameTaken:
      return Refuse(Tr("File already exists."));
    case tVolumeResult::TooLong:
      return ShowError(*this, Tr("The file could not be copied."));
    case tVolumeResult::NoFile:
      return ShowError(*this, Tr("Error loading file."));
    default:
      return Refuse(Tr("Unable to open file for write."));
  }
}

}  // namespace

void OpenCopyTo(tWindow& opener, std::int32_t fileId) {
  OpenPopup<tCopyFileWindow>(tRef<tWindow>(&opener), fileId);
}
