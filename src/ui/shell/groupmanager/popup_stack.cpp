#include "ui/shell/groupmanager/popup_stack.h"

#include <algorithm>
#include <utility>

bool tPopupStack::ReplacesTop(const tWindowKey& key) const {
  return key.kind == kAlarmWindow && !popups.empty() && popups.back().key.kind == kAlarmWindow;
}

bool tPopupStack::HasRoomFor(const tWindowKey& key) const {
  return Count() < kMost || ReplacesTop(key);
}

bool tPopupStack::Add(tWindowRecord popup) {
  if (!HasRoomFor(popup.key)) return false;
  if (ReplacesTop(popup.key)) {
    // The old alarm ends with this call, when the stack is whole again.
    std::swap(popups.back(), popup);
    return true;
  }
  const bool underAlarm = !popups.empty() && popups.back().key.kind == kAlarmWindow;
  popups.insert(popups.end() - (underAlarm ? 1 : 0), std::move(popup));
  return true;
}

std::optional<tWindowRecord> tPopupStack::Take(const tWindowRecord* popup) {
  if (!popup) return std::nullopt;
  const auto place = popups.begin() + (popup - popups.data());
  std::optional<tWindowRecord> taken(std::move(*place));
  popups.erase(place);
  return taken;
}

std::optional<tWindowRecord> tPopupStack::Take(const tWindowKey& key) { return Take(Find(key)); }
std::optional<tWindowRecord> tPopupStack::Take(const tWindow& window) { return Take(Find(window)); }
std::optional<tWindowRecord> tPopupStack::TakeTop() { return Take(Top()); }

tWindowRecord* tPopupStack::Find(const tWindowKey& key) {
  const auto found = std::find_if(popups.rbegin(), popups.rend(),
                                  [&](const tWindowRecord& popup) { return popup.key == key; });
  return found == popups.rend() ? nullptr : &*found;
}

tWindowRecord* tPopupStack::Find(const tWindow& window) {
  const auto found = std::ranges::find_if(
      popups, [&](const tWindowRecord& popup) { return popup.window.Get() == &window; });
  return found == popups.end() ? nullptr : &*found;
}
