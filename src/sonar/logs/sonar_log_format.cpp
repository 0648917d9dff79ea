#include "sonar/logs/sonar_log_format.h"

#include <algorithm>
#include <cmath>

#include "core/echo_codec.h"
#include "core/memory_stream.h"

namespace {

constexpr int kVersion = 1;
/** From here on the first word of a file is no version but the size of its records. */
constexpr int kSmallestOldRecord = 101;

enum tFlag : unsigned {
  kTrailingWords = 7,  // how many words follow the bottom's: unknown ones, time and motion
  kHasUpperLimit = 1 << 3,
  kHasTemperature = 1 << 4,  // and the next two
  kHasWaterSpeed = 1 << 7,
  kHasPosition = 1 << 8,
  kNoDepth = 1 << 9,
  kHasSurfaceEnd = 1 << 10,
  kHasBottomTop = 1 << 11,
  kIs50kHz = 1 << 12,
  kHasTime = 1 << 13,
  kHasMotion = 1 << 14,
};
constexpr int kMotionWords = 3;
constexpr float kNoAltitude = -10000;

/** Beyond any depth, speed and temperature; what is no number is not below it either. */
bool IsReading(float value) { return std::abs(value) < 100000; }

tByteArray BytesOf(const tMemoryStream& stream) {
  return {stream.Bytes().begin(), stream.Bytes().end()};
}

void EncodePingHeader(const tSonarPingHeader& ping, tStream& record) {
  unsigned flags = (ping.depth.isValid ? 0U : kNoDepth) | (ping.is50kHz ? kIs50kHz : 0U);
  tMemoryStream fields;
  const auto put = [&](unsigned flag, const std::optional<float>& value) {
    if (!value) return;
    flags |= flag;
    fields.WriteFloat(*value);
  };
  if (ping.span.upper != 0) put(kHasUpperLimit, ping.span.upper);
  for (std::size_t i = 0; i < ping.celsius.size(); ++i) put(kHasTemperature << i, ping.celsius[i]);
  put(kHasWaterSpeed, ping.waterKnots);
  if (ping.position) {
    flags |= kHasPosition;
    fields.WriteInt32(ping.position->y).WriteInt32(ping.position->x);
  }
  put(kHasSurfaceEnd, ping.surfaceEnd);
  put(kHasBottomTop, ping.bottomTop);
  if (ping.ms) {
    flags += kHasTime + 1;
    fields.WriteUInt32(*ping.ms);
  }
  if (const auto& motion = ping.motion) {
    flags += kHasMotion + kMotionWords;
    fields.WriteFloat(motion->knots).WriteFloat(motion->course);
    fields.WriteFloat(motion->altitude.isValid ? motion->altitude.value : kNoAltitude);
  }
  record.WriteUInt16(flags).WriteFloat(ping.span.lower).WriteFloat(ping.depth.value);
  record.WriteBytes(fields.Bytes());
}

/** Gives the header's length, or nothing when its flags contradict each other. */
std::optional<int> DecodePingHeader(tStream& record, tSonarPingHeader& ping) {
  unsigned flags = 0;
  record.ReadUInt16(flags).ReadFloat(ping.span.lower).ReadFloat(ping.depth.value);
  const int unknownWords = static_cast<int>(flags & kTrailingWords) - (flags & kHasTime ? 1 : 0) -
                           (flags & kHasMotion ? kMotionWords : 0);
  if (unknownWords < 0) return std::nullopt;
  if (!IsReading(ping.depth.value)) {
    ping.depth = {};
  } else {
    ping.depth.isValid = !(flags & kNoDepth);
  }
  ping.is50kHz = flags & kIs50kHz;

  int length = 10;
  const auto word = [&](auto value) {
    length += 4;
    record.Read<decltype(value)>(value);
    return value;
  };
  const auto take = [&](unsigned flag) -> std::optional<float> {
    if (!(flags & flag)) return std::nullopt;
    const float value = word(0.0F);
    return IsReading(value) ? std::optional(value) : std::nullopt;
  };
  if (flags & kHasUpperLimit) ping.span.upper = word(0.0F);
  for (std::size_t i = 0; i < ping.celsius.size(); ++i)
    ping.celsius[i] = take(kHasTemperature << i);
  ping.waterKnots = take(kHasWaterSpeed);
  if (flags & kHasPosition) ping.position = tMercatorPoint{word(0), word(0)};
  ping.surfaceEnd = take(kHasSurfaceEnd);
  ping.bottomTop = take(kHasBottomTop);
  for (int i = 0; i < unknownWords; ++i) word(0);
  if (flags & kHasTime) ping.ms = word(0U);
  const auto knots = take(kHasMotion), course = take(kHasMotion), altitude = take(kHasMotion);
  if (knots && course) {
    ping.motion = {*knots, *course};
    if (altitude && altitude != kNoAltitude) ping.motion->altitude = {*altitude, true};
  }
  return length;
}

bool IsUsable(const tSonarPingHeader& ping) {
  const auto [upper, lower] = ping.span;
  return upper >= 0 && lower > upper && lower > 5 && IsReading(lower) &&
         (!ping.position || std::abs(std::int64_t{ping.position->x}) <= kMercatorMaxX);
}

/** A ping that had no room in its record ends higher up. */
void ReadPlainSamples(tStream& record, int room, tLoggedPing& ping) {
  int count = 0;
  record.ReadInt16(count);
  room -= 2;
  if (count < 1 || room < 1) return;
  if (count > room) {
    ping.span.lower -=
        ping.span.Height() * static_cast<float>(count - room) / static_cast<float>(count);
  }
  ping.samples.resize(std::min(count, room));
  record.ReadBytes(ping.samples);
}

}  // namespace

