#pragma once

#include <cstdint>
#include <optional>

#include "storage/fat/fat_error.h"

class tSectorDevice;

/** How a device is thought to be laid out, which old systems want to know. */
struct tFormatGeometry {
  uint32_t heads;
  uint32_t sectorsPerTrack;
};

/** Nothing for devices that take no FAT volume or are too small for one. */
std::optional<tFormatGeometry> FormatGeometry(tSectorDevice& device);

/** Writes a partition table with one FAT12 or FAT16 volume, as cards have it. */
tFatError FormatPartitioned(tSectorDevice& device);

/** Makes the whole device one volume, of whatever type fits its size. `hiddenSectors` is what lies
 *  before the device on its medium. */
tFatError FormatWhole(tSectorDevice& device, uint32_t hiddenSectors);
