#include "recordings/log_dialog.h"

#include <algorithm>

#include "core/text/date_text.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "kernel/host/device_model.h"
#include "nav/present.h"
#include "services/eventgen/log_recorder.h"
#include "storage/card_names.h"
#include "storage/fat/fat_files.h"
#include "storage/fat/fat_record.h"
#include "storage/flash_proxy.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_names.h"

namespace {

constexpr int kLongestName = 30;
constexpr std::int64_t kUselessCard = 40960;  // bytes

bool TakesLogs(const tVolumeInfo& volume) {
  return volume.mounted && volume.fileSystem == tFileSystem::Fat;
}

std::int64_t FreeBytes(int drive) { return tFlashProxy().GetVolumeInfo(drive).freeBytes; }

}  // namespace

tLogDialog::tLogDialog(const tWindowOrder& order, tSize size, const tLogKind& kind)
    : tWindow(order, size), kind(kind) {
  events = {kBlinkEvent, kVolumesEvent};
}

void tLogDialog::Open() {
  if (GetModelMapOption()) Control(kCard).SetLabel(Tr("Drive"));
  const tLog log = LoadLog();
  ListCards(log);
  auto& name = Control<tNameEntry>(kName);
  name.SetFormat(kLongestName);
  name.SetText(SplitLogPath(log.on ? log.path : MakeDefaultLogName(kind, ChosenDrive())).base);
}

void tLogDialog::OnDataChanged() {
  const tLog log = LoadLog();
  ListCards(log);
  Control(kStart).SetLabel(log.on ? Tr("Stop Logging") : Tr("Start Logging"));
  if (log.on) SetHelp(kStart, {});  // it tells how to begin
  Control(kName).SetEnabled(!log.on);
  Control(kCard).SetEnabled(!log.on && !drives.empty());
  ShowTimeLeft();
}

void tLogDialog::ListCards(const tLog& log) {
  const tFlashProxy flash;
  const int wanted = log.on ? SplitLogPath(log.path).drive : ChosenDrive();
  auto& list = Control<tDropDownList>(kCard);
  list.Clear();
  drives.clear();
  for (int drive = 0; drive < flash.GetVolumeCount(); ++drive) {
    const tVolumeInfo volume = flash.GetVolumeInfo(drive);
    if (!TakesLogs(volume)) continue;
    const tString free = FormatByteSize(volume.freeBytes, Tr("MB"), Tr("KB"), Tr(" bytes"));
    list.AddItem(flash.GetVolumeLabel(drive) + " (" + free + " " + Tr("free") + ")");
    drives.push_back(drive);
  }
  if (drives.empty()) list.AddItem(Tr("(No MMC cards ready)"));

  auto chosen = std::ranges::find(drives, wanted);
  if (chosen == drives.end() ||
      (!log.on && flash.GetVolumeInfo(wanted).totalBytes <= kUselessCard)) {
    chosen = std::ranges::max_element(drives, {}, FreeBytes);
  }
  list.SetSelection(static_cast<int>(chosen - drives.begin()));
}

int tLogDialog::ChosenDrive() const {
  const int row = Control<tDropDownList>(kCard).GetSelection();
  return row >= 0 && row < std::ssize(drives) ? drives[row] : SplitLogPath(LoadLog().path).drive;
}

tString tLogDialog::ChosenPath() const {
  const tString name = Control<tNameEntry>(kName).GetText();
  return name.IsEmpty() ? MakeDefaultLogName(kind, ChosenDrive())
                        : LogPathOf(kind, ChosenDrive(), name);
}

void tLogDialog::ShowTimeLeft() {
  const int drive = ChosenDrive();
  const bool isOn = LoadLog().on;
  // Other logs fill the same card.
  const std::int64_t rate = LoggedBytesPerSecond(drive) + (isOn ? 0 : BytesPerSecond());
  const std::int64_t seconds = drives.empty() || rate < 1 ? 0 : FreeBytes(drive) / rate;
  Control(kStart).SetEnabled(isOn || seconds > 0);
  const tDateTime left(static_cast<std::int32_t>(std::min<std::int64_t>(seconds, INT32_MAX)));
  Control(kTimeLeft).SetLabel(FormatTime(left, tTimeFormat::Elapsed, true));
}

void tLogDialog::OnControlChanged(int) { ShowTimeLeft(); }

void tLogDialog::OnTimer(int event) { event == kVolumesEvent ? OnDataChanged() : ShowTimeLeft(); }

void tLogDialog::OnControlActivated(int id) {
  if (id == kBrowse) Shell().OpenWindow(kBrowseFilesDialog);
  if (id != kStart) return;
  if (const tLog log = LoadLog(); log.on) return Switch(false, log.path);

  if (tFlashProxy().GetVolumeInfo(ChosenDrive()).isWriteProtected) {
    return ShowError(*this, Tr("The MMC card is write protected."));
  }
  const tString path = ChosenPath();
  tFatStat old;
  if (FatStat(path.ToUtf8(), old) != 0) return Switch(true, path);
  const tString name = WithoutFolders(path);
  if (old.attributes & kFatReadOnly) {
    return ShowError(*this, Tr("The file is protected and cannot be overwritten."), name);
  }
  AskFirst(*this,
           {.text = Tr("File exists. Do you wish to overwrite?"),
            .title = name,
            .drive = SplitLogPath(path).drive},
           [this, path] { Switch(true, path); });
}

void tLogDialog::Save(bool on, const tString& path) {
  const tPresent now = PresentNow();
  SaveLog({on, path}, now.isTimeSet ? now.time.local.ToSeconds() : 0);
}

void tLogDialog::Switch(bool on, const tString& path) {
  Save(on, path);
  Shell().NotifyDisplaySettingsChanged();
  Discard();
}

void tLogDialog::TakeEntries() {
  if (!LoadLog().on) Save(false, ChosenPath());
}
