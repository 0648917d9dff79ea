#include "instruments/overlays/overlay_editor.h"

#include <mutex>

#include "instruments/overlays/overlay_sources.h"
#include "instruments/overlays/shown_overlays.h"
#include "ui/toolkit/shell.h"

namespace {

bool Exists(const std::vector<tOverlay>& overlays, int index) {
  return index >= 0 && index < std::ssize(overlays);
}

}  // namespace

tOverlayEditor::tOverlayEditor() {
  const auto shown = ActiveOverlays();
  if (!shown) return;
  const std::lock_guard guard(shown->mutex);
  slot = shown->set.slot;
}

template <class F>
void tOverlayEditor::With(F work) const {
  const auto shown = ActiveOverlays();
  if (!shown) return;
  const std::lock_guard guard(shown->mutex);
  if (shown->set.slot == slot) work(*shown);
}

template <class F>
void tOverlayEditor::Change(F change) {
  With([&](tShownOverlays& shown) {
    tOverlaySet changed = shown.set;
    change(changed.overlays);
    if (!SaveOverlayArray(changed)) return Shell().Beep();
    shown.set = std::move(changed);
    shown.frames = 0;
  });
  Shell().RequestRedraw(tRedraw::Now);
}

tRect tOverlayEditor::Place() const {
  tRect place;
  With([&](const tShownOverlays& shown) { place = shown.place; });
  return place;
}

std::vector<tOverlay> tOverlayEditor::Overlays() const {
  std::vector<tOverlay> overlays;
  With([&](const tShownOverlays& shown) { overlays = shown.set.overlays; });
  return overlays;
}

std::optional<tOverlay> tOverlayEditor::At(int index) const {
  const std::vector<tOverlay> overlays = Overlays();
  return Exists(overlays, index) ? std::optional(overlays[index]) : std::nullopt;
}

void tOverlayEditor::Add(const tOverlay& overlay) {
  Change([&](auto& overlays) { overlays.push_back(overlay); });
}

void tOverlayEditor::RemoveAt(int index) {
  Change([&](auto& overlays) {
    if (Exists(overlays, index)) overlays.erase(overlays.begin() + index);
  });
}

void tOverlayEditor::Remove(const tDeviceDataIdent& item) {
  Change([&](auto& overlays) {
    std::erase_if(overlays, [&](const tOverlay& box) { return IsSameItem(box.source, item); });
  });
}

void tOverlayEditor::Store(int index, tOverlay overlay) {
  overlay.Set(tOverlay::kFixedSize, overlay.size == tOverlaySize::Custom);
  Change([&](auto& overlays) {
    if (Exists(overlays, index)) overlays[index] = overlay;
  });
}

void tOverlayEditor::SetMoved(std::optional<int> index) {
  With([&](tShownOverlays& shown) { shown.moved = index.value_or(tShownOverlays::kNone); });
}

void tOverlayEditor::Finish() {
  With([](tShownOverlays& shown) {
    if (!shown.set.IsOutdated()) SaveOverlayArray(shown.set);
    CommitOverlayArray(shown.set.slot);
  });
  // The page beside it may have the same boxes.
  Shell().NotifyDisplaySettingsChanged();
}

bool IsSameItem(const tDeviceDataIdent& shown, const tDeviceDataIdent& item) {
  const tN2kName &own = FollowPosition(shown).device.name, &other = item.device.name;
  return item.data.Matches(shown.data) &&
         (own == tN2kName::Any() || other == tN2kName::Any() || own.IsSameDevice(other));
}
