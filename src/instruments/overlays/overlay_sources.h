#pragma once

#include <span>

#include "instruments/overlays/overlay.h"

/** Boxes that show what a GPS receiver says follow the one that the user has chosen, and one box
 *  whose source is silent gets another that has the reading. True when a box has changed. */
bool RefreshOverlaySources(std::span<tOverlay> overlays);

/** The same for one item and the GPS alone. */
bool FollowGpsSource(tDeviceDataIdent& item);
