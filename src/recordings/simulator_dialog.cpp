#include "recordings/simulator_dialog.h"

#include <algorithm>

#include "core/text/translate.h"
#include "storage/flash_proxy.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system_event.h"

namespace {

enum { kOn, kFile, kTitle, kPosition };

}  // namespace

tSimulatorDialog::tSimulatorDialog(const tWindowOrder& order, const tTexts& texts,
                                   std::vector<int> fileTypes)
    : tWindow(order, tSize{537, 464}), texts(texts), fileTypes(std::move(fileTypes)) {
  events = {kVolumesEvent};
}

void tSimulatorDialog::BuildControls() {
  using enum tControlKind;
  const tControlTemplate controls[] = {
      {CheckBox, kOn, {24, 40, 345, 25}, texts.on, texts.onHelp},
      {DropDownList, kFile, {24, 80, 337, 57}, texts.file, texts.fileHelp},
      {CheckBox, kPosition, {24, 160, 305, 25}, "Simulate Position", texts.positionHelp},
      {Title, kTitle, {}, texts.title},
  };
  CreateControls(controls);
}

void tSimulatorDialog::OnDataChanged() {
  const tPlayedRecording played = Load();
  Control<tCheckBox>(kOn).SetChecked(played.on);
  Control<tCheckBox>(kPosition).SetChecked(played.movesBoat);
  if (!Control(kFile).IsEditing()) ListFiles(played.file);
}

void tSimulatorDialog::ListFiles(std::int32_t chosen) {
  auto& list = Control<tDropDownList>(kFile);
  list.Clear();
  files.clear();
  for (const tFileInfo& file : tFlashProxy().Files()) {
    if (std::ranges::count(fileTypes, file.fileType) == 0) continue;
    list.AddItem(file.name);
    files.push_back(file.fileId);
  }
  const auto row = std::ranges::find(files, chosen);
  list.SetSelection(row == files.end() ? 0 : static_cast<int>(row - files.begin()));
  list.SetEnabled(!files.empty());
  auto& on = Control<tCheckBox>(kOn);
  on.SetEnabled(!files.empty() || on.IsChecked());
}

void tSimulatorDialog::OnControlChanged(int) {
  const auto& list = Control<tDropDownList>(kFile);
  if (list.IsEditing()) return;
  Save({.on = Control<tCheckBox>(kOn).IsChecked(),
        .file = files.empty() ? tFileInfo::kNoFile : files[list.GetSelection()],
        .movesBoat = Control<tCheckBox>(kPosition).IsChecked()});
  // The player has given up a file in which there is nothing.
  const bool isRefused = Control<tCheckBox>(kOn).IsChecked() && !Load().on;
  if (isRefused) ShowError(*this, Tr("Error loading file."));
  Shell().NotifyDisplaySettingsChanged();
}
