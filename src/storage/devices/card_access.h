#pragma once

/** The picture that shows on the screen while a card is read or written. */
enum tCardAccessIcon { kOneLineAccessIcon = 73, kFourLineAccessIcon = 74 };

/** Called on every transfer of a card, with the place of its icon on the screen. Who composes the
 *  screen puts a function here; it must be quick. */
extern void (*ShowCardAccess)(int position, tCardAccessIcon icon);
