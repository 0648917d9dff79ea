#include "ui/toolkit/message_box.h"

#include <algorithm>
#include <utility>

#include "graphics/graphics.h"
#include "graphics/icon_set.h"
#include "storage/flash_proxy.h"
#include "ui/toolkit/menu_item_names.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/popup_look.h"
#include "ui/toolkit/push_button.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_names.h"

namespace {

constexpr int kFont = 12;
constexpr int kLongestLine = 400;
constexpr int kTitleHeight = 21;
constexpr int kMargin = 16;
constexpr int kIconSide = 43;
constexpr int kButtonHeight = 33;
constexpr int kNarrowestButton = 100;
constexpr int kButtonGap = 12;
constexpr tSize kScreen{800, 600};

int ButtonWidth(const tNotice& notice) {
  int width = kNarrowestButton;
  for (const tString& label : notice.buttons) {
    width = std::max(width, tGraphics::GetTextExtent(kFont, label).width + 24);
  }
  return width;
}

int ButtonCount(const tNotice& notice) {
  return static_cast<int>(std::count_if(notice.buttons.begin(), notice.buttons.end(),
                                        [](const tString& label) { return !label.IsEmpty(); }));
}

}  // namespace

tMessageBox::tMessageBox(const tRef<tWindow>& owner, const tNotice& notice)
    : tWindow(owner, kKey, tSize{}), notice(notice), card(CardInDrive()) {
  if (notice.drive) events = {kVolumesEvent};
  LayOut();
}

tMessageBox::tMessageBox(const tWindowOrder& order, const tNotice& notice)
    : tWindow(order, tSize{}), notice(notice), card(CardInDrive()) {
  LayOut();
}

void tMessageBox::LayOut() {
  SetTitle(notice.title);
  tSize textSize;
  tGraphics::WrapText(kFont, notice.text, kLongestLine, text, textSize);

  const bool hasIcon = notice.icon != tIconSet::kNoIcon;
  const int iconWidth = hasIcon ? kIconSide + kMargin : 0;
  const int count = ButtonCount(notice);
  const int buttonsWidth = count * (ButtonWidth(notice) + kButtonGap) - kButtonGap;
  const int titleWidth = tGraphics::GetTextExtent(kFont, notice.title).width;
  const int inner = std::max({iconWidth + textSize.width, buttonsWidth, titleWidth, 180});
  const int textHeight = std::max(textSize.height, hasIcon ? kIconSide : 0);
  const int buttonsHeight = count > 0 ? kButtonHeight + kMargin : 0;
  const tSize size{
      std::min(inner + 2 * kMargin, kScreen.width),
      std::min(kTitleHeight + textHeight + 2 * kMargin + buttonsHeight, kScreen.height)};
  SetPlace(tRect::At({(kScreen.width - size.width) / 2, (kScreen.height - size.height) / 2}, size));
  textPlace = tRect::At({Place().left + kMargin + iconWidth, Place().top + kTitleHeight + kMargin},
                        {size.width - 2 * kMargin - iconWidth, textHeight});
}

bool tMessageBox::HasButtons() const { return ButtonCount(notice) > 0; }

void tMessageBox::BuildControls() {
  const int count = ButtonCount(notice);
  const int room = (Place().Width() - 2 * kMargin + kButtonGap) / std::max(count, 1) - kButtonGap;
  const int width = std::min(ButtonWidth(notice), room);
  int x = (Place().left + Place().right + 1 - count * (width + kButtonGap) + kButtonGap) / 2;
  for (int i = 0; i < tNotice::kButtons; ++i) {
    if (notice.buttons[i].IsEmpty()) continue;
    const tRect at =
        tRect::At({x, Place().bottom - kMargin - kButtonHeight + 2}, {width, kButtonHeight});
    const int answer = AddControl(MakeRef<tPushButton>(at), i + 1);
    Control(answer).SetLabel(notice.buttons[i]);
    x += width + kButtonGap;
  }
}

void tMessageBox::Open() {
  if (FindControl(notice.standard)) SetFocus(notice.standard);
  if (notice.closeAfterMs > 0) StartTimer(notice.closeAfterMs);
}

void tMessageBox::Draw() {
  const bool wasInSight = std::exchange(isInSight, IsInFront());
  if (IsPassing() && isInSight != wasInSight) StartTimer(isInSight ? notice.closeAfterMs : 0);
  tWindow::Draw();
  const int middle = (textPlace.top + textPlace.bottom) / 2;
  if (notice.icon != tIconSet::kNoIcon) {
    const tSize icon = tGraphics::GetIconSize(0, notice.icon);
    Canvas().DrawIcon(Place().left + kMargin + (kIconSide - icon.width) / 2,
                      middle - icon.height / 2, notice.icon);
  }
  Canvas().SelectFont(kFont);
  Canvas().DrawText(textPlace.left, middle, text, kTextMiddle | TextFlagsOnPopup());
}

void tMessageBox::HandleKey(int code) {
  if (code < kUpKey || code >= kPwrKey || HasButtons()) return tWindow::HandleKey(code);
  if (UnlocksSystemInfo(code)) return;
  // A notice goes with any key, as it comes up: what lies under the box shall not get half a key.
  if (code % 2 != 0) {
    keyWentDown = true;
  } else if (keyWentDown) {
    Leave();
  }
}

bool tMessageBox::UnlocksSystemInfo(int code) {
  if (!Parent() || Parent()->Key().id != kSoftwareInformationItem) return false;
  if (code < kZoomInKey || code > KeyUp(kZoomOutKey)) return false;
  if (code % 2 != 0) return true;
  if (unlock.IsCompletedBy(code - 1)) Shell().OpenWindow(kSystemInfoDialog);
  return true;
}

void tMessageBox::OnExit(bool pressed) {
  if (!pressed) Leave();
}

void tMessageBox::OnTimer(int event) {
  if (event == kTimerEvent) Leave();
  if (event == kVolumesEvent && CardInDrive() != card) Discard();
}

std::int32_t tMessageBox::CardInDrive() const {
  return notice.drive ? tFlashProxy().GetVolumeInfo(*notice.drive).mediumId : 0;
}

void tMessageBox::Leave() {
  if (notice.reportsExit) return Answer(0);
  Close();
}

void tMessageBox::Answer(int answer) {
  if (answered) return;
  answered = true;
  Close();
  if (CardInDrive() != card) return;
  if (notice.onAnswer) {
    notice.onAnswer(answer);
  } else if (Parent()) {
    Parent()->OnMessageBoxResult(answer);
  }
}

tRef<tMessageBox> ShowNotice(const tRef<tWindow>& owner, const tNotice& notice) {
  return OpenPopup<tMessageBox>(owner, notice);
}
