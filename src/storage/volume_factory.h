#pragma once

#include <memory>

#include "storage/volume.h"

/** What stands behind the drives A to D: the memory card, two folders of maps and the maps that the
 *  unit was built with. The section [DRIVES] of the unit's ".ini" file may name something else:
 *
 *      A=/dev/parport0      an adapter with real cards, or another card image
 *      C=/media/stick       a folder that takes files, such as a memory stick, instead of maps */
std::unique_ptr<tVolume> CreateVolume(int drive);
