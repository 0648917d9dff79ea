#include "pages/map/map_layout.h"

#include "core/text/translate.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/map_modes.h"

tMapSeat tMapSeat::At(const tRect& window) {
  const tShownGroup shown = ShownGroup();
  const auto selected =
      tDataStorageProxy()->GetGroupWindow(shown.mode, shown.group, shown.selectedPage);
  return {window, shown.pages,
          !selected || selected->position == tScreenPoint(window.left, window.top),
          shown.Is(tPages::TwoMaps)};
}

tMapLayout::tMapLayout(const tMapSeat& seat, tMapMode mode, bool isSimulated)
    : window(seat.window), area(seat.window) {
  constexpr int kFrame = 5, kFrameUnderBar = 3, kFrameWithTitle = 27;
  if (mode != tMapMode::Normal || isSimulated) title = Tr(TraitsOf(mode).title);
  if (isSimulated) title += (title.IsEmpty() ? "" : " - ") + Tr("Simulating");
  if (title.IsEmpty() && seat.pages == 2 && seat.isSelected && window.Width() == 800) {
    title = Tr("Active Map");
  }
  hasStatusBar = window.Width() > 415 && window.Height() > 200 && !seat.isInTwoMaps;
  isFramed = !title.IsEmpty() || hasStatusBar || !IsFullScreen();
  if (!isFramed) return;
  area = window.Shrunk(kFrame);
  if (!title.IsEmpty()) area.top = window.top + kFrameWithTitle;
  if (hasStatusBar) area.bottom = window.bottom - kFrameUnderBar;
}

tRect tMapLayout::OpenArea() const {
  tRect open = area;
  if (hasStatusBar) open.bottom = window.bottom - kStatusBarHeight - 1;
  return open;
}
