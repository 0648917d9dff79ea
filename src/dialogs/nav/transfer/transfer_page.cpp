#include "dialogs/nav/transfer/transfer_page.h"

#include <algorithm>

#include "core/text/translate.h"
#include "storage/fat/fat_record.h"
#include "storage/flash_proxy.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/notices.h"
#include "userdata/card_file.h"

namespace {

using enum tControlKind;
enum { kFiles, kName, kOptions, kSave, kLoad };

// clang-format off
constexpr tControlTemplate kControls[] = {
    {DropDownList, kFiles, {9, 30, 325, 57}, "User Data File"},
    {NameEntry, kName, {9, 30, 325, 57}, "File name"},
    {DropDownList, kOptions, {9, 99, 325, 57}},
    {PushButton, kSave, {9, 168, 177, 39}, "Save Data"},
    {PushButton, kLoad, {9, 168, 177, 39}, "Load Data"},
};
// clang-format on

}  // namespace

tTransferPage::tTransferPage(tWindow& parent, const tTransferKind& kind,
                             const tTransferScreenState& state, tStart start)
    : tWindow(tRef<tWindow>(&parent), kind.key, tSize{343, 217}),
      kind(kind),
      state(state),
      start(std::move(start)) {
  SetTitle(Tr(kind.title));
}

void tTransferPage::BuildControls() { CreateControls(kControls); }

void tTransferPage::Open() {
  Control<tNameEntry>(kName).SetText(kind.usualName);
  SetHelp(kSave, Tr(kind.saveHelp));
  SetHelp(kLoad, Tr(kind.loadHelp));
  auto& options = Control<tDropDownList>(kOptions);
  options.SetLabel(Tr(kind.optionsLabel));
  for (const char* option : kind.options) options.AddItem(Tr(option));
  options.SetSelection(kind.usualOption);
}

void tTransferPage::OnDataChanged() {
  for (const int id : {kFiles, kLoad}) Control(id).SetVisible(state.isLoading);
  for (const int id : {kName, kOptions, kSave}) Control(id).SetVisible(!state.isLoading);
  if (state.isLoading && !state.isBusy) ListFiles();
  Control(kSave).SetEnabled(!state.isBusy && state.drive != tTransferScreenState::kNoCard);
  if (state.isBusy) Control(kLoad).SetEnabled(false);
  // The button has passed the focus on while it was greyed.
  if (wasBusy && !state.isBusy) SetFocus(state.isLoading ? kLoad : kSave);
  wasBusy = state.isBusy && (wasBusy || Focus() == kLoad || Focus() == kSave);
}

void tTransferPage::ListFiles() {
  auto& list = Control<tDropDownList>(kFiles);
  const std::int32_t chosen = files.empty() ? tFileInfo::kNoFile : Chosen().fileId;
  files = tFlashProxy().FilesOn(state.drive);
  std::erase_if(files,
                [&](auto& file) { return std::ranges::count(kind.fileTypes, file.fileType) == 0; });
  int selection = 0;
  list.Clear();
  for (const tFileInfo& file : files) {
    if (file.fileId == chosen) selection = list.GetCount();
    list.AddItem(file.name);
  }
  const bool hasFiles = !files.empty();
  if (!hasFiles) list.AddItem(Tr("No data files saved"));
  list.SetSelection(selection);
  list.SetEnabled(hasFiles);
  Control(kLoad).SetEnabled(hasFiles);
}

const tFileInfo& tTransferPage::Chosen() {
  return files[std::max(Control<tDropDownList>(kFiles).GetSelection(), 0)];
}

void tTransferPage::OnControlActivated(int id) {
  if (id == kSave) Save();
  if (id == kLoad) start([this] { return kind.load(Chosen().fileId); });
}

void tTransferPage::Save() {
  const tString stem = Control<tNameEntry>(kName).GetText();
  const tString name = stem + kind.extension;
  if (stem.IsEmpty() || !tFlashProxy().ValidateName(state.drive, name)) {
    return ShowError(*this, Tr("The file name you entered is not legal.\n"
                               "Certain punctuation marks are not allowed."));
  }
  const auto save = [this, name, drive = state.drive] {
    start([&] { return kind.save(drive, name, Control<tDropDownList>(kOptions).GetSelection()); });
  };
  // The list of files lacks hidden ones, and some of a very full card.
  tFatStat old;
  if (FatStat(CardPath(state.drive, name), old) != 0) return save();
  if (old.attributes & kFatReadOnly) {
    return ShowError(*this, Tr("The file is protected and cannot be overwritten."));
  }
  // The old file stays until the new one is whole.
  AskFirst(
      *this,
      {.text = Tr("File exists. Do you wish to overwrite?"), .title = name, .drive = state.drive},
      save);
}
