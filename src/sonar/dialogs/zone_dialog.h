#pragma once

#include "core/ref.h"

class tWindow;

/** Shows the sonar chart in place of the dialog that asks, and lets the user move the edges of the
 *  alarm's zone on it. Afterwards the dialog and the pages of before are back. */
void AdjustZoneAlarm(const tRef<tWindow>& dialog);
