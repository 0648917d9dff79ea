#pragma once

#include <string>

#include "host/file.h"
#include "storage/devices/nand_device.h"

/** A partition of a disk: of the image "DriveImage.bin" in a folder or of the PC's first removable
 *  disk. Its first unit is the first partition, its second one the second. Never written to. */
class tHostDriveDevice : public tNandDevice {
 public:
  /** Without a folder it is the removable disk. */
  tHostDriveDevice(int instance, int drive, tSectorMemory* memory, std::string imageFolder = {})
      : tNandDevice(instance, drive, memory), imageFolder(std::move(imageFolder)) {}

 protected:
  void InitializeDevice() override;
  bool ReadDeviceSectors(uint32_t first, int count, uint8_t* out) override;
  bool WriteDeviceSectors(uint32_t, int, const uint8_t*) override { return false; }

 private:
  const std::string imageFolder;
  host::tFile disk;
};
