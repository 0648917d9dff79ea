#include "dialogs/nav/transfer/transfer_data_screen.h"

#include <algorithm>

#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "dialogs/nav/transfer/transfer_outcome.h"
#include "dialogs/nav/transfer/transfer_page.h"
#include "instruments/overlays/overlay_slots.h"
#include "map/search/search_bridge.h"
#include "nav/gps/gps.h"
#include "nav/navigator/navigator.h"
#include "nav/present.h"
#include "storage/file_type.h"
#include "storage/flash_proxy.h"
#include "storage/volume_type.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/percent_bar.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/tabbed_page.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/card_file.h"
#include "userdata/data_storage_proxy.h"

namespace {

// ---- the two kinds of data

bool LoadUsersData(std::int32_t fileId) { return SearchBridge().ImportFile(CardPathOf(fileId)); }

bool SaveUsersData(int drive, const tString& name, int option) {
  const tUserDataFileOptions options{.version = tUserDataFileOptions::kOldest + option,
                                     .created = PresentNow().isTimeSet ? GPS().Utc() : 0,
                                     .local = GPS().Local()};
  Navigator().trail.Finish();  // the way since the last turn, too
  return SearchBridge().ExportFile(CardPath(drive, name), kAllSections, options);
}

bool LoadLayouts(std::int32_t fileId) {
  StartLayoutLoad(fileId);
  return true;
}

int SlotOfShownPage() {
  const tShownGroup shown = ShownGroup();
  const tDataStorageProxy store;
  const auto page = store->GetGroupWindow(shown.mode, shown.group,
                                          store->GetGroupCurrentWindow(shown.mode, shown.group));
  return OverlaySlotOf(page ? page->key : tWindowKey());
}

bool SaveLayouts(int drive, const tString& name, int option) {
  StartLayoutSave(drive, name, option == 0 ? std::nullopt : std::optional(SlotOfShownPage()));
  return true;
}

constexpr tTransferKind kKinds[] = {
    {.key = kTransferUserDataDialog,
     .title = "User Data",
     .usualName = "Data",
     .extension = ".usr",
     .fileTypes = {kUserDataFile, kExchangeFile},
     .optionsLabel = "Save as Version:",
     .options = {"2.0   (does not save Waypoint Depth)", "3.0"},
     .usualOption = 1,
     .saveHelp = "Save all waypoints, routes, trails, and icons to the selected MMC card.",
     .loadHelp = "Load waypoints, routes, trails, and icons from the selected MMC card.",
     .load = LoadUsersData,
     .save = SaveUsersData},
    {.key = kTransferOverlayDataDialog,
     .title = "Overlay Data",
     .usualName = "Overlay",
     .extension = ".odx",
     .fileTypes = {kOverlayFile, kOverlayFile},
     .optionsLabel = "Save Options",
     .options = {"Save All", "Save Current Page"},
     .usualOption = 0,
     .saveHelp = "Save the layout of the overlay data to the selected MMC card.",
     .loadHelp = "Load a layout of the overlay data from the selected MMC card.",
     .load = LoadLayouts,
     .save = SaveLayouts},
};

// ---- the screen

using enum tControlKind;
enum { kCards, kPages, kProgress, kTitle };

// clang-format off
constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "Transfer My Data"},
    {DropDownList, kCards, {10, 30, 345, 57}, "MMC Card",
     "Select the MMC card to load or store data to."},
    {GroupBox, kPages, {10, 109, 343, 217}},
    {PercentBar, kProgress, {10, 331, 344, 57}},
};
// clang-format on

/** With `evenUnreadable` also those whose card is none that the unit knows. */
std::vector<int> DrivesWithCards(bool evenUnreadable = false) {
  const tFlashProxy flash;
  std::vector<int> drives;
  for (int drive = 0; drive < flash.GetVolumeCount(); ++drive) {
    const tVolumeInfo volume = flash.GetVolumeInfo(drive);
    const bool hasCard = IsCardVolumeType(volume.type) && volume.present;
    if (hasCard && (volume.mounted || evenUnreadable)) drives.push_back(drive);
  }
  return drives;
}

