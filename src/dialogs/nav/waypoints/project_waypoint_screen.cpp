#include "dialogs/nav/waypoints/project_waypoint_screen.h"

#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "dialogs/nav/common/compass.h"
#include "dialogs/nav/common/new_waypoint.h"
#include "dialogs/nav/common/position_entries.h"
#include "dialogs/nav/waypoints/edit_waypoint_screen.h"
#include "map/plotter/shown_map.h"
#include "nav/present.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;
// clang-format off
enum {
  kProject, kDistance, kBearing, kChoose, kTitle, kDistanceUnit, kBearingUnit,
  kFromFrame, kFrom1, kFrom2, kFrom3, kToFrame, kTo1, kTo2, kTo3
};

constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "Project Waypoint"},
    {PushButton, kProject, {24, 40, 209, 33}, "Project",
     "Projects a new waypoint from the reference waypoint using the distance and bearing.",
     {kProject, kDistance, kProject, kChoose}},
    {NumberEntry, kDistance, {24, 96, 145, 57}, "Distance",
     "Sets the distance away from the reference waypoint.",
     {kProject, kBearing, kDistance, kChoose}},
    {Label, kDistanceUnit, {176, 128, 81, 25}},
    {NumberEntry, kBearing, {24, 168, 145, 57}, "Bearing",
     "Sets the bearing from the reference waypoint.", {kDistance, kBearing, kBearing, kChoose}},
    {Label, kBearingUnit, {176, 200, 81, 25}},
    {PushButton, kChoose, {272, 40, 233, 33}, "Choose Reference",
     "Brings up the waypoint selection window to select the reference waypoint.",
     {kChoose, kDistance, kProject, kChoose}},
    {GroupBox, kFromFrame, {272, 96, 233, 113}, "Reference Position"},
    {Label, kFrom1, {288, 128, 193, 25}, "", "", {}, 0, 29},
    {Label, kFrom2, {288, 152, 193, 25}, "", "", {}, 0, 29},
    {Label, kFrom3, {288, 176, 193, 25}, "", "", {}, 0, 29},
    {GroupBox, kToFrame, {272, 232, 233, 113}, "Projected Position"},
    {Label, kTo1, {288, 264, 193, 25}, "", "", {}, 0, 29},
    {Label, kTo2, {288, 288, 193, 25}, "", "", {}, 0, 29},
    {Label, kTo3, {288, 312, 193, 25}, "", "", {}, 0, 29},
};
// clang-format on

class tProjectWaypointScreen : public tWindow {
 public:
  tProjectWaypointScreen(tWindow& parent, const tCategoryChoice& choice)
      : tWindow(tRef<tWindow>(&parent), kProjectWaypointDialog, tSize{521, 361}), choice(choice) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    Control<tNumberEntry>(kDistance).SetFormat(0, 9999, 2);
    Control<tNumberEntry>(kBearing).SetFormat(0, 399);
    Control(kDistanceUnit).SetLabel(Tr(units.Distance().name));
    Control(kBearingUnit).SetLabel(compass.Name());
    if (ShownMap().cursorShown) {
      reference = tLatLon(ShownMap().cursor);
    } else if (const tGpsFix fix = PresentNow().nav.fix; fix.valid) {
      reference = fix.Position();
    }
  }

  void OnDataChanged() override {
    ShowPositionLines(*this, {kFrom1, kFrom2, kFrom3}, reference);
    ShowPositionLines(*this, {kTo1, kTo2, kTo3}, Projected());
  }

  void OnControlChanged(int) override { OnDataChanged(); }

  void OnControlActivated(int id) override {
    if (id == kChoose) ChooseReference();
    if (id == kProject) Project();
  }

 private:
  std::optional<tLatLon> Projected() {
    if (!reference) return std::nullopt;
    const double bearing = Control<tNumberEntry>(kBearing).GetValue() * kRadiansPerDegree;
    tLatLon projected = *reference;
    projected.Offset(units.Distance().Stored(Control<tNumberEntry>(kDistance).GetFloat()),
                     compass.True(bearing, *reference));
    return projected;
  }

  void ChooseReference() {
    const auto take = [this](const tChosenPlace& place) {
      reference = tLatLon(place.position);
      OnDataChanged();
    };
    OpenPlacePicker({.requester = tRef<tWindow>(this),
                     .label = Tr("Set Reference"),
                     .help = Tr("Selects the reference waypoint for waypoint projection."),
                     .onChoosePlace = take},
                    false);
  }

  void Project() {
    const auto projected = Projected();
    if (!projected) {
      return ShowError(*this, Tr("You have not chosen a waypoint to project from."));
    }
    Close();
    EditNewWaypoint(*this, NewWaypoint(tMercatorPoint(*projected)), choice);
  }

  const tCategoryChoice choice;
  const tUnitSettings units = kUnitSettings.Load();
  tCompass compass;
  std::optional<tLatLon> reference;
};

}  // namespace

void ProjectWaypoint(tWindow& parent, const tCategoryChoice& choice) {
  OpenPopup<tProjectWaypointScreen>(parent, choice);
}
