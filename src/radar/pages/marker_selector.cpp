#include "core/text/number_text.h"
#include "radar/dialogs/radar_dialog.h"
#include "radar/pages/radar_page.h"
#include "radar/radar_manager.h"
#include "radar/radar_page_mode.h"
#include "ui/toolkit/list_box.h"
#include "ui/toolkit/window_factory.h"

namespace {

enum { kList, kTitle };
constexpr tControlTemplate kControls[] = {
    {tControlKind::ListBox, kList, {8, 32, 159, 82}},
    {tControlKind::Title, kTitle, {}, "Select EBL and VRM"},
};

class tEblVrmSelector : public tRadarDialog {
 public:
  explicit tEblVrmSelector(const tWindowOrder& order)
      : tRadarDialog(order, AtLeftEdge({174, 123})) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    for (int i = 1; i <= kRadarMarkers; ++i) List().AddItem(tString("EBL/VRM: ") + IntText(i));
    List().SetSelection(Radar().Look().selectedMarker);
  }

  void OnEnt(bool pressed) override {
    if (pressed) return;
    const int chosen = std::max(List().Selection(), 0);
    Radar().SelectMarker(chosen);
    const auto show = [&](tRadarMarkers& all) { all.markers[chosen].isShown = true; };
    ChangeRadarSetting(kRadarEbls, show);
    ChangeRadarSetting(kRadarVrms, show);
    Close();
  }

  void OnExit(bool pressed) override {
    if (pressed) return;
    EndEblVrmMode();
    Close();
  }

 private:
  tListBox& List() const { return Control<tListBox>(kList); }
};

}  // namespace

void AddMarkerSelector() { AddWindow<tEblVrmSelector>(kEblVrmSelectorDialog); }
