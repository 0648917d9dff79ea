#include <algorithm>

#include "dialogs/setup/gps/gps_dialogs.h"
#include "dialogs/setup/gps/shown_motion.h"
#include "nav/gps/gps.h"
#include "nav/navigation/navigation.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_factory.h"

namespace {

enum { kTrack, kSpeed };
constexpr tControlTemplate kControls[] = {
    {tControlKind::NumberEntry, kTrack, {3, 2, 65, 53}, "Track##short"},
    {tControlKind::NumberEntry, kSpeed, {107, 2, 65, 53}, "Speed"},
};
constexpr tRect kPlace = tRect::At({800 - 195, 0}, {195, 58});

constexpr struct {
  int icon, x, y;
} kArrows[] = {{23, 73, 34}, {22, 85, 34}, {20, 177, 31}, {21, 177, 42}};

/** The longer an arrow is held, the larger its steps: five of each. */
struct tSteps {
  int sizes[3];
  int taken = 0;

  int Next() { return sizes[std::min(taken++ / 5, 2)]; }
};

class tSteeringOverlay : public tWindow {
 public:
  explicit tSteeringOverlay(const tWindowOrder& order) : tWindow(order, kPlace) {
    hasTitleBar = false;
    events = {kNavigationEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    for (const int id : {kTrack, kSpeed}) {
      Control<tNumberEntry>(id).SetFormat(0, tShownMotion::kFastest);
      Control(id).SetFocusable(false);
    }
  }

  void OnDataChanged() override {
    motion = {};
    ShowMotion(kGpsSimulator.Load());
  }

  /** The arrows are the page's again as soon as there is nothing to steer. */
  void OnTimer(int) override {
    if (!IsSteering()) Close();
  }

  void OnUp(bool pressed) override { Throttle(1, pressed); }
  void OnDown(bool pressed) override { Throttle(-1, pressed); }
  void OnRight(bool pressed) override { Turn(1, pressed); }
  void OnLeft(bool pressed) override { Turn(-1, pressed); }

  void Draw() override {
    tWindow::Draw();
    Canvas().SetClipRect(Place());
    Canvas().SelectIconSet(0);
    for (const auto& [icon, x, y] : kArrows) {
      Canvas().DrawIcon(Place().left + x, Place().top + y, icon);
    }
  }

 private:
  static bool IsSteering() { return GPS().Mover() == tBoatMover::User; }

  /** To the next multiple of the step. */
  void Throttle(int direction, bool pressed) {
    if (!pressed) return void(throttle.taken = 0);
    if (!IsSteering()) return Close();
    tGpsSimulator boat = kGpsSimulator.Load();
    const int step = throttle.Next(), speed = motion.Speed(boat);
    const int steps = direction > 0 ? speed / step + 1 : (speed + step - 1) / step - 1;
    motion.SetSpeed(boat, steps * step);
    Sail(boat);
  }

  void Turn(int direction, bool pressed) {
    if (!pressed) return void(wheel.taken = 0);
    if (!IsSteering()) return Close();
    tGpsSimulator boat = kGpsSimulator.Load();
    motion.SetTrack(boat, motion.Track(boat) + direction * wheel.Next());
    Navigation().SetLegSequencing(false);  // also of a destination that was set meanwhile
    Sail(boat);
  }

  void Sail(const tGpsSimulator& boat) {
    kGpsSimulator.Save(boat);
    ShowMotion(boat);
    RequestRedraw();
  }

  void ShowMotion(const tGpsSimulator& boat) {
    Control<tNumberEntry>(kTrack).SetValue(motion.Track(boat));
    Control<tNumberEntry>(kSpeed).SetValue(motion.Speed(boat));
  }

  tShownMotion motion;
  tSteps throttle{{1, 10, 50}};
  tSteps wheel{{1, 2, 5}};
};

}  // namespace

void AddSteeringOverlay() { AddWindow<tSteeringOverlay>(kSimulatorSteering); }
