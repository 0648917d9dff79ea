#pragma once

#include "ui/toolkit/page_names.h"
#include "userdata/window_key.h"

/** The boxes of each page are kept under a number, its slot. */
constexpr int kOverlaySlots = 40;
constexpr int kFullMapSlot = 0, kTwoFlashersSlot = 38, kSonarAndDataSlot = 39;

/** The slot of a page in a group of pages. Those without boxes have that of the full map. */
int GetOverlayArrayIndex(tPages pages, const tWindowKey& page);

/** The same in the group that the user looks at. */
int OverlaySlotOf(const tWindowKey& page);

/** How many boxes the user may give the page. */
int OverlayLimit(int slot);
