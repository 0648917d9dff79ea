#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "core/date_time.h"
#include "storage/devices/media_info.h"
#include "storage/fat/fat_error.h"
#include "storage/fat/fat_names.h"
#include "storage/fat/fat_record.h"

class tSectorDevice;
struct tFatNode;

// Files and folders on the FAT drives A and B. A path is a drive letter, a colon and names between
// backslashes, such as "A:\Maps\Harbour.map"; without a drive letter it means the current drive,
// without a backslash in front the current folder. Paths are UTF-8 and have at most 255 characters;
// letter case doesn't count.
//
// Any task may call. Each call holds the file system lock while it runs and leaves the reason of a
// failure behind, for FatGetErrno. Drives are mounted when a path first needs them.

/** What FatOpen may do; the bits add up. */
enum tFatOpenFlags : uint32_t {
  kFatRead = 0x0000,
  kFatWrite = 0x0001,
  kFatReadWrite = 0x0002,
  kFatAppend = 0x0008,     // every write goes to the end of the file
  kFatCreate = 0x0100,     // makes a missing file; needs write access
  kFatTruncate = 0x0200,   // empties a file that exists
  kFatExclusive = 0x0400,  // with kFatCreate: fails when the file exists
};

enum class tFatSeek { Start, Current, End };

struct tFatStat {
  uint32_t mode = 0;  // 0x80 read-only, 0x180 not; + 0x4000 a folder, + 0x8000 a file
  uint32_t size = 0;
  uint32_t blockSize = 0;  // bytes of a cluster
  uint32_t blocks = 0;     // of 512 bytes
  tFatStamp written;
  int drive = 0;
  uint8_t attributes = 0;
};

/** What a search found, and where it goes on. */
struct tFindData {
  char name[9] = {};       // of the short name, blank-padded
  char extension[4] = {};  // likewise
  uint8_t attributes = 0;
  tFatStamp written;
  uint32_t size = 0;
  std::string longName;  // empty when it has none
  int drive = -1;        // -1: no search is going on

  std::shared_ptr<tFatNode> folder;
  std::optional<tFatName> pattern;
  uint32_t next = 0;  // number of the folder's record to look at
};

struct tFatDeviceInfo {
  uint32_t sectorCount = 0;
  uint32_t cylinders = 0;
  uint32_t heads = 0;
  uint32_t sectorsPerTrack = 0;
  tMediaInfo media;
};

// Open files: at most 20, with handles 0 to 19.

/** A handle, or -1. A new file is read-only when `mode` is 0x80. */
int FatOpen(std::string_view path, uint32_t flags, int mode = 0x100);
/** 0, or -1 when the file's last changes could not be written; it is closed all the same. */
int FatClose(int handle);
/** The number of bytes read, 0 at the end of the file, or -1. */
int32_t FatRead(int handle, void* out, int32_t count);
/** `count`, or -1 when not all could be written: position and size are then as before. The new size
 *  reaches the card with FatFlush or FatClose. */
int32_t FatWrite(int handle, const void* data, int32_t count);
/** The new position, or -1. Files don't grow by seeking: the end of the file is the furthest. */
int64_t FatLseek(int handle, int64_t offset, tFatSeek origin);
bool FatFlush(int handle);
/** Makes a file shorter; it can't be made longer. */
bool FatChsize(int handle, uint32_t size);
int FatFstat(int handle, tFatStat& stat);
/** Adds clusters from one free run to the file. Rule 1 takes the first run that is long enough, 2
 *  the one that fits best, 3 the longest. `clusters`, 0 when there is no such run, or -1. */
int32_t FatPreallocate(int handle, int32_t clusters, int rule);

// Paths.

bool FatMkdir(std::string_view path);
bool FatRmdir(std::string_view path);
bool FatUnlink(std::string_view path);
/** Some handle leads to the file. */
bool FatIsOpen(std::string_view path);
/** Both on one drive; a folder takes all that is in it along. */
bool FatRename(std::string_view from, std::string_view to);
/** A closed file takes the place of another, which need not be there, and is safe from a power cut
 *  then. Wherever the card is pulled or the power fails, `to` is whole, as it was or as it shall be,
 *  and no other name leads to its clusters. `from` may be gone after a failure, too. */
bool FatReplace(std::string_view from, std::string_view to);
bool FatGetAttributes(std::string_view path, uint8_t& attributes);
bool FatSetAttributes(std::string_view path, uint8_t attributes);
int FatStat(std::string_view path, tFatStat& stat);
bool FatIsDirectory(std::string_view path);
bool FatIsLabel(std::string_view path);
bool FatChdir(std::string_view path);
/** The current folder of the path's drive, in short names with a backslash behind each. */
bool FatGetCwd(std::string_view path, std::string& folder);

/** Searches one folder for names with '*' and '?'. False when nothing (more) was found. Files may
 * be opened and deleted while a search goes on. */
bool FatFindFirst(tFindData& found, std::string_view pattern);
bool FatFindNext(tFindData& found);
void FatFindClose(tFindData& found);
/** The long name when there is one. */
std::string FoundName(const tFindData& found);

// Drives: 0 is A, 1 is B.

/** The device behind a drive from now on, null when it is gone. It must outlive its place here.
 *  What was mounted and open on the drive before is dropped without writing. */
void FatAttach(int drive, tSectorDevice* device);
bool FatMount(int drive);
bool FatCheckDrive(int drive);
/** A transfer failed since the device was attached: the drive takes no more until that is done
 *  again. */
bool FatHasFailed(int drive);
/** Drops the volume with all its open files; nothing is written. For media that are gone. */
void FatForceUnmount(int drive);
/** Writes what is open and unmounts. False when the card could not take it: it stays mounted. */
bool FatRelease(int drive);
bool FatFlushDrive(int drive);
int64_t FatFreeSpace(int drive);  // bytes
void FatRecountFree(int drive);
int32_t FatClusterSize(int drive);  // bytes, 0 when not mounted
/** Letters, digits and some signs; the first 11 count. */
bool FatIsLegalLabel(std::string_view label);
bool FatSetLabel(int drive, std::string_view label);
/** Formats with a partition table, as cards are. The drive is unmounted afterwards. */
bool FatReformat(int drive);
/** Formats the whole device as one volume. */
bool FatFormatDrive(int drive, uint32_t sectorOffset);
bool FatGetDeviceInfo(int drive, tFatDeviceInfo& info);
bool FatSetDrive(int drive);
int FatGetDrive();

/** The time that files get which are written from now on. */
void FatSetDateTime(const tDateTime& now);

tFatError FatGetErrno();
