#pragma once

#include "host/file.h"
#include "storage/volume.h"

/** Base of the drives that show files of the PC as they are. */
class tHostFileVolume : public tVolume {
 public:
  using tVolume::tVolume;

  void Reset() override;
  bool OpenForReading(tStoredFile& file) override;
  bool CloseWriting(tStoredFile& file) override;
  bool Read(tStoredFile& file, int32_t offset, std::span<uint8_t> out) override;
  bool Write(tStoredFile& file, int32_t offset, std::span<const uint8_t> data) override;

 protected:
  /** What the list says of a file of the PC. */
  tStoredFile Describe(const std::string& path);
  /** Open for writing while somebody writes it. */
  host::tFile& FileOf(const tStoredFile& file);
  void CloseFile();

 private:
  // Opening takes longer than reading, and most of the time one file is read on and on.
  host::tFile open;
  int32_t openId = tFileInfo::kNoFile;
};
