#include "ui/toolkit/page_container.h"

#include <algorithm>
#include <numeric>

#include "graphics/graphics.h"
#include "ui/toolkit/control_look.h"
#include "ui/toolkit/fitted_text.h"

namespace {

constexpr int kStripHeight = 23;
constexpr int kTabFont = 12;
constexpr int kTabMargins = 10;

/** All alike, unless a title would not fit then: in that case each by the length of its own. */
std::vector<int> TabWidths(const std::vector<tRef<tWindow>>& pages, int room) {
  std::vector<int> widths;
  for (const auto& page : pages) {
    widths.push_back(tGraphics::GetTextExtent(kTabFont, page->GetTitle()).width + kTabMargins);
  }
  const int equal = room / static_cast<int>(pages.size());
  const bool fit = std::ranges::max(widths) <= equal;
  const int needed = std::reduce(widths.begin(), widths.end());
  for (int& width : widths) width = fit ? equal : width * room / needed;
  return widths;
}

}  // namespace

tWindow* tPageContainer::Page() const { return pages.empty() ? nullptr : pages[selected].Get(); }

void tPageContainer::AddPage(const tRef<tWindow>& page) {
  if (!page) return;
  page->embedded = true;
  pages.push_back(page);
  GrowTo({page->Place().Width(), page->Place().Height()});
  if (built) page->SendCode(kOpenWindow);
}

/** Without an area of its own the container is as large as the largest page, in the middle. */
void tPageContainer::GrowTo(tSize page) {
  if (Area() == Place()) {
    const int growX = std::max(page.width - Place().Width(), 0);
    const int growY = std::max(page.height - Place().Height(), 0);
    const tRect& was = Place();
    const int left = was.left - growX / 2, top = was.top - growY / 2;
    SetPlace(tRect::At({left, top}, {was.Width() + growX, was.Height() + growY}));
  }
  const tRect area = Area();
  for (const auto& each : pages) {
    each->SetPlace(
        tRect::At({area.left, area.top}, {each->Place().Width(), each->Place().Height()}));
  }
}

void tPageContainer::SelectPage(int index) {
  if (pages.empty()) return;
  selected = std::clamp(index, 0, static_cast<int>(pages.size()) - 1);
  RequestRedraw();
}

tWindow* tPageContainer::TurnToFaulty() {
  for (int i = 0; i < static_cast<int>(pages.size()); ++i) {
    if (tWindow* faulty = pages[i]->TurnToFaulty()) {
      SelectPage(i);
      return faulty;
    }
  }
  return tWindow::TurnToFaulty();
}

void tPageContainer::OnLastHandle() {
  const tRef<tWindow> self(this);
  tWindow::OnLastHandle();
  std::lock_guard guard(Mutex());
  // Pages hold their container, which holds them: here the ring opens.
  for (const auto& page : pages) page->OnLastHandle();
  pages.clear();
  selected = 0;
  inPage = false;
}

void tPageContainer::Refresh() {
  tWindow::Refresh();
  for (const auto& page : pages) {
    if (page->built) {
      page->Refresh();
    } else {
      page->SendCode(kOpenWindow);
    }
  }
}

void tPageContainer::Enter() {
  tWindow* page = Page();
  if (!page || !page->CanFocus(page->focus)) return BeepOnce();
  inPage = true;
  page->focusChosen = true;
  tControl& control = page->ControlAt(page->focus);
  if (control.IsLive()) control.BeginEdit();
  RequestRedraw();
}

bool tPageContainer::OnPageLeft(tKey arrow) {
  if (arrow != tKey::Up) return false;
  inPage = false;
  RequestRedraw();
  return true;
}

void tPageContainer::Rearm() {
  tWindow::Rearm();
  for (const auto& page : pages) page->Rearm();
}

void tPageContainer::Turn(int by, bool pressed) {
  if (!pressed) return;
  const int to = selected + by;
  if (to < 0 || to >= static_cast<int>(pages.size())) return BeepOnce();
  SelectPage(to);
}

void tPageContainer::OnUp(bool pressed) { inPage ? Page()->OnUp(pressed) : tWindow::OnUp(pressed); }

void tPageContainer::OnDown(bool pressed) {
  if (inPage) return Page()->OnDown(pressed);
  if (!IsInStrip()) return tWindow::OnDown(pressed);
  if (pressed) Enter();
}

void tPageContainer::OnLeft(bool pressed) {
  if (inPage) return Page()->OnLeft(pressed);
  // From the first page on to what stands beside the pages.
  if (!IsInStrip() || selected == 0) return tWindow::OnLeft(pressed);
  Turn(-1, pressed);
}

void tPageContainer::OnRight(bool pressed) {
  if (inPage) return Page()->OnRight(pressed);
  IsInStrip() ? Turn(1, pressed) : tWindow::OnRight(pressed);
}

void tPageContainer::OnEnt(bool pressed) {
  if (inPage) return Page()->OnEnt(pressed);
  if (!IsInStrip()) return tWindow::OnEnt(pressed);
  if (!pressed) Enter();
}

void tPageContainer::OnExit(bool pressed) {
  inPage ? Page()->OnExit(pressed) : tWindow::OnExit(pressed);
}

// What these do in a page does not hang on the focus.
void tPageContainer::OnWpt(bool pressed) {
  Page() ? Page()->OnWpt(pressed) : tWindow::OnWpt(pressed);
}
void tPageContainer::OnZoomIn(bool pressed) {
  Page() ? Page()->OnZoomIn(pressed) : tWindow::OnZoomIn(pressed);
}
void tPageContainer::OnZoomOut(bool pressed) {
  Page() ? Page()->OnZoomOut(pressed) : tWindow::OnZoomOut(pressed);
}

void tPageContainer::Draw() {
  Paint();
  // What drops down where the user works lies over the rest.
  if (inPage) DrawControls();
  DrawStrip();
  if (tWindow* page = Page()) page->HandleKey(inPage ? ShownAs() : kShowBehind);
  Canvas().SetClipRect(Place());
  if (!inPage) DrawControls();
}

void tPageContainer::DrawStrip() {
  const int count = static_cast<int>(pages.size());
  if (count == 0) return;
  const tRect area = Area();
  const std::vector<int> widths = TabWidths(pages, area.Width() - 2);
  for (int i = 0, left = area.left + 1; i < count; left += widths[i++]) {
    const int width = widths[i];
    const tRect tab = tRect::At({left, area.top + 1}, {width, kStripHeight});
    tFocus state = tFocus::None;
    if (i == selected) {
      state = IsInFront() && !inPage && IsInStrip() ? tFocus::Front : tFocus::Behind;
    }
    Canvas().SetLogicalColor(kSlotFill, kColourPanel);
    Canvas().DrawBox(tab, kBoxEdged);
    Canvas().SetLogicalColor(kSlotFill, kColourWindow);
    DrawRowGround(Canvas(), tab.Shrunk(1), state);
    const tFittedText title = FitLine(pages[i]->GetTitle(), kTabFont, width - kTabMargins);
    Canvas().SelectFont(title.font);
    Canvas().DrawText((tab.left + tab.right) / 2, (tab.top + tab.bottom) / 2 + 1, title.text,
                      kTextOnPoint | TextFlagsOf(state, true));
  }
}
