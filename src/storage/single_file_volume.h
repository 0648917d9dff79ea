#pragma once

#include <string>

#include "storage/host_file_volume.h"

/** One file of the PC, chosen while the unit runs. */
class tSingleFileVolume : public tHostFileVolume {
 public:
  explicit tSingleFileVolume(int drive) : tHostFileVolume(VolumeTypeSingleFile, drive) {}

  /** An empty path for none. The drive shows it at once. */
  void SelectFile(const std::string& path);

  int32_t GetMediaId() override { return selections; }
  void Mount() override;
  tString GetLabel() override { return "Single File Device"; }
  /** Whatever the name, it is the chosen file that is written. */
  tVolumeResult CreateFile(const tNewFile& wanted, int32_t& fileId) override;
  bool OpenForWriting(tStoredFile&) override;

 private:
  std::string selected;
  int32_t selections = 0;
};
