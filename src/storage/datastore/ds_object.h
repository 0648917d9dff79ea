#pragma once

#include <cstdint>
#include <optional>
#include <span>

/** What an object of the data store holds. The numbers stand in the flash. */
enum class tDSType : std::uint8_t {
  Waypoint = 0,
  Icon = 1,
  Route = 2,
  TrailHeader = 3,
  TrailChunk = 4,
  PageMode = 5,
  PageGroup = 6,
  Setting = 7,  // begins with the record's number, 16 bits
  Selections = 8,
  MapLayers = 10,
};
constexpr int kDSTypes = 12;

/** An object as it lies in the flash: 'Z', the type, the payload's length (16 bits), the payload,
 *  and a 16-bit checksum over all these. */
struct tDSObject {
  static constexpr int kHeader = 4;
  static constexpr int kFrame = kHeader + 2;
  static constexpr int kLargest = 4096;
  static constexpr int kLongestPayload = kLargest - kFrame;

  int address;
  tDSType type;
  int length;  // of the payload

  int Size() const { return length + kFrame; }
  int End() const { return address + Size(); }
};

/** The sound object at an address of the flash. Without one the trace says what is wrong there. */
std::optional<tDSObject> ReadObject(std::span<const std::uint8_t> flash, int address);
/** The first sound object that begins at `from` or later, and before `end`. */
std::optional<tDSObject> FindObject(std::span<const std::uint8_t> flash, int from, int end);

/** Puts header and checksum round the payload at `bytes + kHeader`. Returns the object's size. */
int FrameObject(std::uint8_t* bytes, tDSType type, int length);
