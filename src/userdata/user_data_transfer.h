#pragma once

#include <span>
#include <string_view>

#include "storage/file_info.h"
#include "userdata/user_data_file.h"

class tDataStorage;

struct tLoadReport {
  tLoadResult result = kLoaded;
  /** What a file that was loaded had, but the store could not take. */
  tUserDataCount leftOut = {};
};

/** Loads a file from a memory card into the store, beside what is there: a GPX or LOC file by the
 * end of its name, any other as a user data file. A file that is damaged, or for which the flash
 * has no room, changes nothing. */
tLoadReport LoadUserData(tDataStorage& store, std::string_view path,
                         const tProgress& progress = {});
/** The same for a user data file that came another way. */
tLoadReport LoadUserData(tDataStorage& store, std::span<const std::uint8_t> file,
                         const tProgress& progress = {});

/** Writes the user's data to a file of a memory card, in place of one that has the name. The result is
 *  that of ReplaceCardFile. */
tVolumeResult SaveUserData(const tDataStorage& store, std::string_view path,
                           int sections = kAllSections, const tUserDataFileOptions& options = {},
                           const tProgress& progress = {});
