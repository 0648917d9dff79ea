#pragma once

#include <array>
#include <optional>
#include <string_view>
#include <vector>

#include "storage/fat/fat_drive.h"
#include "storage/fat/fat_file.h"

/** A place that a path names: the folder, the name in it, and what bears the name there, if
 *  anything does. */
struct tFatTarget {
  tFatNodeRef folder;
  tFatName name;
  std::optional<tFatItem> item;

  tFatDrive& Drive() const { return *folder->drive; }
};

/** All that the calls of fat_files.h work on. The file system lock guards it. */
struct tFatEngine {
  static constexpr int kDrives = 2;
  static constexpr int kOpenFiles = 20;

  std::array<tFatDrive, kDrives> drives;
  std::array<tFatNodeRef, kDrives> currentFolders;  // null: the root folder
  std::array<tFatFile, kOpenFiles> files;
  int currentDrive = 0;
  tFatStamp now = MakeFatStamp({});  // until somebody tells the time
  tFatError error = kFatOk;          // of the last call

  /** The drive, mounted when that is possible; else null with kFatInvalidDrive. */
  tFatDrive* Mounted(int drive);
  /** The file behind a handle; null when the handle is not open. */
  tFatFile* File(int handle);

  /** The file or folder that a whole path names. */
  tFatError Resolve(std::string_view path, tFatNodeRef& node);
  /** The folder part must exist, the last name need not. `target.folder` stays null when it is the
   *  folder part that fails. */
  tFatError Locate(std::string_view path, tWildcards wildcards, tFatTarget& target);

  /** Takes the file from those who keep it open without using it. */
  void DropIdle(const tFatNodeRef& node);

  bool FlushDrive(int drive);
  void Unmount(int drive);

 private:
  struct tPath;
  tFatError Begin(std::string_view path, tPath& parts);
  tFatError Enter(const std::string_view* names, size_t count, tFatNodeRef& node);
};

tFatEngine& FatEngine();

/** Keeps how a call of fat_files.h ended, for FatGetErrno. True when it worked. */
bool EndFatCall(tFatError error);
