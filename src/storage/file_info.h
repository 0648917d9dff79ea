#pragma once

#include <cstdint>

#include "core/text/string.h"
#include "storage/devices/media_info.h"

/** A file as the screens list it. */
struct tFileInfo {
  static constexpr int32_t kNoFile = -1;
  static constexpr int32_t kLongest = INT32_MAX;

  int32_t fileId = kNoFile;  // no other file gets the number while the unit is on
  int32_t size = 0;          // kLongest also stands for all that is longer
  int volume = -1;
  int attributes = 0;  // tFatAttributes
  int fileType = 0;    // tFileType
  tString name;
  int32_t time = 0;   // of the last write, in seconds since 2000; 0 when it is not known
  bool busy = false;  // somebody writes it
};

/** What a file shall be that is about to be made. */
struct tNewFile {
  tString name;  // may begin with folders of the drive, which exist
  int fileType = 0;
  int32_t time = 0;
  int attributes = 0;
  int32_t size = 0;  // as far as its maker knows
};

/** How files lie on a medium. */
enum class tFileSystem {
  None,  // the medium is not formatted
  Host,  // files of the PC
  BlockStore,
  Fat,
};

struct tVolumeInfo {
  int type = -1;          // tVolumeType; -1: there is no such drive
  bool present = false;   // a medium is in the drive
  bool mounted = false;   // and its files can be used
  int32_t mediumId = -1;  // of the medium in the drive: the next one has another
  bool isWriteProtected = false;
  int64_t totalBytes = 0;
  int64_t freeBytes = 0;
  int allocationUnit = 0;
  int maxFiles = 0;
  tFileSystem fileSystem = tFileSystem::None;
  tMediaInfo media;
};

/** How a request to a drive ended. */
enum class tVolumeResult {
  Done,
  NoVolume,  // no such drive, no medium in it, or one that is not formatted
  NoFile,
  Full,         // no room on the medium or in its list of files
  IllegalName,  // file names and labels
  NameTaken,
  ReadOnly,   // the file or the whole medium
  HasCharts,  // which are protected, so that their card cannot be formatted
  TooLong,    // of the file only its first 2 GiB can be read
  Busy,       // somebody has the file open
  Failed,     // the medium did not take it
};
