#pragma once

#include <cstdint>
#include <functional>
#include <span>

#include "core/byte_array.h"
#include "userdata/user_data.h"

/** User data files (".usr"), as they lie on cards and go over the PC link. A file holds one item
 *  after the other, each with its kind and length, and a checksum over all. Fields that are added
 * to an item come at its end: older units pass over them, and newer ones do without. */

struct tUserDataFileOptions {
  static constexpr int kOldest = 2;  // has no depths of waypoints
  static constexpr int kNewest = 3;

  int version = kNewest;
  std::int32_t created = 0;  // seconds since 2000, 0 when that isn't known
  std::int32_t local = 0;    // by the unit's clock, for the date that lists and PCs show
};
using tProgress = std::function<void(int percent)>;

tByteArray WriteUserDataFile(const tUserData& data, const tUserDataFileOptions& options = {},
                             const tProgress& progress = {});

/** How the loading of a file ended. */
enum tLoadResult : int {
  kNoSpace = 0,
  kLoaded = 1,
  kFileNotFound = 2,
  kWrongVersion = 3,
  kFileDamaged = 4,
  kLoadFailed = 5,  // the store could not be written
};

/** kLoaded, kWrongVersion or kFileDamaged. Only with kLoaded the data are set. */
tLoadResult ReadUserDataFile(std::span<const std::uint8_t> bytes, tUserData& data,
                             const tProgress& progress = {});
