#include <cstdlib>
#include <optional>

#include "core/kernel_lock.h"
#include "core/text/text_line.h"
#include "map/database/poi_overlays.h"
#include "storage/file_reader.h"

namespace {

enum tRecordType { kBox = 1, kPoint = 2 };
constexpr std::int32_t kHeadBytes = 5, kBoxBytes = 21, kPlaceBytes = 8, kLongestName = 255;

/** Nothing when it lies nowhere on earth. */
std::optional<tPoiRecord> ReadPoint(tFileReader& in, std::int32_t nameBytes) {
  constexpr double kDegreesPerUnit = 0.00001;
  constexpr int kPole = 9'000'000, kHalfRound = 18'000'000;
  std::int32_t longitude = 0, latitude = 0;
  in.ReadInt32(longitude).ReadInt32(latitude);
  if (std::abs(std::int64_t{latitude}) > kPole || std::abs(std::int64_t{longitude}) > kHalfRound)
    return std::nullopt;
  std::vector<std::uint8_t> name(std::min(nameBytes, kLongestName));
  in.ReadBytes(name);
  tPoiRecord point;
  point.position =
      tMercatorPoint(tLatLon::Degrees(latitude * kDegreesPerUnit, longitude * kDegreesPerUnit));
  point.name = FieldText(std::string(name.begin(), std::ranges::find(name, 0)));
  return point;
}

}  // namespace

void ReadPoiBoxes(tFileReader& in, const std::function<bool(const tPoiRecord&)>& keep) {
  for (std::int64_t at = 0; at + kHeadBytes <= in.Size();) {
    KernelSafePoint();
    int type = 0;
    std::int32_t length = 0;
    in.Seek(static_cast<std::int32_t>(at));
    in.ReadUInt8(type).ReadInt32(length);
    if (type == kBox) length = kBoxBytes;  // what it holds follows as records of their own
    if (in.IsClosed() || length < kHeadBytes || at + length > in.Size()) return;
    const std::int32_t nameBytes = length - kHeadBytes - kPlaceBytes;
    if (type == kPoint && nameBytes >= 0) {
      const std::optional<tPoiRecord> point = ReadPoint(in, nameBytes);
      if (point && !keep(*point)) return;
    }
    at += length;
  }
}
