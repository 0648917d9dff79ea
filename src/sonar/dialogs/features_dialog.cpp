#include <algorithm>

#include "core/text/translate.h"
#include "kernel/host/device_model.h"
#include "sonar/chart/palettes.h"
#include "sonar/dialogs/sonar_dialog.h"
#include "sonar/page_settings.h"
#include "sonar/presets.h"
#include "sonar/sonar_manager.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/radio_button.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;
enum {
  kPreset,
  kLow,
  kManual,
  kFishSymbols,
  kFishDepths,
  kClarity,
  kRejection,
  kMode,
  kAutoSensitivity,
  kAutoRange,
  kZoomBar,
  kZoneBar,
  kFishBox,
  kLowClarity,
  kLowRejection,
  kScope,
  kHigh,
  kTitle,
  kFrequencyBox,
  kReset,
  kName
};

constexpr const char* kClarityHelp =
    "Sets the level of surface clutter elimination on the sonar chart.";
constexpr const char* kRejectionHelp =
    "Sets the level of signal processing for noise elimination on the sonar chart.";

// clang-format off
constexpr tControlTemplate kControls[] = {
    {DropDownList, kPreset, {16, 36, 181, 57}, "Sonar Presets"},
    {PushButton, kReset, {208, 56, 141, 37}, "Reset Preset", "", {.down = kClarity}},
    {NameEntry, kName, {364, 36, 181, 57}, "Preset Name"},
    {GroupBox, kFrequencyBox, {8, 108, 265, 105}, "Transducer Frequency"},
    {GroupBox, kFishBox, {287, 327, 258, 83}, "Fish ID"},
    {RadioButton, kHigh, {32, 140, 129, 25}, "200 kHz", "200 kHz is best for shallow water."},
    {RadioButton, kLow, {32, 172, 129, 25}, "50 kHz", "50 kHz is best for deep water."},
    {DropDownList, kLowClarity, {16, 108, 257, 57}, "Surface Clarity 50 kHz", kClarityHelp},
    {DropDownList, kLowRejection, {16, 180, 257, 57}, "Noise Rejection 50 kHz", kRejectionHelp},
    {DropDownList, kClarity, {288, 108, 257, 57}, "Surface Clarity 200 kHz", kClarityHelp},
    {DropDownList, kRejection, {288, 180, 257, 57}, "Noise Rejection 200 kHz", kRejectionHelp},
    {CheckBox, kManual, {16, 252, 257, 25}, "Chart Manual Mode",
     "Disables automatic chart display features."},
    {CheckBox, kAutoSensitivity, {16, 284, 257, 25}, "Auto Sensitivity",
     "Automatically adjust the sensitivity based on depth."},
    {CheckBox, kAutoRange, {16, 316, 257, 25}, "Auto Depth Range",
     "Automatically sets the depth range shown on the sonar chart to always keep the bottom in view.",
     {.right = kFishSymbols}},
    {CheckBox, kScope, {16, 348, 257, 25}, "Amplitude Scope"},
    {CheckBox, kZoomBar, {16, 380, 257, 25}, "Zoom Bar", "Shows the zoom bar on the sonar chart."},
    {CheckBox, kZoneBar, {16, 412, 257, 25}, "Zone Alarm Bar",
     "Shows the zone alarm bar on the sonar chart."},
    {DropDownList, kMode, {288, 252, 257, 57}, "Sonar Chart Mode",
     "Selects a method of displaying sonar echoes.", {.down = kFishSymbols, .left = kManual}},
    {CheckBox, kFishSymbols, {296, 349, 205, 25}, "Fish Symbols",
     "Identify fish and display fish symbols.", {.up = kMode}},
    {CheckBox, kFishDepths, {296, 380, 221, 25}, "Fish Depths", "Show the depths of identified fish."},
    {Title, kTitle, {}, "Sonar Features"},
};
// clang-format on

