#include <algorithm>

#include "core/text/translate.h"
#include "dialogs/nav/common/category_choice.h"
#include "dialogs/nav/common/position_entries.h"
#include "dialogs/setup/position/position_dialogs.h"
#include "dialogs/setup/settings_dialog.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_factory.h"

namespace {

using enum tControlKind;

enum { kScale, kPickOrigin, kLine1, kLine2, kLine3, kHemisphere, kTitle, kOneTo, kOriginBox };
constexpr const char* kOriginHelp =
    "Sets the point to measure from when reading map fix coordinates.";
// clang-format off
constexpr tControlTemplate kControls[] = {
    {Label, kOneTo, {20, 91, 25, 25}, "1:", "", {}, 2},
    {NumberEntry, kScale, {48, 64, 241, 57}, "Map Scale",
     "Sets the scale of the map being used with map fix."},
    {PushButton, kPickOrigin, {24, 152, 265, 33}, "Select Origin Waypoint",
     "Sets the waypoint to measure from when reading map fix coordinates."},
    {GroupBox, kOriginBox, {312, 32, 257, 329}, "Origin"},
    {CoordinateEntry, kLine1, {328, 64, 217, 57}, "", kOriginHelp, {}, 0},
    {CoordinateEntry, kLine2, {328, 136, 217, 57}, "", kOriginHelp, {}, 1},
    {CoordinateEntry, kLine3, {328, 208, 217, 57}, "", kOriginHelp, {}, 2},
    {DropDownList, kHemisphere, {328, 280, 217, 57}, "Hemisphere", kOriginHelp},
    {Title, kTitle, {}, "Configure Map Fix"},
};
// clang-format on

class tMapFixScreen : public tSettingsDialog {
 public:
  explicit tMapFixScreen(const tWindowOrder& order)
      : tSettingsDialog(order, {585, 377}, kPositionSettings.number) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    tPositionSettings settings = kPositionSettings.Load();
    formatOnOpen = settings.format;
    // The origin cannot be told by its distance from itself, here or on the screens that find one.
    if (settings.format == tPositionNotation::MapFix) {
      settings.format = tPositionNotation::DegreesMinutes;
      kPositionSettings.Save(settings);
      Shell().NotifyDisplaySettingsChanged();
    }
    Scale().SetFormat(0, 999999);
    Scale().SetValue(settings.mapFix.scale);
    origin.Show(tLatLon(settings.mapFix.origin));
  }

  void OnControlActivated(int id) override {
    if (id != kPickOrigin) return;
    OpenPlacePicker({.requester = tRef<tWindow>(this),
                     .label = Tr("Set As Origin"),
                     .help = Tr("Sets the selected waypoint as the map fix origin."),
                     .onChoosePlace = [this](const tChosenPlace& place) {
                       origin.Show(tLatLon(place.position));
                     }});
  }

  tString Complaint() const override { return origin.Complaint(); }

  void OnHide() override {
    tPositionSettings settings = kPositionSettings.Load();
    if (settings.format == formatOnOpen) return;
    settings.format = formatOnOpen;
    kPositionSettings.Save(settings);
    kPositionSettings.Commit();
    Shell().NotifyDisplaySettingsChanged();
  }

 private:
  tNumberEntry& Scale() const { return Control<tNumberEntry>(kScale); }

  void TakeChoices() override {
    tPositionSettings settings = kPositionSettings.Load();
    settings.format = formatOnOpen;
    settings.mapFix = {tMercatorPoint(*origin.Read()), std::max(Scale().GetValue(), 1)};
    kPositionSettings.Save(settings);
  }

  tPositionEntries origin{*this, {kLine1, kLine2, kLine3}, kHemisphere};
  tPositionNotation formatOnOpen = {};
};

}  // namespace

void AddMapFixScreen() { AddWindow<tMapFixScreen>(kMapFixDialog); }
