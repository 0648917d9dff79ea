#pragma once

#include <string>

#include "storage/host_file_volume.h"

/** Files from anywhere on the PC, named one a line in a list. */
class tRegistryVolume : public tHostFileVolume {
 public:
  explicit tRegistryVolume(int drive) : tHostFileVolume(VolumeTypeRegistry, drive) {}

  /** For all such drives; empty for none. They show the files at once. */
  static void SetRegistryList(const std::string& path);

  bool IsMediaPresent() override { return GetMediaId() != -1; }
  int32_t GetMediaId() override;
  void Mount() override;
  tString GetLabel() override { return "Registry Device"; }
};
