// How the GroupManager makes a picture of all that is open.

#include <mutex>

#include "core/trace.h"
#include "graphics/graphics.h"
#include "kernel/host/frame_buffer.h"
#include "storage/devices/card_access.h"
#include "ui/shell/groupmanager/group_manager.h"
#include "ui/shell/groupmanager/trace_overlay.h"
#include "ui/toolkit/window_names.h"

namespace {

/** Those of the page in the lower right corner of the screen. */
tSize FiguresInCorner(tPageGroup& pages) {
  for (const tWindowRecord& page : pages) {
    const tRect place = page.window->Place();
    if (place.right + 10 <= kScreenWidth || place.bottom + 10 <= kScreenHeight) continue;
    return page.window->FiguresInCorner();
  }
  return {};
}

/** A mark beside or above them for a card that was used since the last picture. */
void DrawCardAccess(tCanvas& canvas, tSize figures) {
  constexpr int kWidth = 25, kFirstPlace = 30, kTop = 567;
  const auto access = TakeCardAccess();
  if (!access) return;
  canvas.SetClipRect(0, 0, kScreenWidth - 1, kScreenHeight - 1);
  canvas.DrawIcon(kWidth * (access->position + kFirstPlace) - figures.width, kTop - figures.height,
                  access->icon);
}

/** Empty when memory is short. */
tSharedHandle CopyOf(const tCanvas& screen) {
  tCanvas copy;
  copy.Attach(tGraphics::CreateSurface(screen.GetSize()));
  copy.DrawSurface({}, screen.GetSurface(), {}, screen.GetSize());
  return copy.GetSurface();
}

void BringBack(tCanvas& screen, const tSharedHandle& ground, const tWindow& under) {
  std::lock_guard guard(under.Mutex());
  if (under.IsHidden() || under.Place().IsEmpty()) return;
  screen.SetClipRect(under.Place());
  screen.DrawSurface({}, ground, {}, screen.GetSize());
}

}  // namespace

void tGroupManager::CreateScreen() {
  if (canvas) return;
  tGraphics::ReloadSettings();
  tGraphics::SetDisplayPower(true);
  canvas = MakeRef<tCanvas>();
  if (!canvas) return;
  canvas->Attach(tGraphics::CreateSurface({kScreenWidth, kScreenHeight}));
  canvas->SetRestingColours();
  canvas->SelectIconSet(0);
}

void tGroupManager::RequestRedraw(tRedraw how) { redraw.Request(how, popups.Count()); }

void tGroupManager::RequestRedraw(const tWindow& window, tRedraw how) {
  const tWindowRecord* top = popups.Top();
  const bool atOnce =
      how == tRedraw::Now && !redraw.IsPressing() && top && top->window.Get() == &window;
  if (!atOnce) return RequestRedraw(how);
  Compose();
  RequestRedraw(tRedraw::Lazy);
}

void tGroupManager::DisplaySettingsChanged() {
  settingsChanged = true;
  if (!canvas) return;
  tGraphics::ReloadSettings();
  RequestRedraw(tRedraw::Now);
}

void tGroupManager::Compose() {
  redraw.PictureBegins();
  if (!canvas) return;
  if (settingsChanged) {
    settingsChanged = false;
    LoadSettings();
    canvas->SetRestingColours();
    for (const tWindowRecord& page : pages) page.Send(kDataChanged);
    for (const tWindowRecord& popup : popups) popup.Send(kDataChanged);
    Refresh();
  }
  DrawWindows();
  progress.Draw(*canvas);
  DrawCardAccess(*canvas, FiguresInCorner(pages));
  if (gDebugMode) DrawTraceOverlay(*canvas);
  canvas->PresentToScreen();
  redraw.PictureIsShown();
}

void tGroupManager::DrawWindows() {
  const int frontCode = keys.IsResting() ? kShowHelp : kShowInFront;
  auto first = popups.end();  // the lowest popup that can be seen
  const tWindowRecord* lowest = nullptr;
  for (auto popup = popups.end(); popup != popups.begin();) {
    --popup;
    if (!popup->active) continue;
    first = popup;
    lowest = &*popup;
    if (popup->opaque) break;
  }
  if (lowest && lowest->opaque) {
    for (const tWindowRecord& page : pages) page.Send(kCovered);
  } else {
    DrawPages(lowest, frontCode);
  }
  // The page shines through every popup. Texts of one under those of the next would only confuse.
  const bool seeThrough = popups.Count() > 1 && tGraphics::GetScreenOptions().transparency > 0;
  tSharedHandle ground;
  for (auto popup = first; popup != popups.end(); ++popup) {
    if (!popup->active) continue;
    if (ground) {
      BringBack(*canvas, ground, *popup->window.Get());
    } else if (seeThrough && !popup->opaque) {
      ground = CopyOf(*canvas);
    }
    popup->Send(&*popup == popups.Top() ? frontCode : kShowUnderPopup);
  }
}

void tGroupManager::DrawPages(const tWindowRecord* lowestPopup, int frontCode) {
  const int selected = pages.Selected();
  const tWindowRecord* last = nullptr;
  for (int i = 0; i < pages.Count(); ++i) {
    if (i == selected) continue;
    if (pages[i].key == kTopmostPage) {
      last = &pages[i];
    } else {
      pages[i].Send(kShowBehind);
    }
  }
  if (selected != tPageGroup::kNone) {
    const bool under = lowestPopup && lowestPopup->key.kind != kSteeringWindow;
    pages[selected].Send(under ? kShowUnderPopup : picker.IsOn() ? picker.ShowCode() : frontCode);
  }
  if (last) last->Send(kShowBehind);
}
