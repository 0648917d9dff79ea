#include "storage/fat/fat_record.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr uint8_t kLastPart = 0x40;
constexpr uint32_t kCharactersPerPart = 13;
constexpr uint8_t kCharacterPlaces[kCharactersPerPart] = {1,  3,  5,  7,  9,  14, 16,
                                                          18, 20, 22, 24, 28, 30};
constexpr uint8_t kStandsForDeleted = 0x05;  // a name may begin with the character 0xE5

uint8_t Checksum(const uint8_t* shortName) {
  uint8_t sum = 0;
  for (size_t i = 0; i < std::tuple_size_v<tShortName>; i++)
    sum = uint8_t((sum << 7 | sum >> 1) + shortName[i]);
  return sum;
}

}  // namespace

tFatStamp MakeFatStamp(const tDateTime& time) {
  return {uint16_t(time.second / 2 + time.minute * 32 + time.hour * 2048),
          uint16_t(time.day + time.month * 32 + (time.year - 1980) % 128 * 512)};
}

int32_t SecondsOf(tFatStamp stamp) {
  tDateTime time;
  time.second = stamp.time % 32 * 2;
  time.minute = stamp.time / 32 % 64;
  time.hour = stamp.time / 2048;
  time.day = stamp.date % 32;
  time.month = stamp.date / 32 % 16;
  time.year = 1980 + stamp.date / 512;
  const bool isDate = time.month >= 1 && time.month <= 12 && time.day >= 1 &&
                      time.day <= DaysInMonth(time.month, time.year) && time.hour < 24 &&
                      time.minute < 60 && time.second < 60;
  return isDate && time.year >= 2000 ? time.ToSeconds() : 0;
}

tShortName tFatRecord::Name() const {
  tShortName name;
  std::memcpy(name.data(), bytes.data(), name.size());
  if (bytes[0] == kStandsForDeleted) name[0] = char(kRecordDeleted);
  return name;
}

void tFatRecord::SetName(const tShortName& name) {
  std::memcpy(bytes.data(), name.data(), name.size());
  if (bytes[0] == kRecordDeleted) bytes[0] = kStandsForDeleted;
}

void tFatRecord::SetFirstCluster(uint32_t cluster) {
  StoreLittle<uint16_t>(&bytes[26], uint16_t(cluster));
  StoreLittle<uint16_t>(&bytes[20], uint16_t(cluster >> 16));
}

void tFatRecord::SetStamp(tFatStamp stamp) {
  StoreLittle<uint16_t>(&bytes[22], stamp.time);
  StoreLittle<uint16_t>(&bytes[24], stamp.date);
}

void tLongNameReader::Add(const uint8_t* record) {
  const int part = record[0] & ~kLastPart;
  if (record[0] & kLastPart) {
    if (part < 1 || part > int(text.size() / kCharactersPerPart)) return Clear();
    records = uint32_t(part);
    checksum = record[13];
    length = size_t(part) * kCharactersPerPart;
  } else if (part == 0 || part != missing || record[13] != checksum) {
    return Clear();
  }
  missing = part - 1;
  char16_t* out = &text[size_t(missing) * kCharactersPerPart];
  for (uint32_t i = 0; i < kCharactersPerPart; i++) {
    const uint16_t unit = LoadLittle<uint16_t>(record + kCharacterPlaces[i]);
    if (unit == 0x0000 || unit == 0xFFFF) {
      length = std::min(length, size_t(out - text.data()) + i);
      break;
    }
    out[i] = unit;
  }
}

std::string tLongNameReader::NameFor(const uint8_t* record) const {
  if (missing != 0 || checksum != Checksum(record)) return {};
  return FromLongName({text.data(), length});
}

tFatRecord LongNameRecord(std::u16string_view longName, uint32_t part,
                          const tShortName& shortName) {
  tFatRecord own;
  own.SetName(shortName);

  tFatRecord record;
  const size_t first = (part - 1) * kCharactersPerPart;
  record.bytes[0] = uint8_t(part | (longName.size() <= first + kCharactersPerPart ? kLastPart : 0));
  record.SetAttributes(kFatLongName);
  record.bytes[13] = Checksum(own.bytes.data());
  for (uint32_t i = 0; i < kCharactersPerPart; i++) {
    const size_t at = first + i;
    const char16_t unit = at < longName.size() ? longName[at] : at == longName.size() ? 0 : 0xFFFF;
    StoreLittle<uint16_t>(&record.bytes[kCharacterPlaces[i]], unit);
  }
  return record;
}
