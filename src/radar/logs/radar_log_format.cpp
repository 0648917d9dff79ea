#include "radar/logs/radar_log_format.h"

#include <algorithm>
#include <cmath>

#include "core/geo/stream.h"
#include "core/memory_stream.h"

namespace {

// Masks say which fields follow, in the order of their bits.
enum : std::uint32_t { kBegunBit = 1, kBlockSizeBit = 2, kFirstTextBit = 4, kWholeHeader = 0x3FF };
enum : std::uint32_t {
  kTimeBit = 1,
  kPositionBit = 2,
  kAltitudeBit = 4,
  kSpeedBit = 8,
  kCourseBit = 16,
  kDepthBit = 32,
};

constexpr int kFormat = 1;
constexpr int kNavType = 1, kSpokeType = 2;
constexpr std::size_t kSpokeHead = 17;
constexpr int kMostSamples = 1024;

tByteArray Block(const tMemoryStream& stream, int size) {
  tByteArray block(stream.Bytes().begin(), stream.Bytes().end());
  block.resize(size);
  return block;
}

std::optional<tRadarLogRecord> DecodeSpoke(tStream& stream, std::size_t blockSize) {
  tRadarSpoke spoke;
  std::int32_t unused = 0, count = 0;
  stream.ReadInt32(unused).ReadFloat(spoke.angle).ReadFloat(spoke.nauticalMilesPerSample);
  stream.ReadInt32(count);
  if (count < 1 || count > kMostSamples || blockSize <= kSpokeHead) return std::nullopt;
  if (!(spoke.nauticalMilesPerSample > 0) || !std::isfinite(spoke.angle)) return std::nullopt;
  spoke.samples.resize(std::min<std::size_t>(count, blockSize - kSpokeHead));
  stream.ReadBytes(spoke.samples);
  return spoke;
}

std::optional<tRadarLogRecord> DecodeNavRecord(tMemoryStream& stream) {
  tRadarNavRecord record;
  tRadarLogPosition& boat = record.boat;
  std::uint32_t present = 0, valid = 0;
  stream.ReadUInt32(present).ReadUInt32(valid);
  if (present & kTimeBit) stream.ReadUInt32(record.ms);
  if (present & kPositionBit) ReadMercatorPoint(stream, boat.position);
  boat.isValid = (present & valid & kPositionBit) && !stream.Underflow();
  if (present & kAltitudeBit) stream.ReadFloat(boat.altitude.value);
  boat.altitude.isValid = (present & valid & kAltitudeBit) && !stream.Underflow();
  if (present & kSpeedBit) stream.ReadFloat(boat.knots);
  if (present & kCourseBit) stream.ReadFloat(boat.course);
  if (present & kDepthBit) {
    stream.ReadFloat(record.depth.emplace().value);
    record.depth->isValid = valid & kDepthBit;
  }
  if (!std::isfinite(boat.knots + boat.course + boat.altitude.value)) boat = {};
  return record;
}

}  // namespace

tByteArray tRadarLogHeader::Encode() const {
  tMemoryStream stream;
  stream.WriteUInt8(kFormat).WriteUInt8(0).WriteUInt32(kWholeHeader);
  stream.WriteInt32(begun).WriteInt32(blockSize);
  for (const tString& text : texts) stream.WriteString(text.IsEmpty() ? tString("Unknown") : text);
  return {stream.Bytes().begin(), stream.Bytes().end()};
}

std::optional<tRadarLogHeader> tRadarLogHeader::Read(tStream& file) {
  tRadarLogHeader header;
  std::uint32_t format = 0, mask = 0;
  file.ReadUInt16(format).ReadUInt32(mask);
  if (mask & kBegunBit) file.ReadInt32(header.begun);
  if (mask & kBlockSizeBit) file.ReadInt32(header.blockSize);
  for (std::size_t i = 0; i < header.texts.size(); ++i) {
    header.texts[i] = "Unknown";
    if (mask & (kFirstTextBit << i)) file.ReadString(header.texts[i]);
  }
  if (header.blockSize < kSmallestBlock || header.blockSize > kLargestBlock) return std::nullopt;
  return header;
}

tByteArray EncodeSpoke(const tRadarSpoke& spoke, int blockSize) {
  tMemoryStream stream;
  stream.WriteUInt8(kSpokeType).WriteInt32(0);
  stream.WriteFloat(spoke.angle).WriteFloat(spoke.nauticalMilesPerSample);
  stream.WriteInt32(spoke.samples.size()).WriteBytes(spoke.samples);
  return Block(stream, blockSize);
}

tByteArray EncodeNavRecord(const tRadarNavRecord& record, int blockSize) {
  const tRadarLogPosition& boat = record.boat;
  constexpr std::uint32_t kAlways = kTimeBit | kSpeedBit | kCourseBit;
  const auto bitIf = [](bool on, std::uint32_t bit) { return on ? bit : 0; };
  tMemoryStream stream;
  stream.WriteUInt8(kNavType);
  stream.WriteUInt32(kAlways | kPositionBit | kAltitudeBit |
                     bitIf(record.depth.has_value(), kDepthBit));
  stream.WriteUInt32(kAlways | bitIf(boat.isValid, kPositionBit) |
                     bitIf(boat.altitude.isValid, kAltitudeBit) |
                     bitIf(record.depth && record.depth->isValid, kDepthBit));
  WriteMercatorPoint(stream.WriteUInt32(record.ms), boat.position);
  stream.WriteFloat(boat.altitude.value).WriteFloat(boat.knots).WriteFloat(boat.course);
  if (record.depth) stream.WriteFloat(record.depth->value);
  return Block(stream, blockSize);
}

std::optional<tRadarLogRecord> DecodeRadarBlock(std::span<const std::uint8_t> block) {
  tMemoryStream stream(block);
  int type = 0;
  stream.ReadUInt8(type);
  if (type == kNavType) return DecodeNavRecord(stream);
  return type == kSpokeType ? DecodeSpoke(stream, block.size()) : std::nullopt;
}