struct tModeName {
  tChartMode mode;
  const char* name;
};
constexpr tModeName kModes[] = {
    {tChartMode::Grayscale, "Grayscale"},
    {tChartMode::ReverseGrayscale, "Reverse Grayscale"},
    {tChartMode::BlueBackground, "Blue Background"},
    {tChartMode::WhiteBackground, "White Background"},
    {tChartMode::Nightview, "Nightview"},
    {tChartMode::IceView, "IceView"},
    {tChartMode::BottomTracking, "Bottom Color Tracking"},
    {tChartMode::User, "User Defined"},
    {tChartMode::UserRegions, "User Defined Regions"},
};

bool IsOffered(tChartMode mode) {
  if (mode == tChartMode::User) return kUserPalette.Load().IsDefined();
  return mode != tChartMode::UserRegions || kUserPalettes.Load().regions[0].IsDefined();
}

struct tLevelList {
  int control;
  int tSonarFilters::*level;
};
constexpr tLevelList kLevelLists[] = {{kClarity, &tSonarFilters::surfaceClarity},
                                      {kRejection, &tSonarFilters::noiseRejection},
                                      {kLowClarity, &tSonarFilters::surfaceClarity},
                                      {kLowRejection, &tSonarFilters::noiseRejection}};

struct tBarBox {
  int control;
  bool tSonarChartDataShown::*isShown;
};
constexpr tBarBox kBarBoxes[] = {{kScope, &tSonarChartDataShown::amplitudeScope},
                                 {kZoomBar, &tSonarChartDataShown::zoomBar},
                                 {kZoneBar, &tSonarChartDataShown::zoneAlarmBar}};

