#include "dialogs/service/updates/update_screen.h"

#include "ui/toolkit/percent_bar.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;

enum { kNotice, kTitle, kBar };
constexpr tControlTemplate kControls[] = {
    {Label, kNotice, {100, 224, 601, 25}, "A software update is in progress...", "", {}, 1},
    {PercentBar, kBar, {92, 296, 617, 57}, "Progress"},
    {Title, kTitle, {}, "Software Update"},
};

}  // namespace

tUpdateScreen::tUpdateScreen(const tWindowOrder& order) : tWindow(order) { opaque = true; }

tUpdateScreen::tUpdateScreen(const tRef<tWindow>& opener)
    : tUpdateScreen(tWindowOrder{.key = kSoftwareUpdatePage, .container = opener}) {}

void tUpdateScreen::BuildControls() { CreateControls(kControls); }

void tUpdateScreen::HandleKey(int code) {
  if (code < kUpKey || code >= kPwrKey) return tWindow::HandleKey(code);
  code % 2 != 0 ? BeepOnce() : Rearm();
}

void tUpdateScreen::ShowBar(bool on) {
  for (const int id : {kNotice, kBar}) Control(id).SetVisible(on);
}

void tUpdateScreen::ShowNoticeLine(bool on) { Control(kNotice).SetVisible(on); }

void tUpdateScreen::SetPercent(int percent) { Control<tPercentBar>(kBar).SetValue(percent); }
