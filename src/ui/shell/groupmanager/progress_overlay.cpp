#include "ui/shell/groupmanager/progress_overlay.h"

#include "graphics/graphics.h"

namespace {
constexpr int kFont = 9;
constexpr int kMargin = 3;
constexpr tRect kScreen{0, 0, 799, 599};
}  // namespace

void tProgressOverlay::Show(const tString& text, int percent) {
  if (!bar) {
    work = text;
    const tSize size = tGraphics::GetTextExtent(kFont, work);
    box = {kScreen.right - size.width - 2 * kMargin, kScreen.bottom - 2 * size.height - 5,
           kScreen.right, kScreen.bottom};
    const int middle = (box.top + box.bottom) / 2;
    bar = MakeRef<tPercentBar>(
        tRect::At({box.left + kMargin, middle + 1}, {size.width, size.height + 1}));
  }
  if (bar && text == work) bar->SetValue(percent);
}

void tProgressOverlay::Hide(const tString& text) {
  if (!(text == work)) return;
  bar = nullptr;
  work.Clear();
}

void tProgressOverlay::Draw(tCanvas& canvas) {
  if (!bar) return;
  canvas.SetClipRect(kScreen);
  canvas.DrawBox(box, kBoxRaised);
  canvas.SelectFont(kFont);
  canvas.DrawText(box.left + kMargin, box.top + kMargin, work);
  bar->Draw(canvas);
}
