#include "kernel/host/frame_buffer.h"
#include "radar/dialogs/radar_dialog.h"
#include "radar/held_key.h"
#include "radar/radar_manager.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/window_factory.h"

namespace {

using enum tControlKind;
enum { kUpIcon = 20, kDownIcon, kRightIcon, kLeftIcon };

/** Shows angles in the top right corner while the arrows change them. */
class tAngleDialog : public tRadarDialog {
 public:
  tAngleDialog(const tWindowOrder& order, int width)
      : tRadarDialog(order, tRect::At({kScreenWidth - width, 0}, {width, 62})) {
    hasTitleBar = false;
  }

  void RegisterKeyRepeat() override { RepeatArrowsQuickly(*this); }
  void OnEnt(bool pressed) override {
    if (!pressed) Close();
  }

 protected:
  void CreateAngles(std::span<const tControlTemplate> controls) {
    CreateControls(controls);
    for (const tControlTemplate& control : controls) {
      Angle(control.id).SetFormat(0, 360);
      Angle(control.id).SetFocusable(false);
    }
  }

  tNumberEntry& Angle(int id) const { return Control<tNumberEntry>(id); }

  void Adjust(tHeldKey& key, bool pressed, const auto& change) {
    if (!pressed) return key.Release();
    ChangeRadarSetting(kRadarInstallation, change);
    key.Repeat();
    OnDataChanged();
    RequestRedraw();
  }

  void DrawKey(int x, int y, int icon) {
    Canvas().SetClipRect(Place());
    Canvas().SelectIconSet(0);
    Canvas().DrawIcon(Place().left + x, Place().top + y, icon);
  }

  tHeldKey across, upright;

 private:
  void TakeEntries() override { kRadarInstallation.Commit(); }
};

/** Its edges are stored as they come out, also below 0 and above 360: they tell its width. */
struct tZone {
  explicit tZone(const tRadarInstallation& stored)
      : middle((stored.silentFrom + stored.silentTo) >> 1),
        width(std::abs(stored.silentTo - stored.silentFrom)) {}

  void StoreIn(tRadarInstallation& stored) const {
    stored.silentFrom = middle - width / 2;
    stored.silentTo = middle + width / 2;
  }

  int middle, width;
};

class tTransmitOffZoneDialog : public tAngleDialog {
 public:
  explicit tTransmitOffZoneDialog(const tWindowOrder& order) : tAngleDialog(order, 195) {}

  void BuildControls() override {
    static constexpr tControlTemplate kControls[] = {
        {NumberEntry, kMiddle, {4, 4, 65, 53}, "Offset"},
        {NumberEntry, kWidth, {104, 4, 65, 53}, "Width"},
    };
    CreateAngles(kControls);
  }

  void Open() override {
    if (!Radar().Status().model.hasTransmitOffZone) return TellThatNoRadarIsFound();
    WarnFirst("Warning:  Adjust Transmit Off Zone",
              "Please consult owner's manual for instructions on setting the transmit off zone.");
  }

  void OnDataChanged() override {
    const tZone zone(kRadarInstallation.Load());
    Angle(kMiddle).SetValue(FoldedDegrees(zone.middle));
    Angle(kWidth).SetValue(zone.width);
    if (zone.width > 0) return;
    for (const int id : {kMiddle, kWidth}) Angle(id).ShowInstead("Off");
  }

  void OnUp(bool pressed) override { Widen(1, pressed); }
  void OnDown(bool pressed) override { Widen(-1, pressed); }
  void OnLeft(bool pressed) override { Turn(-1, pressed); }
  void OnRight(bool pressed) override { Turn(1, pressed); }

  void Draw() override {
    tWindow::Draw();
    DrawKey(73, 34, kLeftIcon);
    DrawKey(85, 34, kRightIcon);
    DrawKey(177, 31, kUpIcon);
    DrawKey(177, 42, kDownIcon);
  }

 private:
  enum { kMiddle, kWidth };

  void Widen(int sign, bool pressed) {
    Adjust(upright, pressed, [&](tRadarInstallation& stored) {
      const int step = upright.Step() == 1 ? 2 : 4;
      tZone zone(stored);
      zone.width = std::clamp(zone.width + sign * step, 0, 360 - step);
      zone.StoreIn(stored);
    });
  }

  void Turn(int sign, bool pressed) {
    Adjust(across, pressed, [&](tRadarInstallation& stored) {
      tZone zone(stored);
      zone.middle = FoldedDegrees(zone.middle + sign * across.Step());
      zone.StoreIn(stored);
    });
  }
};

class tAntennaParkDialog : public tAngleDialog {
 public:
  explicit tAntennaParkDialog(const tWindowOrder& order) : tAngleDialog(order, 149) {}

  void BuildControls() override {
    static constexpr tControlTemplate kControls[] = {
        {NumberEntry, kPark, {4, 4, 121, 53}, "Park Adjust"}};
    CreateAngles(kControls);
  }

  void OnDataChanged() override {
    Angle(kPark).SetValue(FoldedDegrees(kRadarInstallation.Load().parkedAt));
  }

  void OnUp(bool pressed) override { Turn(1, pressed); }
  void OnDown(bool pressed) override { Turn(-1, pressed); }

  void Draw() override {
    tWindow::Draw();
    DrawKey(130, 31, kUpIcon);
    DrawKey(130, 42, kDownIcon);
  }

 private:
  enum { kPark };

  void Turn(int sign, bool pressed) {
    Adjust(upright, pressed, [&](tRadarInstallation& stored) {
      stored.parkedAt = FoldedDegrees(stored.parkedAt + sign * upright.Step());
    });
  }
};

/** All scanners so far tune themselves, so Radar Setup never offers it and its button does nothing. */
class tRadarTuneDialog : public tRadarDialog {
 public:
  explicit tRadarTuneDialog(const tWindowOrder& order)
      : tRadarDialog(order, AtLeftEdge({190, 140})) {}

  void BuildControls() override {
    static constexpr tControlTemplate kControls[] = {{PushButton, 0, {44, 56, 101, 45}, "Button"},
                                                     {Title, 1, {}, "Adjust Tune"}};
    CreateControls(kControls);
  }

  void Open() override {
    WarnFirst("Warning:  Adjust Tune",
              "Improper adjustment will cause your radar to function poorly.  It is recommended "
              "that only a trained radar technician adjust this setting.  Please consult owner's "
              "manual for instructions.");
  }
};

}  // namespace

void AddRadarInstallationDialogs() {
  AddWindow<tTransmitOffZoneDialog>(kTransmitOffZoneDialog);
  AddWindow<tAntennaParkDialog>(kAntennaParkDialog);
  AddWindow<tRadarTuneDialog>(kRadarTuneDialog);
}
