#include "dialogs/service/files/file_information.h"

#include "core/text/translate.h"
#include "dialogs/service/files/copy_to.h"
#include "dialogs/service/files/file_texts.h"
#include "dialogs/service/files/picture_viewer.h"
#include "dialogs/service/updates/send_software.h"
#include "kernel/host/device_model.h"
#include "sonar/chart/palette_file.h"
#include "storage/file_type.h"
#include "storage/flash_proxy.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_names.h"
#include "userdata/settings/recordings.h"

namespace {

using enum tControlKind;

enum {
  kName,
  kAction,
  kCopy,
  kDelete,
  kTitle,
  kSizeCaption,
  kSize,
  kDateCaption,
  kDate,
  kTypeCaption,
  kType
};
constexpr tControlTemplate kControls[] = {
    {NameEntry, kName, {24, 40, 313, 57}, "Name", "Enter a name for this file."},
    {Label, kTypeCaption, {24, 112, 105, 25}, "Type:"},
    {Label, kType, {144, 112, 213, 25}},
    {Label, kSizeCaption, {24, 144, 105, 25}, "Size:"},
    {Label, kSize, {144, 144, 225, 25}},
    {Label, kDateCaption, {24, 176, 105, 25}, "Date:"},
    {Label, kDate, {144, 176, 225, 25}},
    {PushButton, kAction, {24, 216, 137, 33}, "", "", {.right = kDelete}},
    {PushButton,
     kCopy,
     {24, 264, 137, 33},
     "Copy",
     "Copy this file from the chosen MMC card to the other MMC card."},
    {PushButton, kDelete, {184, 264, 137, 33}, "Delete", "Delete this file.", {.up = kAction}},
    {Title, kTitle, {}, "File Information"},
};

constexpr int kLongestName = 30;

class tFileInfoWindow : public tWindow {
 public:
  tFileInfoWindow(const tRef<tWindow>& opener, std::int32_t fileId)
      : tWindow(opener, kFileInfoDialog, tSize{377, 321}), fileId(fileId) {}

  void BuildControls() override { CreateControls(kControls); }
  void Open() override { Entry().SetFormat(kLongestName); }
  void OnDataChanged() override;
  void OnControlActivated(int id) override;

 private:
  struct tAction {
    tString label;
    std::function<void()> run;
  };

  tNameEntry& Entry() const { return Control<tNameEntry>(kName); }
  /** Without a label for a file that the unit has no use for here. */
  tAction Action();
  template <class T>
  tAction PlayOrStop(const tSettingsRecord<T>& player);
  void LoadColours();
  void ShowResult();
  void Rename();
  void Delete();
  bool IsCardProtected() const { return tFlashProxy().GetVolumeInfo(file.volume).isWriteProtected; }

  const std::int32_t fileId;
  tFileInfo file;
  tString baseName;   // up to the first dot
  tString extension;  // all the rest
};

void tFileInfoWindow::OnDataChanged() {
  file = tFlashProxy().GetFileInfoById(fileId);
  if (file.fileId == tFileInfo::kNoFile) return Close();

  baseName = file.name;
  if (const int dot = file.name.Find('.'); dot >= 0) baseName.Truncate(dot);
  extension = file.name.Mid(baseName.Length(), file.name.Length() - 1);
  if (!Entry().IsEditing()) Entry().SetText(baseName);

  Control(kType).SetLabel(FileTypeText(file.fileType));
  Control(kSize).SetLabel(SizeText(file.size));
  Control(kDate).SetLabel(FileDateText(file));
  const tString action = Action().label;
  Control(kAction).SetLabel(action);
  Control(kAction).SetVisible(!action.IsEmpty());
}

tFileInfoWindow::tAction tFileInfoWindow::Action() {
  switch (file.fileType) {
    case kSonarLogFile:
    case kDemoSonarChartFile:
    case kIceDemoSonarChartFile:
      if (!ModelHasSonar()) return {};
      return PlayOrStop(kSonarSimulator);
    case kRadarLogFile:
    case kDemoRadarLogFile:
      return PlayOrStop(kRadarSimulator);
    case kSonarColoursFile:
      if (!ModelHasSonar()) return {};
      return {Tr("Load"), [this] { LoadColours(); }};
    case kJpegFile:
      return {Tr("View"), [this] { OpenPictureViewer(*this, fileId); }};
    case kDeviceUpdateFile:
      if (IsForGpsModule(file)) return {};
      return {Tr("Update"), [this] { SendToBusDevices(*this, file); }};
    default:
      return {};
  }
}

template <class T>
tFileInfoWindow::tAction tFileInfoWindow::PlayOrStop(const tSettingsRecord<T>& player) {
  T next = player.Load();
  next.on = !(next.on && next.file == fileId);
  next.file = fileId;
  return {next.on ? Tr("Play") : Tr("Stop"), [this, &player, next] {
            player.Save(next);
            // The player has given up a file in which there is nothing.
            if (next.on && !player.Load().on) return ShowError(*this, Tr("Error loading file."));
            ShowResult();
          }};
}

void tFileInfoWindow::LoadColours() {
  if (ImportPaletteFile(fileId) == tPaletteImport::Done) return ShowResult();
  ShowError(*this, Tr("Error loading file."));
}

void tFileInfoWindow::ShowResult() {
  Shell().NotifyDisplaySettingsChanged();
  Close();
  Parent()->Close();
}

void tFileInfoWindow::OnControlActivated(int id) {
  switch (id) {
    case kName:
      return Rename();
    case kAction:
      if (const tAction action = Action(); action.run) action.run();
      return;
    case kCopy:
      return OpenCopyTo(*this, fileId);
    case kDelete:
      return AskFirst(*this,
                      {.text = Tr("Are you sure you want to delete this file?"),
                       .title = file.name,
                       .drive = file.volume},
                      [this] { Delete(); });
  }
}

void tFileInfoWindow::Rename() {
  const tString typed = Entry().GetText();
  tString old = baseName;
  old.TrimRight();
  if (typed == old) return;
  const tVolumeResult result = typed.IsEmpty()
                                   ? tVolumeResult::IllegalName
                                   : tFlashProxy().RenameFile(fileId, typed + extension);
  // What can be mended still stands there; otherwise the entry goes back to the file's own name.
  switch (result) {
    case tVolumeResult::IllegalName:
      return ShowError(*this, Tr("The file name you entered is not legal.\n"
                                 "Certain punctuation marks are not allowed."));
    case tVolumeResult::NameTaken:
      return ShowError(*this, Tr("The file name you entered is already used by another file."));
    case tVolumeResult::Done:
      break;
    case tVolumeResult::ReadOnly:
      ShowError(*this, IsCardProtected() ? Tr("The MMC card is write protected.")
                                         : Tr("Cannot rename read-only file"));
      break;
    default:
      ShowError(*this, Tr("Error renaming file"));
  }
  Shell().NotifyDisplaySettingsChanged();
}

void tFileInfoWindow::Delete() {
  switch (tFlashProxy().DeleteFile(fileId)) {
    case tVolumeResult::Done:
      Shell().NotifyDisplaySettingsChanged();
      return Close();
    case tVolumeResult::ReadOnly:
      return ShowError(*this, IsCardProtected() ? Tr("The MMC card is write protected.")
                                                : Tr("Cannot erase read-only file"));
    default:
      return ShowError(*this, Tr("Error erasing file"));
  }
}

}  // namespace

void OpenFileInformation(tWindow& opener, std::int32_t fileId) {
  OpenPopup<tFileInfoWindow>(tRef<tWindow>(&opener), fileId);
}
