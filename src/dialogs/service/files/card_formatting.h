#pragma once

#include <functional>

#include "core/text/string.h"

class tWindow;

/** Asks whether the card in a drive may be erased, and does it: one that the unit cannot read may be
 *  full of somebody's files. `label` gives it its name then. What goes wrong is told in a box over the
 *  owner. */
void AskToFormat(tWindow& owner, int drive, std::function<tString()> label);
/** "Card 7", for the seventh that got none from the user. */
tString NextCardLabel();
tString IllegalLabelText();
