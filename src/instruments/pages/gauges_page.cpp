#include "instruments/pages/gauges_page.h"

#include "core/text/translate.h"
#include "graphics/display.h"
#include "graphics/skin_image.h"
#include "instruments/gauges/card_roots.h"
#include "instruments/overlays/data_boxes.h"
#include "ui/toolkit/window_factory.h"

namespace {

class tGaugesPage : public tWindow {
 public:
  explicit tGaugesPage(const tWindowOrder& order) : tWindow(order) {
    events = {kBlinkEvent, kFrameEvent, kVolumesEvent};
  }

  void Open() override {
    SetTitle(Tr("Custom Gauges"));
    LoadBackdrop();
  }

  void OnDataChanged() override { boxes.Reload(); }
  void BuildPageMenu() override { boxes.AddToPageMenu(200); }
  void OnTimer(int event) override {
    if (event == kVolumesEvent && !backdrop.EnsureLoaded()) LoadBackdrop();
    // Needles move with every picture that the unit has time for.
    if (boxes.HasGauges()) RequestRedraw();
  }

  void Draw() override {
    Paint();
    DrawBackdrop();
    boxes.Draw(Content());
  }

 private:
  void LoadBackdrop() {
    backdrop.keyed = false;
    for (const std::string& root : CardRoots()) {
      for (const char* name : {"Gauge_Backdrop.jpg", "Gauge_Backdrop.gif"}) {
        if (backdrop.Load(name, root + "Skins\\Gauges\\")) return;
      }
    }
  }

  /** It lies behind the whole page, of which frame and title stay. At night it would dazzle. */
  void DrawBackdrop() {
    const tPixmap picture = backdrop.Picture();
    if (!picture || tDisplay::IsNight()) return;
    const tRect& place = Place();
    Canvas().SetClipRect(Content());
    if (picture.Size() == tSize{place.Width(), place.Height()}) {
      backdrop.Draw(Canvas(), place.left, place.top);
    } else {
      Canvas().DrawPixmapScaled(place, tRect::At({0, 0}, picture.Size()), picture);
    }
    Canvas().SetClipRect(place);
  }

  tSkinImage backdrop;
  tDataBoxes boxes{*this};
};

}  // namespace

void AddGaugesPage() { AddWindow<tGaugesPage>(kGaugesPage); }
