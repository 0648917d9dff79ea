#pragma once

#include "userdata/data_ident.h"

/** Boxes and panels keep the source that they name. What stands in for it is looked up for each picture and
 *  never kept, so that the source has its place again as soon as it speaks. */

/** What belongs to the boat's position comes from whoever tells that now, whichever device is named. All
 *  else stays with its device, such as the heading of a satellite compass. */
tDeviceDataIdent FollowPosition(const tDeviceDataIdent& item);

/** The same, and for a silent source another that has the reading. */
tDeviceDataIdent SourceNow(const tDeviceDataIdent& named);
