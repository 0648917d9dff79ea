#pragma once

/** Why a call of the file system failed. The numbers are those that FatGetErrno gives out. */
enum tFatError : int {
  kFatOk = 0,
  kFatNotFound = 2,   // also a name that cannot be one
  kFatBadHandle = 9,  // also a handle that was not opened for writing
  kFatAccessRefused = 13,
  kFatExists = 17,
  kFatInvalidArgument = 22,
  kFatTooManyOpenFiles = 24,
  kFatNoSpace = 28,       // also a transfer that failed within an operation
  kFatFileShared = 30,    // a size change of a file that is open more than once
  kFatInvalidDrive = 31,  // also one that cannot be mounted
  kFatNoFileSystem = 301,
  kFatDeviceFailed = 500,
};
