#pragma once

#include <vector>

#include "storage/volume.h"

/** What lies on a formatted card. The volume has checked names and rights before it calls. */
class tCardFileSystem {
 public:
  virtual ~tCardFileSystem() = default;

  virtual tFileSystem Kind() const = 0;
  virtual int MaxFiles() const = 0;
  virtual int64_t FreeBytes() = 0;
  virtual std::vector<tStoredFile> List() = 0;
  virtual tString GetLabel() = 0;
  virtual tVolumeResult SetLabel(const tString& label) = 0;
  /** Leaves nothing that could be found after the card got another file system. */
  virtual void Erase() {}

  /** Makes the file of that name, open for writing, and completes what the list says of it. */
  virtual tVolumeResult Create(const tString& name, tStoredFile& file) = 0;
  virtual tVolumeResult Delete(const tStoredFile& file) = 0;
  virtual tVolumeResult Rename(tStoredFile& file, const tString& name) = 0;
  virtual bool OpenForReading(tStoredFile&) { return true; }
  virtual void CloseReading(tStoredFile&) {}
  virtual bool OpenForWriting(tStoredFile& file) = 0;
  virtual bool CloseWriting(tStoredFile& file) = 0;
  virtual bool Read(const tStoredFile& file, int32_t offset, std::span<uint8_t> out) = 0;
  virtual bool Write(tStoredFile& file, int32_t offset, std::span<const uint8_t> data) = 0;
};
