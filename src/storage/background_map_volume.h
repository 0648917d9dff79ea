#pragma once

#include "host/file.h"
#include "storage/volume.h"

/** The maps and demonstrations that the unit was built with: up to ten files, packed in one that
 *  stands next to the program or in the folder above. */
class tBackgroundMapVolume : public tVolume {
 public:
  /** The name of the packed file ends in the instance. */
  tBackgroundMapVolume(int instance, int drive)
      : tVolume(VolumeTypeBackgroundMap, drive), instance(instance) {}

  void Mount() override;
  tString GetLabel() override { return "ROM"; }
  bool Read(tStoredFile& file, int32_t offset, std::span<uint8_t> out) override;

 private:
  void AddPart(int kind, uint32_t start, uint32_t size);

  const int instance;
  host::tFile container;
};
