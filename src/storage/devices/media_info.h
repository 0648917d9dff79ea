#pragma once

#include <cstdint>
#include <string>

/** What a card tells about its maker and itself. */
struct tMediaInfo {
  bool valid = false;
  uint32_t manufacturerId = 0;
  std::string productName;  // ASCII
  int16_t revisionMajor = 0;
  int16_t revisionMinor = 0;
  int32_t serialNumber = 0;
  int16_t month = 0;  // of manufacture
  int16_t year = 0;
};