class tSonarFeaturesDialog : public tSonarDialog {
 public:
  explicit tSonarFeaturesDialog(const tWindowOrder& order) : tSonarDialog(order, tSize{560, 447}) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    for (const tLevelList& list : kLevelLists)
      Offer(list.control, {"Off", "Low", "Medium", "High"});
    for (const auto& [mode, name] : kModes) {
      if (!IsOffered(mode)) continue;
      modes.push_back(mode);
      Offer(kMode, {name});
    }
    for (const int id : {kFrequencyBox, kHigh, kLow}) Control(id).SetVisible(!showsBoth);
    for (const int id : {kLowClarity, kLowRejection}) Control(id).SetVisible(showsBoth);
    if (!showsBoth) {
      Control(kClarity).SetLabel(Tr("Surface Clarity"));
      Control(kRejection).SetLabel(Tr("Noise Rejection"));
    }
    const bool hasChoice = isDualModel && Sonar().GetChannelMode().mode == tSonarChannelMode::Both;
    for (const int id : {kHigh, kLow}) Control(id).SetEnabled(hasChoice);
    Control<tNameEntry>(kName).SetFormat(30);
    ShowPresets();
    ShowSettings();
  }

  void OnControlChanged(int id) override {
    switch (id) {
      case kName:
        return;
      case kPreset:
        kSonarPreset.Save({Selection(kPreset)});
        return TakePreset();
      case kMode:
        return ChangeOfPreset(kSonarChartModes,
                              [&](auto& chosen) { chosen.modes[kind] = modes[Selection(kMode)]; });
      case kScope:
      case kZoomBar:
      case kZoneBar:
        return TakeBars();
      case kHigh:
        return;  // the other button of the group is told, too
      case kLow:
        TakeFrequency();
        break;
      case kManual:
      case kAutoRange:
      case kFishSymbols:
      case kFishDepths:
        TakeAutomatics(id);
        break;
      default:
        TakeFilters(id);
    }
    ShowSettings();
    System().PostEvent(kMenuStateEvent);
  }

  void OnControlActivated(int id) override {
    if (id == kReset) {
      ResetPreset();
    } else if (id == kName) {
      tSonarPresetNames presets = kSonarPresetNames.Load();
      presets.names[kSonarPreset.Load().index] = Control<tNameEntry>(kName).GetText();
      kSonarPresetNames.Save(presets);
    }
    TakePreset();
  }

 private:
  int Selection(int list) const { return std::max(Control<tDropDownList>(list).GetSelection(), 0); }

  tFrequency Selected() const {
    return isDualModel ? SelectedFrequency(LoadOfPreset(kSonarFeatures)) : k200kHz;
  }

  const tSettingsRecord<tSonarFilters>& RecordOf(int list) const {
    if (list == kLowClarity || list == kLowRejection) return kSonarFilters50kHz;
    return FiltersRecord(showsBoth ? k200kHz : Selected());
  }

  void ShowPresets() {
    const tSonarPresetNames presets = kSonarPresetNames.Load();
    const int preset = kSonarPreset.Load().index;
    auto& list = Control<tDropDownList>(kPreset);
    if (!list.IsEditing()) {
      list.Clear();
      for (const tString& name : presets.names) list.AddItem(name);
      list.SetSelection(preset);
    }
    Control<tNameEntry>(kName).SetText(presets.names[preset]);
  }

  void ShowSettings() {
    const tSonarSettings now = tSonarSettings::Load();
    Control<tRadioButton>(kLow).SetSelected(Selected() == k50kHz);
    Control<tRadioButton>(kHigh).SetSelected(Selected() == k200kHz);
    for (const auto& [control, level] : kLevelLists) {
      Control<tDropDownList>(control).SetSelection(LoadOfPreset(RecordOf(control)).*level);
    }
    Control<tDropDownList>(kMode).SetSelection(
        static_cast<int>(std::ranges::find(modes, now.chartModes.modes[kind]) - modes.begin()));
    Check(kManual, !now.features.automaticChart);
    Check(kFishSymbols, now.features.fishSymbols);
    Check(kFishDepths, now.features.fishDepths);
    Check(kAutoRange, now.range.autoRange);
    Check(kAutoSensitivity, now.filters[k200kHz].autoSensitivity);
    const tSonarChartDataShown shown = kSonarChartDataShown.Load();
    for (const auto& [control, isShown] : kBarBoxes) Check(control, shown.*isShown);
  }

  void TakePreset() {
    ShowPresets();
    ShowSettings();
    Shell().NotifyDisplaySettingsChanged();
  }

  void TakeFrequency() {
    const bool isLow = Control<tRadioButton>(kLow).IsSelected();
    ChangeOfPreset(kSonarFeatures, [&](auto& features) { features.shows50kHz = isLow; });
    Shell().NotifyDisplaySettingsChanged();
  }

  /** Each of these needs those before it: one that goes on takes them along, one that goes off all
   *  that follow. */
  void TakeAutomatics(int id) {
    tSonarFeatures features = LoadOfPreset(kSonarFeatures);
    tSonarRange range = LoadOfPreset(kSonarRange);
    const std::pair<int, bool&> ladder[] = {{kManual, features.automaticChart},
                                            {kAutoRange, range.autoRange},
                                            {kFishSymbols, features.fishSymbols},
                                            {kFishDepths, features.fishDepths}};
    const bool on = IsChecked(id) != (id == kManual);
    bool isPast = false;
    for (const auto& [control, setting] : ladder) {
      if (control == id || on != isPast) setting = on;
      isPast |= control == id;
    }
    SaveOfPreset(kSonarFeatures, features);
    SaveOfPreset(kSonarRange, range);
  }

  void TakeFilters(int id) {
    if (id == kAutoSensitivity) return SetAutoSensitivity(IsChecked(id));
    const auto level = std::ranges::find(kLevelLists, id, &tLevelList::control)->level;
    ChangeOfPreset(RecordOf(id), [&](tSonarFilters& filters) { filters.*level = Selection(id); });
  }

  void TakeBars() {
    tSonarChartDataShown shown = kSonarChartDataShown.Load();
    for (const auto& [control, isShown] : kBarBoxes) shown.*isShown = IsChecked(control);
    kSonarChartDataShown.Save(shown);
  }

  void TakeEntries() override { CommitPreset(); }

  const bool isDualModel = GetModelSonarOption() == tSonarOption::DualFrequency;
  const bool showsBoth = AreBothFrequenciesShown();
  const tDisplayKind kind = GetDisplayKind();
  std::vector<tChartMode> modes;  // as listed
};

}  // namespace

void AddSonarFeaturesDialog() { AddWindow<tSonarFeaturesDialog>(kSonarFeaturesDialog); }
