#include "graphics/draw_state.h"

#include "graphics/display.h"

namespace {

// What each slot rests on; -1 for those that every drawer sets for itself.
constexpr std::array<std::int8_t, kSlots> kRestingColours = {kColourText,
                                                             kColourText,
                                                             kColourPage,
                                                             kColourGreyedText,
                                                             kColourGreyedShadow,
                                                             kColourWindow,
                                                             kColourInk,
                                                             kColourPaper,
                                                             kColourSubdued,
                                                             kColourSeparator,
                                                             kColourSelectedText,
                                                             kColourSelectedGround,
                                                             kColourRestingText,
                                                             kColourRestingGround,
                                                             kColourGreyedSelected,
                                                             kColourGreyedSelectedGround,
                                                             kColourHighlight,
                                                             -1};

}  // namespace

tDrawState::tDrawState(tPixmap picture) : pixmap(std::move(picture)) {
  settings.clip = {0, 0, pixmap.width - 1, pixmap.height - 1};
  RestColours();
}

void tDrawState::RestColours() {
  for (int slot = 0; slot < kSlots; ++slot) {
    settings.slots[slot] = {kNoColour, kRestingColours[slot], kTransparentPixel};
  }
  RefreshColours();
}

void tDrawState::SetSlot(int slot, int index, int logical) {
  if (slot < 0 || slot >= kSlots) return;
  auto& colour = settings.slots[slot];
  colour.index = static_cast<std::uint8_t>(index);
  colour.logical = static_cast<std::int8_t>(logical);
  colour.pixel =
      logical < 0 ? tDisplay::PalettePixel(colour.index) : tDisplay::LogicalPixel(logical);
}

void tDrawState::RefreshColours() {
  paletteSeen = tDisplay::Changes();
  for (int slot = 0; slot < kSlots; ++slot) {
    SetSlot(slot, settings.slots[slot].index, settings.slots[slot].logical);
  }
}

unsigned tDrawState::PaletteChanges() { return tDisplay::Changes(); }
