#include "instruments/overlays/data_boxes.h"

#include <mutex>

#include "core/kernel_lock.h"
#include "instruments/overlays/overlay_layout.h"
#include "instruments/overlays/overlay_slots.h"
#include "instruments/overlays/shown_overlays.h"
#include "services/eventgen/event_generator.h"
#include "ui/toolkit/menu_item_names.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window.h"

namespace {

/** A file of screen layouts tells the places, too. */
void KeepPlaces(tShownOverlays& shown) {
  // What somebody else has stored meanwhile is about to be loaded, and must not be written over.
  if (shown.frames == 1 && !shown.set.IsOutdated()) SaveOverlayArray(shown.set);
}

bool IsToBeSeen(const tOverlay& box) {
  if (box.Has(tOverlay::kAlwaysShow)) return true;
  return box.size != tOverlaySize::Off &&
         (box.Has(tOverlay::kValueValid) || !box.Has(tOverlay::kHideWhenInvalid));
}

}  // namespace

tDataBoxes::tDataBoxes(tWindow& page) : page(page), shown(std::make_shared<tShownOverlays>()) {}

tDataBoxes::~tDataBoxes() = default;

void tDataBoxes::Reload() {
  const std::lock_guard guard(shown->mutex);
  tOverlaySet set = LoadOverlayArray(OverlaySlotOf(page.Key()));
  // Dials that stay as they are need not be drawn anew.
  const std::vector<tOverlay>& before = shown->set.overlays;
  for (std::size_t i = 0; i < std::min(before.size(), set.overlays.size()); ++i) {
    if (before[i].source == set.overlays[i].source) set.overlays[i].face = before[i].face;
  }
  shown->set = std::move(set);
  shown->painter = tOverlayPainter();
  shown->place = page.Place();
  shown->frames = 0;
}

void tDataBoxes::AddToPageMenu(int order) {
  SetActiveOverlays(shown);
  Shell().AddPageMenuItem({kMenuItemWindow, kOverlayDataItem}, order);
}

bool tDataBoxes::HasGauges() const {
  const std::lock_guard guard(shown->mutex);
  return std::ranges::any_of(shown->set.overlays, [](const tOverlay& box) {
    return box.IsGauge() && box.Has(tOverlay::kVisible);
  });
}

void tDataBoxes::Draw(const tRect& area, int corners) { Draw(area, corners, {}); }

void tDataBoxes::DrawSome(const tRect& area, const tFilter& belongsHere) {
  Draw(area, 1, belongsHere);
}

void tDataBoxes::Draw(const tRect& area, int corners, const tFilter& belongsHere) {
  const std::lock_guard guard(shown->mutex);
  shown->place = page.Place();
  shown->place.bottom = area.bottom;  // the status bar of a map would cover them
  std::vector<tOverlay>& boxes = shown->set.overlays;
  if (boxes.empty()) return;
  KeepPlaces(*shown);

  const bool isMoving = shown->moved != tShownOverlays::kNone;
  const bool showsStale = shown->frames < 2 || isMoving || EventGenerator().listeners.BlinkPhase();
  // Otherwise the boxes stay where they are while their figures change, unless one outgrows its room.
  bool needsPlaces = shown->frames == 0 || isMoving || area != shown->area;
  AnchorOverlays(boxes, corners);
  for (int i = 0; tOverlay & box : boxes) {
    const bool isMoved = i++ == shown->moved;
    const bool isHere = !belongsHere || belongsHere(box.source.data);
    if (isHere) shown->painter.Measure(box, showsStale);
    const bool isVisible = isHere && (isMoved || IsToBeSeen(box));
    if (shown->frames == 0) box.room = 0;
    const bool isTooWide = isVisible && box.width > box.room;
    if (isTooWide) box.room = box.width;
    needsPlaces = needsPlaces || isTooWide || isVisible != box.Has(tOverlay::kVisible);
    box.Set(tOverlay::kVisible, isVisible);
  }
  if (needsPlaces) LayoutOverlays(boxes, area, shown->place);

  tCanvas& canvas = page.Canvas();
  canvas.PushState();
  canvas.SetClipRect(page.Place());
  for (const tOverlay& box : boxes) {
    if (box.Has(tOverlay::kVisible)) shown->painter.Draw(canvas, box);
    KernelSafePoint();
  }
  canvas.PopState();
  shown->area = area;
  ++shown->frames;
}
