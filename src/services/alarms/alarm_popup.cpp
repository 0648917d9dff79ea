#include "services/alarms/alarm_popup.h"

#include <algorithm>

#include "core/text/translate.h"
#include "graphics/graphics.h"
#include "services/alarms/alarm_manager.h"
#include "ui/toolkit/message_box.h"
#include "ui/toolkit/popup_look.h"

namespace {

constexpr tSize kScreen{800, 600};
constexpr int kTitleHeight = 19;
constexpr int kFont = 13;
constexpr tSize kTextRoom{357, 581};
constexpr tScreenPoint kIconPlace{12, 31};
constexpr int kTextLeft = 67;
constexpr int kAroundText = 79;
constexpr int kLeastTextHeight = 43;  // the icon's
constexpr int kAroundHeight = 43;
constexpr int kPictureTop = 21;

}  // namespace

tAlarmPopup::tAlarmPopup(const tWindowOrder& order) : tWindow(order, tSize{}) {
  SetTitle(Tr("Alarm"));
}

void tAlarmPopup::Open() {
  const auto shown = AlarmManager().Top();
  if (!shown) return;
  alarm = shown->id;
  picture = shown->picture;
  if (picture.EnsureLoaded()) {
    Centre({picture.Width(), picture.Height() + kPictureTop});
  } else {
    ArrangeText(shown->text);
  }
}

void tAlarmPopup::Centre(tSize size) {
  size = {std::min(size.width, kScreen.width), std::min(size.height, kScreen.height)};
  SetPlace(tRect::At({(kScreen.width - size.width) / 2, (kScreen.height - size.height) / 2}, size));
}

void tAlarmPopup::ArrangeText(const tString& wanted) {
  font = kFont;
  tSize size;
  const bool isWrapped = tGraphics::WrapText(font, wanted, kTextRoom.width, text, size);
  if (isWrapped && size.height > kTextRoom.height) {
    font = tGraphics::FitText(font, wanted, kTextRoom, text, size);
  }
  if (text.IsEmpty()) {
    // A warning is shown, even if it runs out of its box.
    text = wanted;
    size = {kTextRoom.width, tGraphics::GetTextExtent(font, text).height};
  }
  Centre({size.width + kAroundText, std::max(size.height, kLeastTextHeight) + kAroundHeight});
}

void tAlarmPopup::Draw() {
  if (Place().Width() <= 0) return;  // the alarm was gone before the window came
  Paint();
  if (picture.EnsureLoaded())
    return picture.Draw(Canvas(), Place().left, Place().top + kPictureTop);
  Canvas().DrawIcon(Place().left + kIconPlace.x, Place().top + kIconPlace.y, kWarningIcon);
  Canvas().SelectFont(font);
  Canvas().DrawText(Place().left + kTextLeft,
                    Place().top + kTitleHeight + (Place().Height() - kTitleHeight) / 2, text,
                    kTextMiddle | TextFlagsOnPopup());
}

void tAlarmPopup::OnExit(bool pressed) {
  if (!pressed) AlarmManager().Acknowledge(alarm);
}
