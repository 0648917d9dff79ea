#pragma once

#include <cstdint>

/** What stands behind a drive. */
enum tVolumeType : int32_t {
  VolumeTypeBackgroundMap = 0,
  VolumeTypeInternalFlash = 1,
  VolumeTypeImageCard = 2,
  VolumeTypeSdCard = 3,
  VolumeTypeMapDirectory = 4,
  VolumeTypeRegistry = 5,
  VolumeTypeSingleFile = 6,
  VolumeTypeNand = 7,
};

/** True for the drives that take memory cards. */
constexpr bool IsCardVolumeType(int32_t type) {
  return type == VolumeTypeImageCard || type == VolumeTypeSdCard;
}
