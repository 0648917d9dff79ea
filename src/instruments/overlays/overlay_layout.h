#pragma once

#include <span>

#include "instruments/overlays/overlay.h"

/** Gives each box the corner whose turn it is, of the first `corners`: top left, top right, bottom
 *  left, bottom right. */
void AnchorOverlays(std::span<tOverlay> overlays, int corners);

/** Stacks the visible boxes in columns from their corners of the area, around those that the user
 *  has placed. These are only kept on the page. */
void LayoutOverlays(std::span<tOverlay> overlays, const tRect& area, const tRect& page);