tSonarLogHeader tSonarLogHeader::For(int recordSize) {
  return {recordSize, recordSize <= kPingSamples ? kEchoBlock : 0};
}

tByteArray tSonarLogHeader::Encode() const {
  tMemoryStream header;
  header.WriteInt16(kVersion).WriteInt16(0).WriteInt16(recordSize).WriteInt32(compressedSamples);
  return BytesOf(header);
}

std::optional<tSonarLogHeader> tSonarLogHeader::Read(tStream& file) {
  tSonarLogHeader header;
  int version = 0, unused = 0;
  file.ReadInt16(version);
  if (version >= kSmallestOldRecord) {
    header.recordSize = version;
  } else if (version <= kVersion) {
    file.ReadInt16(unused).ReadInt16(header.recordSize);
  }
  file.ReadInt32(header.compressedSamples);
  const int samples = header.compressedSamples;
  const bool isSound = header.recordSize >= kSmallestRecord &&
                       header.recordSize <= kLargestRecord &&
                       (samples == 0 || samples == kEchoBlock || samples == 2 * kEchoBlock);
  return isSound ? std::optional(header) : std::nullopt;
}

tByteArray EncodePing(const tSonarLogHeader& log, const tSonarPingHeader& ping,
                      std::span<const std::uint8_t> samples) {
  tMemoryStream record;
  EncodePingHeader(ping, record);
  const int room = log.recordSize - static_cast<int>(record.Bytes().size());
  if (log.compressedSamples == 0) {
    record.WriteInt16(samples.size()).WriteBytes(samples);
  } else {
    std::vector<std::int32_t> values(log.compressedSamples);
    ResampleEcho(samples, values);
    CompressEcho(values, room, record);
  }
  tByteArray bytes = BytesOf(record);
  bytes.resize(log.recordSize);
  return bytes;
}

std::optional<tLoggedPing> DecodePing(const tSonarLogHeader& log,
                                      std::span<const std::uint8_t> bytes) {
  tMemoryStream record(bytes);
  tLoggedPing ping;
  const std::optional<int> length = DecodePingHeader(record, ping);
  if (!length || !IsUsable(ping)) return std::nullopt;
  const int room = static_cast<int>(bytes.size()) - *length;
  if (log.compressedSamples == 0) {
    ReadPlainSamples(record, room, ping);
  } else {
    ping.samples = DecompressEcho(record, room, log.compressedSamples);
  }
  if (ping.samples.empty()) return std::nullopt;
  return ping;
}
