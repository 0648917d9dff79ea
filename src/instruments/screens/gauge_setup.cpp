#include "instruments/screens/gauge_setup.h"

#include "core/text/translate.h"
#include "instruments/overlays/overlay_painter.h"
#include "instruments/screens/gauge_page.h"
#include "n2k/data/catalogue.h"
#include "n2k/data/data_names.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/tabbed_page.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;

enum { kRestore, kPages, kPreviewGroup, kTitle };
constexpr tControlTemplate kControls[] = {
    {GroupBox, kPages, {231, 27, 241, 346}},
    {PushButton, kRestore, {9, 330, 218, 39}, "Restore Defaults", "", {.right = kPages}},
    {GroupBox, kPreviewGroup, {9, 30, 216, 294}, "Gauge Preview"},
    {Title, kTitle, {}, "Gauge Setup"},
};
constexpr tScreenPoint kPreviewMiddle{117, 186};
constexpr int kPreviewSide = 204;

class tGaugeSetupScreen : public tTabbedPage {
 public:
  tGaugeSetupScreen(const tRef<tWindow>& opener, const tOverlay& overlay,
                    std::function<void(const tOverlay&)> onChange)
      : tTabbedPage(opener, kGaugeSetupDialog, tSize{480, 381}),
        overlay(overlay),
        onChange(std::move(onChange)) {
    events = {kBlinkEvent, kFrameEvent};
  }

  void BuildControls() override {
    CreateControls(kControls);
    SetTitle(Tr("%s: %s", {GetTitle(), GetDataDisplayName(GetDataValue(overlay.source))}));
    SetArea(kPages);
    const tGaugePage::tWork work{tRef<tWindow>(this), overlay, [this] {
                                   onChange(overlay);
                                   Refresh();
                                 }};
    AddPage(MakeThemesPage(work));
    if (!overlay.dial.HasFixedScale()) {
      AddPage(MakeMinMaxPage(work));
      AddPage(MakeThresholdsPage(work));
    }
    AddPage(MakeTextPage(work));
    SetFocus(kPages);
  }

  void OnControlActivated(int) override {
    AskFirst(*this,
             Tr("Are you sure you want to replace the current configuration with the default?"),
             [this] { Reset(); });
  }

  void Draw() override {
    tTabbedPage::Draw();
    DrawPreview();
  }

 private:
  void Reset() {
    overlay.ResetDial();
    if (overlay.size == tOverlaySize::Custom) overlay.size = tOverlaySize::Small;
    overlay.width = overlay.height = 0;  // the size class decides, and a slider stands upright
    onChange(overlay);
    Refresh();
  }

  /** As large as there is room, in the box's own proportions. */
  void DrawPreview() {
    const tSize size = overlay.GaugeSize();
    const int longer = std::max(size.width, size.height);
    tOverlay preview = overlay;
    preview.face = previewFace;
    preview.flags = (overlay.flags | tOverlay::kFixedSize) &
                    ~(tOverlay::kAnchorRight | tOverlay::kAnchorBottom);
    preview.width = size.width * kPreviewSide / longer;
    preview.height = size.height * kPreviewSide / longer;
    preview.shiftX = preview.shiftY = 0;
    preview.x = Place().left + kPreviewMiddle.x - preview.width / 2;
    preview.y = Place().top + kPreviewMiddle.y - preview.height / 2;
    painter.Measure(preview, true);
    previewFace = preview.face;

    Canvas().PushState();
    Canvas().SetClipRect(Control(kPreviewGroup).GetRect().Shrunk(2));
    painter.Draw(Canvas(), preview);
    Canvas().PopState();
  }

  tOverlay overlay;
  const std::function<void(const tOverlay&)> onChange;
  tOverlayPainter painter;
  std::shared_ptr<tOverlayFace> previewFace;
};

}  // namespace

void OpenGaugeSetup(const tRef<tWindow>& opener, const tOverlay& overlay,
                    std::function<void(const tOverlay&)> onChange) {
  OpenPopup<tGaugeSetupScreen>(opener, overlay, std::move(onChange));
}
