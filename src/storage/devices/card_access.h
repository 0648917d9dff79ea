#pragma once

#include <optional>

/** The picture that shows on the screen while a card is read or written. */
enum tCardAccessIcon { kOneLineAccessIcon = 73, kFourLineAccessIcon = 74 };

struct tCardAccess {
  int position;  // of the icon among those of all slots
  tCardAccessIcon icon;
};

/** Called on every transfer of a card. Only takes a note. */
void ShowCardAccess(int position, tCardAccessIcon icon);
/** The last transfer since this was asked, for whoever composes the screen. */
std::optional<tCardAccess> TakeCardAccess();
