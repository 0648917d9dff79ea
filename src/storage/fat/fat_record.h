#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "core/date_time.h"
#include "core/little_endian.h"
#include "storage/fat/fat_names.h"

enum tFatAttributes : uint8_t {
  kFatReadOnly = 0x01,
  kFatHidden = 0x02,
  kFatSystem = 0x04,
  kFatLabel = 0x08,
  kFatFolder = 0x10,
  kFatArchive = 0x20,
  kFatLongName = 0x0F,  // all of the first four: not a file but a part of a name
};

/** Time of the last write as a folder stores it. */
struct tFatStamp {
  uint16_t time = 0;  // seconds / 2 + minutes x 32 + hours x 2048
  uint16_t date = 0;  // day + month x 32 + (year - 1980) x 512
};

tFatStamp MakeFatStamp(const tDateTime& time);
/** Seconds since 2000; 0 when it is no date or an older one. */
int32_t SecondsOf(tFatStamp stamp);

/** The 32 bytes that a folder holds for a file. */
struct tFatRecord {
  static constexpr size_t kSize = 32;
  std::array<uint8_t, kSize> bytes{};

  tShortName Name() const;
  void SetName(const tShortName& name);
  uint8_t Attributes() const { return bytes[11]; }
  void SetAttributes(uint8_t attributes) { bytes[11] = attributes; }
  bool IsFolder() const { return Attributes() & kFatFolder; }
  bool IsLabel() const { return Attributes() & kFatLabel; }
  uint32_t FirstCluster() const {
    return LoadLittle<uint16_t>(&bytes[26]) | uint32_t(LoadLittle<uint16_t>(&bytes[20])) << 16;
  }
  void SetFirstCluster(uint32_t cluster);
  uint32_t Size() const { return LoadLittle<uint32_t>(&bytes[28]); }
  void SetSize(uint32_t size) { StoreLittle<uint32_t>(&bytes[28], size); }
  tFatStamp Stamp() const {
    return {LoadLittle<uint16_t>(&bytes[22]), LoadLittle<uint16_t>(&bytes[24])};
  }
  void SetStamp(tFatStamp stamp);
  void ClearAccessDate() { StoreLittle<uint16_t>(&bytes[18], 0); }
};

constexpr uint8_t kRecordEnd = 0x00;  // first byte of the first record that was never used
constexpr uint8_t kRecordDeleted = 0xE5;

/** A long name lies in records before the file's own, 13 characters in each, its end first. */
class tLongNameReader {
 public:
  /** Takes the next record of the folder, one with the attributes kFatLongName. */
  void Add(const uint8_t* record);
  void Clear() { missing = kNothing; }
  /** The name that the collected records give to the file whose own record follows them; empty when
   *  they are left over from another file. */
  std::string NameFor(const uint8_t* record) const;
  /** How many records the name took. */
  uint32_t Records() const { return records; }

 private:
  static constexpr int kNothing = -1;
  int missing = kNothing;  // parts still to come
  uint32_t records = 0;
  uint8_t checksum = 0;
  size_t length = 0;
  std::array<char16_t, 20 * 13> text;
};

constexpr uint32_t LongNameRecords(size_t length) { return uint32_t((length + 12) / 13); }

/** The n-th record (from 1, with the name's beginning) of a long name. */
tFatRecord LongNameRecord(std::u16string_view longName, uint32_t part, const tShortName& shortName);
