#include "dialogs/setup/map/map_settings_dialogs.h"
#include "map/plotter/shown_map.h"
#include "ui/toolkit/radio_button.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/settings/map_view.h"

namespace {

using enum tControlKind;

/** The buttons in the order of tMapOrientation. */
enum { kNorthUp, kTrackUp, kCourseUp, kTitle };
// clang-format off
constexpr tControlTemplate kControls[] = {
    {RadioButton, kNorthUp, {24, 40, 257, 25}, "North Up",
     "Rotate the map so that north is always toward the top."},
    {RadioButton, kTrackUp, {24, 72, 257, 25}, "Track Up",
     "Rotate the map so that it always matches your current direction of travel."},
    {RadioButton, kCourseUp, {24, 104, 257, 25}, "Course Up",
     "Rotate the map so that it matches your current course line."},
    {Title, kTitle, {}, "Map Orientation"},
};
// clang-format on

/** The map turns while the user moves through the choices. */
class tMapOrientationScreen : public tWindow {
 public:
  explicit tMapOrientationScreen(const tWindowOrder& order) : tWindow(order, tSize{305, 153}) {}

  void BuildControls() override { CreateControls(kControls); }
  void RegisterKeyRepeat() override {}

  void Open() override {
    const int id = static_cast<int>(LoadMapOptions(mapWindow).orientation);
    if (id < kNorthUp || id > kCourseUp) return;
    Control<tRadioButton>(id).SetSelected(true);
    SetFocus(id);
  }

  void OnUp(bool pressed) override {
    tWindow::OnUp(pressed);
    if (pressed) ChooseFocused();
  }
  void OnDown(bool pressed) override {
    tWindow::OnDown(pressed);
    if (pressed) ChooseFocused();
  }

  void OnControlChanged(int id) override {
    if (!Control<tRadioButton>(id).IsSelected()) return;
    for (int window = 0; window < kMapWindows; ++window) {
      if (window != mapWindow && !kChangeBothMaps.Load().on) continue;
      tMapOptions options = LoadMapOptions(window);
      options.orientation = static_cast<tMapOrientation>(id);
      if (id != kTrackUp) options.unused = false;  // goes with Track Up alone
      SaveMapOptions(window, options);
    }
    Shell().NotifyDisplaySettingsChanged();
  }

 private:
  void ChooseFocused() {
    if (Control<tRadioButton>(Focus()).IsSelected()) return;
    OnEnt(true);
    OnEnt(false);
  }

  const int mapWindow = ShownMap().window;
};

}  // namespace

void AddMapOrientationScreen() { AddWindow<tMapOrientationScreen>(kMapOrientationDialog); }
