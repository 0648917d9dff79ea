#include "dialogs/nav/waypoints/new_waypoint_screen.h"

#include "dialogs/nav/common/new_waypoint.h"
#include "dialogs/nav/map_dialogs.h"
#include "dialogs/nav/waypoints/average_waypoint_screen.h"
#include "dialogs/nav/waypoints/edit_waypoint_screen.h"
#include "dialogs/nav/waypoints/project_waypoint_screen.h"
#include "map/plotter/shown_map.h"
#include "ui/toolkit/radio_button.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;
enum { kCreate, kCurrent, kCursor, kEntered, kAverage, kProjected, kTitle, kFrame };

// clang-format off
constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "New Waypoint"},
    {PushButton, kCreate, {304, 40, 105, 33}, "Create", "Create the new waypoint.",
     {kCreate, kCursor, kCurrent, kCreate}},
    {GroupBox, kFrame, {16, 32, 273, 201}, "Create Waypoint From"},
    {RadioButton, kCurrent, {40, 64, 233, 25}, "Current Position",
     "Create a new waypoint at the current position.", {kCurrent, kCursor, kCurrent, kCreate}},
    {RadioButton, kCursor, {40, 96, 233, 25}, "Cursor Position",
     "Create a new waypoint at the map cursor position.", {kCurrent, kEntered, kCursor, kCreate}},
    {RadioButton, kEntered, {40, 128, 233, 25}, "Entered Position",
     "Enter a position for the new waypoint.", {kCursor, kAverage, kEntered, kCreate}},
    {RadioButton, kAverage, {40, 160, 233, 25}, "Average Position",
     "Average the current position over a period of time to create a new waypoint.",
     {kEntered, kProjected, kAverage, kCreate}},
    {RadioButton, kProjected, {40, 192, 233, 25}, "Projected Position",
     "Create a new waypoint at some distance and bearing from another waypoint.",
     {kAverage, kProjected, kProjected, kCreate}},
};
// clang-format on

/** Offered first the next time. Only the shell's task comes here. */
int gLastSource = kCurrent;

class tNewWaypointScreen : public tWindow {
 public:
  explicit tNewWaypointScreen(const tWindowOrder& order)
      : tWindow(order, tSize{433, 249}), request(SubjectOf<tPickerRequest>(order)) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    Control(kProjected).SetEnabled(request.projectionAllowed);
    Control(kCursor).SetEnabled(ShownMap().cursorShown);
    if (!Control(gLastSource).IsEnabled()) gLastSource = kCurrent;
    Control<tRadioButton>(gLastSource).SetSelected(true);
  }

  void OnControlActivated(int id) override {
    if (id != kCreate) return;
    for (int source = kCurrent; source <= kProjected; ++source) {
      if (Control<tRadioButton>(source).IsSelected()) gLastSource = source;
    }
    Close();
    if (Parent() && Parent()->Key() == kFindCategoryDialog) Parent()->Close();
    Create(gLastSource);
  }

 private:
  void Create(int source) {
    switch (source) {
      case kCursor:
        return EditNewWaypoint(*this, NewWaypoint(ShownMap().cursor), request.choice);
      case kEntered:
        return EditNewWaypoint(*this, std::nullopt, request.choice);
      case kAverage:
        return AverageWaypoint(*this, request.choice);
      case kProjected:
        return ProjectWaypoint(*this, request.choice);
      default:
        if (const auto here = WaypointAtBoat(*this)) EditNewWaypoint(*this, here, request.choice);
    }
  }

  const tPickerRequest request;
};

}  // namespace

void AddNewWaypointScreen() { AddWindow<tNewWaypointScreen>(kNewWaypointDialog); }
