#include "ui/shell/menus/menu_item_window.h"

#include "core/text/translate.h"
#include "graphics/callout.h"
#include "graphics/graphics.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/toolkit/control_look.h"
#include "ui/toolkit/fitted_text.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/popup_look.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_manager.h"

namespace {

constexpr int kFont = 12;
constexpr int kTitleFrom = 29;  // where those of check items stand
constexpr int kArrowRoom = 16;

// The mark of an item that opens a submenu.
constexpr int kArrowIcon = 22, kArrowInFrontIcon = 24, kArrowBehindIcon = 25;

int ArrowIcon(tFocus focus) {
  if (focus == tFocus::None) return kArrowIcon;
  return focus == tFocus::Front ? kArrowInFrontIcon : kArrowBehindIcon;
}

}  // namespace

tMenuItemWindow::tMenuItemWindow(const tWindowOrder& order)
    : tWindow(order), item(FindMenuItem(order.key.id)) {
  tWindowManager::SetResizing(false);
  hasTitleBar = false;
  registrable = item != nullptr;
  if (!item) return;
  events = {item->event};
  SetTitle(Tr(item->title));
  if (item->isChecked) {
    check = MakeRef<tCheckBox>(Place());
    if (check) check->SetLabel(GetTitle());
  } else if (item->kind == tMenuItemKind::Dialog) {
    // The dot of an abbreviation is the first of the three.
    SetTitle(GetTitle() + (GetTitle().ToUtf8().ends_with('.') ? ".." : "..."));
  }
}

void tMenuItemWindow::OnDataChanged() {
  greyed = item->isGreyed && item->isGreyed();
  if (!check) return;
  check->SetChecked(item->isChecked());
  check->SetEnabled(!greyed);
}

void tMenuItemWindow::OnTimer(int event) {
  if (event == kMenuStateEvent) OnDataChanged();
  if (event == item->event && item->onEvent) item->onEvent(*this);
}

// ---- choosing it

void tMenuItemWindow::OnLeft(bool pressed) {
  if (pressed) Choose();
}
void tMenuItemWindow::OnEnt(bool pressed) {
  if (pressed) Choose();
}
// As the key comes up: a submenu opens beside this one, where Right shall not act again.
void tMenuItemWindow::OnRight(bool pressed) {
  if (!pressed) Choose();
}

void tMenuItemWindow::Choose() {
  if (greyed) return BeepOnce();
  if (check) check->Toggle();
  if (item->question) {
    AskFirst(*this, Tr(item->question), [this] { Act(); });
  } else {
    Act();
  }
  RequestRedraw();
}

void tMenuItemWindow::Act() {
  if (item->closesMenus) MenuServer().CloseAllMenus();
  if (item->run) item->run(*this);
  if (item->submenu != tMenuItem::kNothing) MenuServer().PushMenu(item->submenu);
  if (!item->opens.IsEmpty()) OpenDialog(item->opens);
}

void tMenuItemWindow::OpenDialog(const tWindowKey& key) { Shell().OpenWindow(key); }

// ---- the row

void tMenuItemWindow::Draw() {
  const tFocus focus = IsInFront()                    ? tFocus::Front
                       : ShownAs() == kShowUnderPopup ? tFocus::Behind
                                                      : tFocus::None;
  const tRect& row = Place();
  DrawRowGround(Canvas(), row, focus);
  if (check) {
    check->SetRect({row.left + 3, row.top, row.right - 3, row.bottom});
    check->Draw(Canvas(), focus);
  } else {
    const bool opensMenu = item->kind == tMenuItemKind::Submenu;
    const int room = row.Width() - kTitleFrom - (opensMenu ? kArrowRoom : 0) - 3;
    const tFittedText title = FitLine(GetTitle(), kFont, room);
    Canvas().SelectFont(title.font);
    Canvas().DrawText(row.left + kTitleFrom, (row.top + row.bottom) / 2 + 1, title.text,
                      kTextCapMiddle | TextFlagsOnPopup(focus, !greyed));
    if (opensMenu) {
      const int icon = ArrowIcon(focus);
      const tSize size = tGraphics::GetIconSize(0, icon);
      Canvas().DrawIcon(row.right - 10, (row.top + row.bottom - size.height) / 2 + 1, icon);
    }
  }
  if (ShowsHelp()) DrawTextCallout(tRef<tCanvas>(&Canvas()), Tr(item->help), row);
}
