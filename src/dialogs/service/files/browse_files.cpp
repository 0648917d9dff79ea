#include "dialogs/service/files/browse_files.h"

#include "core/text/translate.h"
#include "dialogs/service/files/card_formatting.h"
#include "dialogs/service/files/drive_information.h"
#include "dialogs/service/files/drives.h"
#include "dialogs/service/files/file_information.h"
#include "dialogs/service/files/file_texts.h"
#include "dialogs/service/trade_knowledge.h"
#include "dialogs/service/updates/send_software.h"
#include "storage/flash_proxy.h"
#include "ui/toolkit/choice_spinner.h"
#include "ui/toolkit/column_list.h"
#include "ui/toolkit/key_sequence.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;

enum { kDrives, kFiles, kTitle };
constexpr tControlTemplate kControls[] = {
    {ChoiceSpinner,
     kDrives,
     {16, 32, 609, 56},
     "Drives",
     "Select the MMC card that you wish to browse."},
    {ColumnList, kFiles, {16, 104, 609, 361}, "Files", "Select a file to copy or delete."},
    {Title, kTitle, {}, "Browse Files"},
};

class tBrowseFilesWindow : public tWindow {
 public:
  explicit tBrowseFilesWindow(const tWindowOrder& order) : tWindow(order, tSize{640, 480}) {}

  void BuildControls() override { CreateControls(kControls); }
  void OnDataChanged() override;
  void OnControlChanged(int) override { ExplainSelection(); }
  void OnItemChosen(int id) override;

  void HandleKey(int code) override;
  void OnLeft(bool pressed) override { StepDrive(-1, pressed); }
  void OnRight(bool pressed) override { StepDrive(1, pressed); }
  void OnExit(bool pressed) override {
    if (!pressed) Close();
  }
  void OnWpt(bool pressed) override;

 private:
  static constexpr int kNoDrive = -1;

  tChoiceSpinner& Drives() const { return Control<tChoiceSpinner>(kDrives); }
  tColumnList& List() const { return Control<tColumnList>(kFiles); }
  int Drive() const { return Drives().IsEmpty() ? kNoDrive : Drives().GetTag(); }
  /** Null when there is none. */
  const tFileInfo* Selected() const;
  void ListDrives();
  void ListFiles();
  void StepDrive(int by, bool pressed);
  void ExplainSelection();

  std::vector<tFileInfo> files;
  int wptPresses = 0;
  tKeySequence refill{kRefillKeys};
};

void tBrowseFilesWindow::OnDataChanged() {
  const bool isOpening = files.empty();
  ListDrives();
  ListFiles();
  if (!isOpening) ExplainSelection();  // another file may have moved up
  if (!files.empty()) SetFocus(kFiles);
}

void tBrowseFilesWindow::ListDrives() {
  const int before = Drive();
  const std::vector<int> drives = UsersDrives();
  Drives().Clear();
  for (const int drive : drives) {
    const bool isFormatted = tFlashProxy().GetVolumeInfo(drive).mounted;
    Drives().AddItem(isFormatted ? DriveText(drive) : Tr("Not Formatted"), drive);
  }
  if (drives.empty()) return Drives().AddItem(Tr("(No MMC cards ready)"), kNoDrive);
  if (before == kNoDrive) return;
  const auto kept = std::min(std::ranges::find(drives, before), drives.end() - 1);
  Drives().SetSelection(static_cast<int>(kept - drives.begin()));
}

void tBrowseFilesWindow::ListFiles() {
  const std::int32_t selectedId = Selected() ? Selected()->fileId : tFileInfo::kNoFile;
  const bool isSameDrive = Selected() && Selected()->volume == Drive();
  const int selectedRow = isSameDrive ? List().Selection() : 0;
  const int top = isSameDrive ? List().TopRow() : 0;
  files = tFlashProxy().FilesOn(Drive());

  tColumnList& list = List();
  list.Clear();
  list.SetChoosable(true);
  list.SetEnterable(!files.empty());
  if (files.empty()) {
    list.AddCell(list.AddColumn({0, 585}), Tr("(No files on this MMC card)"), false);
    return SetFocus(kDrives);
  }
  list.AddColumn({.from = 0, .to = 379, .text = [this](int row) { return files[row].name; }});
  list.AddColumn(
      {.from = 380, .to = 479, .text = [this](int row) { return SizeText(files[row].size); }});
  list.AddColumn(
      {.from = 480, .to = 585, .text = [this](int row) { return FileDateText(files[row]); }});
  const int count = static_cast<int>(files.size());
  list.SetRowCount(count);
  list.SetTopRow(top);
  // After a deletion the user goes on with the file that has moved up.
  const auto kept = std::ranges::find(files, selectedId, &tFileInfo::fileId);
  list.SetSelection(kept != files.end() ? static_cast<int>(kept - files.begin())
                                        : std::min(selectedRow, count - 1));
}

const tFileInfo* tBrowseFilesWindow::Selected() const {
  const int row = List().Selection();
  return row >= 0 && row < std::ssize(files) ? &files[row] : nullptr;
}

/** The column may be too narrow for the whole name. */
void tBrowseFilesWindow::ExplainSelection() {
  if (Selected()) SetHelp(kFiles, Selected()->name);
}

void tBrowseFilesWindow::StepDrive(int by, bool pressed) {
  if (!pressed) return;
  if (!Drives().Step(by)) return BeepOnce();
  ListFiles();
  ExplainSelection();
  RequestRedraw();
}

void tBrowseFilesWindow::OnItemChosen(int id) {
  if (id == kFiles) {
    if (Selected()) OpenFileInformation(*this, Selected()->fileId);
    return;
  }
  const tVolumeInfo volume = tFlashProxy().GetVolumeInfo(Drive());
  if (volume.mounted) return OpenDriveInformation(*this, Drive());
  if (volume.present) AskToFormat(*this, Drive(), NextCardLabel);
}

void tBrowseFilesWindow::HandleKey(int code) {
  const bool isZoom = code == KeyUp(kZoomInKey) || code == KeyUp(kZoomOutKey);
  if (code >= kUpKey && code <= KeyUp(kExitKey)) wptPresses = 0;
  tWindow::HandleKey(code);
  if (isZoom && refill.IsCompletedBy(code - 1)) {
    OnDataChanged();
    RequestRedraw();
  }
}

void tBrowseFilesWindow::OnWpt(bool pressed) {
  if (pressed) return BeepOnce();
  if (Focus() != kFiles || !Selected() || ++wptPresses < kWptPressesToSend) return;
  wptPresses = 0;
  SendSoftware(*this, *Selected());
}

}  // namespace

void AddBrowseFiles() { AddWindow<tBrowseFilesWindow>(kBrowseFilesDialog); }