class tTransferDataScreen : public tTabbedPage {
 public:
  explicit tTransferDataScreen(const tWindowOrder& order) : tTabbedPage(order, tSize{364, 396}) {
    events = {kUserDataLoadingEvent, kUserDataLoadedEvent, kUserDataSavingEvent,
              kUserDataSavedEvent,   kLayoutLoadingEvent,  kLayoutLoadedEvent,
              kLayoutSavingEvent,    kLayoutSavedEvent,    kVolumesEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    SetArea(kPages);
    SetHidden(true);  // until the direction is known
    if (DrivesWithCards().empty()) {
      const bool isOut = DrivesWithCards(true).empty();
      Close();
      return ShowError(
          *this, isOut ? "You must first insert an MMC card." : Tr("Unrecognized MMC card format"));
    }
    Show({.title = Tr("Question"),
          .text = Tr("Transfer data which way?"),
          .icon = kQuestionIcon,
          .buttons = {Tr("Save"), Tr("Load")}});
  }

  void OnMessageBoxResult(int answer) override {
    if (answer == 0) return Close();
    state.isLoading = answer == 2;
    OnDataChanged();
    for (const tTransferKind& kind : kKinds) {
      AddPage(MakeRef<tTransferPage>(*this, kind, state, [this](auto& work) { Start(work); }));
    }
    SetFocus(kPages);
    SetHidden(false);
  }

  void OnDataChanged() override {
    Control(kProgress).SetVisible(state.isBusy);
    Control(kCards).SetEnabled(false);
    if (!state.isBusy) ListCards();
  }

  void OnControlChanged(int id) override {
    if (id != kCards || IsEditing() || drives.empty()) return;
    state.drive = drives[std::max(Control<tDropDownList>(kCards).GetSelection(), 0)];
    Refresh();
  }

  void OnExit(bool pressed) override {
    if (!state.isBusy) return tTabbedPage::OnExit(pressed);
    if (pressed) BeepOnce();
  }

  void OnTimer(int event) override {
    if (event == kVolumesEvent) return Refresh();
    if (!state.isBusy) return;
    tSearchBridge& bridge = SearchBridge();
    switch (event) {
      case kUserDataLoadingEvent:
        return ShowProgress(bridge.importPercent.Take());
      case kUserDataSavingEvent:
        return ShowProgress(bridge.exportPercent.Take());
      case kLayoutLoadingEvent:
      case kLayoutSavingEvent:
        return ShowProgress(LayoutTransfer().percent);
      case kUserDataLoadedEvent:
        if (const auto report = bridge.imported.Take()) Finish(LoadOutcome(*report));
        return System().PostEvent(kUserDataEvent);
      case kUserDataSavedEvent:
        if (const auto result = bridge.exported.Take()) Finish(SaveOutcome(*result, Card()));
        return;
      case kLayoutLoadedEvent:
      case kLayoutSavedEvent:
        return Finish(LayoutOutcome(LayoutTransfer().result, Card()));
    }
  }

 private:
  tVolumeInfo Card() const { return tFlashProxy().GetVolumeInfo(state.drive); }

  void ListCards() {
    const tFlashProxy flash;
    auto& list = Control<tDropDownList>(kCards);
    drives = DrivesWithCards();
    list.Clear();
    int selection = 0;
    for (const int drive : drives) {
      if (drive == state.drive) selection = list.GetCount();
      const tString space =
          FormatByteSize(flash.GetVolumeInfo(drive).freeBytes, Tr("MB"), Tr("KB"), Tr(" bytes"));
      list.AddItem(flash.GetVolumeLabel(drive) + " (" + space + " " + Tr("free") + ")");
    }
    if (drives.empty()) list.AddItem(Tr("(No MMC cards ready)"));
    list.SetSelection(selection);
    list.SetEnabled(!drives.empty());
    state.drive = drives.empty() ? tTransferScreenState::kNoCard : drives[selection];
  }

  void Start(const std::function<bool()>& work) {
    if (!work()) return ShowError(*this, Tr("The transfer could not be started."));
    state.isBusy = true;
    Control(kProgress).SetLabel(state.isLoading ? Tr("Loading") : Tr("Saving"));
    ShowProgress(0);
    Refresh();
  }

  void ShowProgress(std::optional<int> percent) {
    if (percent) Control<tPercentBar>(kProgress).SetValue(*percent);
  }

  void Finish(const tTransferOutcome& outcome) {
    state.isBusy = false;
    Refresh();
    if (outcome.text.IsEmpty()) return;
    outcome.isError ? ShowError(*this, outcome.text) : ShowNote(*this, outcome.text, kReadingMs);
  }

  tTransferScreenState state;
  std::vector<int> drives;  // of the list's items
};

}  // namespace

void AddTransferDataScreen() { AddWindow<tTransferDataScreen>(kTransferDataDialog); }
