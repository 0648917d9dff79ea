#pragma once

#include <string>

#include "host/file.h"
#include "storage/devices/nand_device.h"

/** A flash device of 2 MB in the file "NAND_Flash_File_System.bin" of a folder. */
class tNandFileDevice : public tNandDevice {
 public:
  tNandFileDevice(int instance, int drive, tSectorMemory* memory, std::string folder)
      : tNandDevice(instance, drive, memory), folder(std::move(folder)) {}

 protected:
  void InitializeDevice() override;
  bool ReadDeviceSectors(uint32_t first, int count, uint8_t* out) override;
  bool WriteDeviceSectors(uint32_t first, int count, const uint8_t* data) override;

 private:
  const std::string folder;
  host::tFile file;
};
