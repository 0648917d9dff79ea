#pragma once

#include "core/text/string.h"

class tWindow;

/** Erases the card in a drive. What goes wrong is told in a box over the owner. */
void FormatCard(tWindow& owner, int drive, const tString& label);
/** Asks whether a card without a format shall get one, and with it a label by number. */
void OfferToFormat(tWindow& owner, int drive);
tString IllegalLabelText();
