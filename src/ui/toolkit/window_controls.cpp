#include <algorithm>
#include <cassert>
#include <limits>
#include <new>

#include "core/text/translate.h"
#include "ui/toolkit/control_builder.h"
#include "ui/toolkit/radio_button.h"
#include "ui/toolkit/window.h"

namespace {
bool MayHaveFocus(const tControl& control) {
  return control.IsVisible() && control.IsEnabled() && control.IsFocusable();
}
}  // namespace

void tWindow::CreateControls(std::span<const tControlTemplate> templates) {
  seats.reserve(seats.size() + templates.size());
  for (const tControlTemplate& row : templates) {
    if (row.kind == tControlKind::Title) {
      title = Tr(row.label);
      titleAtLeft = row.parameter == 1;
    } else if (tRef<tControl> control = MakeControl(row, {place.left, place.top})) {
      AddControl(control, row.id, row.neighbours);
      SetHelp(row.id, Tr(row.help));
    }
  }
}

int tWindow::AddControl(const tRef<tControl>& control, int id, tNeighbours neighbours) {
  if (!control) throw std::bad_alloc();
  if (id == kNoControl) {
    id = 0;
    for (const tSeat& seat : seats) id = std::max(id, seat.id + 1);
  }
  assert(!SeatOf(id) && "two controls have one id");
  seats.push_back({control, id, neighbours, {}});
  return id;
}

const tWindow::tSeat* tWindow::SeatOf(int id) const {
  const auto at =
      std::find_if(seats.begin(), seats.end(), [&](const tSeat& seat) { return seat.id == id; });
  return at == seats.end() ? nullptr : &*at;
}

tControl* tWindow::FindControl(int id) const {
  const tSeat* seat = SeatOf(id);
  return seat ? seat->control.Get() : nullptr;
}

tControl& tWindow::ControlAt(int id) const {
  tControl* control = FindControl(id);
  assert(control && "no control has this id");
  return *control;
}

void tWindow::SetNeighbours(int id, tNeighbours neighbours) {
  if (tSeat* seat = SeatOf(id)) seat->neighbours = neighbours;
}

void tWindow::SetHelp(int id, const tString& text) {
  if (tSeat* seat = SeatOf(id)) seat->help = text;
}

void tWindow::SetPlace(const tRect& rect) {
  for (const tSeat& seat : seats) {
    seat.control->MoveBy(rect.left - place.left, rect.top - place.top);
  }
  place = rect;
}

// ---- the focus

bool tWindow::CanFocus(int id) const {
  const tControl* control = FindControl(id);
  return control && MayHaveFocus(*control) && control->TakesFocus();
}

bool tWindow::IsOnlyFor(const tControl& control) const {
  if (key.kind == kPageWindow || embedded || !control.IsLive()) return false;
  return std::none_of(seats.begin(), seats.end(), [&](const tSeat& seat) {
    return seat.control.Get() != &control && CanFocus(seat.id);
  });
}

bool tWindow::IsEditing() const {
  const tControl* control = FindControl(focus);
  return control && control->IsEditing();
}

void tWindow::SetFocus(int id) {
  focusChosen = true;
  if (id == focus) return;
  if (tControl* control = FindControl(focus)) control->EndEdit();
  focus = id;
  tControl* control = FindControl(id);
  if (control && control->IsLive()) control->BeginEdit();
}

void tWindow::Edit(int id) {
  SetFocus(id);
  ControlAt(id).BeginEdit();
}

int tWindow::FirstFocus() const {
  int first = kNoControl;
  for (const tSeat& seat : seats) {
    if (CanFocus(seat.id) && (first == kNoControl || seat.id < first)) first = seat.id;
  }
  return first;
}

/** Before each picture, since controls come and go at any time. */
void tWindow::SettleFocus() {
  if (!focusChosen) {
    // Lists may fill while the window is seen already.
    SetFocus(FirstFocus());
    focusChosen = false;
    return;
  }
  // An empty list keeps the focus: its rows may be on their way.
  const tControl* control = FindControl(focus);
  if (!control || MayHaveFocus(*control)) return;
  for (const tKey arrow : {tKey::Down, tKey::Right, tKey::Up, tKey::Left}) {
    if (const int next = NextFocus(arrow); next != focus) return SetFocus(next);
  }
}

int tWindow::NextFocus(tKey arrow) const {
  const tSeat* here = SeatOf(focus);
  if (!here) return Nearest({place.left, place.top, place.right, place.top}, arrow);
  // On over those that cannot have it now, as far as the table leads.
  const tSeat* seat = here;
  for (std::size_t steps = 0; steps <= seats.size(); ++steps) {
    const tNeighbours& to = seat->neighbours;
    int next = arrow == tKey::Up     ? to.up
               : arrow == tKey::Down ? to.down
               : arrow == tKey::Left ? to.left
                                     : to.right;
    if (next == tNeighbours::kNearest) next = Nearest(seat->control->GetRect(), arrow);
    if (next == seat->id || next == focus || !SeatOf(next)) break;
    if (CanFocus(next)) return next;
    seat = SeatOf(next);
  }
  // The way ends at one that cannot have it: any other ahead is better than none.
  return seat == here ? focus : Nearest(here->control->GetRect(), arrow);
}

int tWindow::Nearest(const tRect& from, tKey arrow) const {
  int best = focus;
  int bestWay = std::numeric_limits<int>::max();
  for (const tSeat& seat : seats) {
    if (seat.id == focus || !CanFocus(seat.id)) continue;
    const tRect& to = seat.control->GetRect();
    // How far ahead it begins, and how far beside the way it lies.
    const int ahead = arrow == tKey::Up     ? from.top - to.bottom
                      : arrow == tKey::Down ? to.top - from.bottom
                      : arrow == tKey::Left ? from.left - to.right
                                            : to.left - from.right;
    const bool upright = arrow == tKey::Up || arrow == tKey::Down;
    const int aside = upright ? std::max({to.left - from.right, from.left - to.right, 0})
                              : std::max({to.top - from.bottom, from.top - to.bottom, 0});
    if (ahead < 0 || (!upright && aside > 0)) continue;
    const int offset = upright ? std::abs(to.left - from.left) : std::abs(to.top - from.top);
    const int way = 4 * ahead + 8 * aside + offset;
    if (way >= bestWay) continue;
    bestWay = way;
    best = seat.id;
  }
  return best;
}

void tWindow::OnRadioButton(int id) {
  const int group = Control<tRadioButton>(id).Group();
  std::vector<int> members;
  for (const tSeat& seat : seats) {
    if (seat.control->GetKind() != tControlKind::RadioButton) continue;
    auto& button = static_cast<tRadioButton&>(*seat.control);
    if (button.Group() != group) continue;
    button.SetSelected(seat.id == id);
    members.push_back(seat.id);
  }
  for (const int member : members) OnControlChanged(member);
}
