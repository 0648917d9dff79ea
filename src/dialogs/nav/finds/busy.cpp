#include "dialogs/nav/finds/busy.h"

#include "core/text/translate.h"

void tBusyBox::Show(tWindow& owner, const tString& text, std::function<void()> onLeft) {
  Close();
  const bool reportsExit = static_cast<bool>(onLeft);
  box = ShowNotice(tRef<tWindow>(&owner),
                   {.title = Tr("Working...", owner.Language()),
                    .text = text,
                    .icon = kNoticeIcon,
                    .reportsExit = reportsExit,
                    .onAnswer = [onLeft = std::move(onLeft)](int) { onLeft(); }});
}

void tBusyBox::Close() {
  if (box) box->Close();
  box = nullptr;
}

void DrawBusyMark(const tWindow& window) {
  constexpr int kFont = 12, kMargin = 3;
  tCanvas& canvas = window.Canvas();
  canvas.SetClipRect(window.Place());
  canvas.SelectFont(kFont);
  canvas.DrawText(window.Place().left + kMargin, window.Place().bottom - kMargin, "(Busy)",
                  kTextBottom | kTextOutlined);
}
