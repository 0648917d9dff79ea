#include "core/text/number_text.h"
#include "radar/dialogs/radar_dialog.h"
#include "radar/picture/readouts.h"
#include "radar/radar_manager.h"
#include "ui/toolkit/list_box.h"
#include "ui/toolkit/window_factory.h"

namespace {

/** Nothing but a list, whose rows apply as the selection moves over them. */
class tListDialog : public tRadarDialog {
 public:
  tListDialog(const tWindowOrder& order, tSize size, const char* title)
      : tRadarDialog(order, AtLeftEdge(size)), name(title) {}

  void BuildControls() override {
    const tControlPlace list{25, 3, static_cast<std::int16_t>(Place().Width() - 28),
                             static_cast<std::int16_t>(Place().Height() - 6)};
    const tControlTemplate controls[] = {
        {tControlKind::ListBox, kList, list},
        {tControlKind::Title, kTitle, {}, name, "", {}, kTitleAlongLeftEdge},
    };
    CreateControls(controls);
    List().SetRowHeight(21);  // all without scrolling
  }

  void OnControlChanged(int) override {
    const int row = List().Selection();
    if (row >= 0 && List().IsItemEnabled(row)) Choose(row);
  }

 protected:
  virtual void Choose(int row) = 0;

  void AddRow(const tString& text, bool isCurrent, bool isEnabled = true) {
    const int row = List().AddItem(text, 1, false, isEnabled);
    if (isCurrent) List().SetSelection(row);
  }

 private:
  enum { kList, kTitle };
  tListBox& List() const { return Control<tListBox>(kList); }

  const char* const name;
};

class tRadarRangeDialog : public tListDialog {
 public:
  explicit tRadarRangeDialog(const tWindowOrder& order)
      : tListDialog(order, {130, 360}, "Radar Range") {}

  void Open() override {
    const tScannerModel model = Radar().Status().model;
    const float current = kRadarRange.Load().nauticalMiles;
    for (const float nm : kRadarRanges) {
      AddRow(FormatRange(nm) + " nm", nm == current, model.NearestRange(nm) == nm);
    }
  }

 private:
  void Choose(int row) override {
    ChangeRadarSetting(kRadarRange, [&](auto& range) { range.nauticalMiles = kRadarRanges[row]; });
  }
  void TakeEntries() override { kRadarRange.Commit(); }
};

class tEchoTrailDialog : public tListDialog {
 public:
  explicit tEchoTrailDialog(const tWindowOrder& order)
      : tListDialog(order, {162, 163}, "Echo Trail Interval") {}

  void Open() override {
    if (!Radar().Status().model.hasTrails) return TellThatNoRadarIsFound();
    const int current = kRadarInstallation.Load().trailSeconds;
    for (const int seconds : kRadarTrailSeconds) AddRow(Name(seconds), seconds == current);
  }

 private:
  static tString Name(int seconds) {
    if (seconds <= 0) return seconds == 0 ? "Off" : "Continuous";
    return seconds <= 60 ? IntText(seconds) + " s" : IntText(seconds / 60) + " min";
  }

  void Choose(int row) override {
    ChangeRadarSetting(kRadarInstallation, [&](tRadarInstallation& installation) {
      installation.trailSeconds = kRadarTrailSeconds[row];
    });
  }
  void TakeEntries() override { kRadarInstallation.Commit(); }
};

}  // namespace

void AddRadarListDialogs() {
  AddWindow<tRadarRangeDialog>(kRadarRangeDialog);
  AddWindow<tEchoTrailDialog>(kEchoTrailDialog);
}
