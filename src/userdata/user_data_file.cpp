#include "userdata/user_data_file.h"

#include <algorithm>

#include "core/checksum.h"
#include "core/kernel_lock.h"
#include "core/settings_record.h"
#include "userdata/route_list.h"
#include "userdata/trail_list.h"
#include "userdata/trail_packing.h"

namespace {

enum class tItemKind : std::uint8_t {
  Waypoint,
  Route,
  Trail,
  TrailPoints,  // of the trail before
  Icon,
};

/** In front of the items; a checksum over head and items follows them. */
struct tFileHead {
  static constexpr std::uint32_t kSignature = 0x4154414E;  // "NATA"
  static constexpr std::size_t kSize = 14;

  std::uint32_t signature = kSignature;
  std::uint16_t version = 0;
  std::int32_t created = 0;
  std::uint32_t length = 0;  // of the items

  void Fields(auto& record) {
    record.UInt32(signature).UInt16(version).Int32(created).UInt32(length);
  }
};
constexpr std::size_t kChecksumSize = 4;

struct tItemHead {
  static constexpr std::size_t kSize = 5;
  tItemKind kind = {};
  std::uint32_t length = 0;
  void Fields(auto& record) { record.UInt8(kind).UInt32(length); }
};

struct tRouteItem {
  tUserData::tRoute route;
  void Fields(auto& record) {
    auto count = static_cast<std::uint16_t>(route.points.size());
    record.Text(route.name).Bool(route.reversed).UInt16(count);
    route.points.resize(std::min<int>(count, tRouteList::kPointLimit));
    record.UInt16(route.points);
  }
};

struct tTrailItem {
  tUserData::tTrail& trail;
  void Fields(auto& record) {
    record.Text(trail.name).Part(trail.style).Bool(trail.visible).Int32(trail.maxPoints);
  }
};

tByteArray BytesOf(auto record) {
  tMemoryStream stream;
  tRecordFields<true> fields(stream);
  record.Fields(fields);
  const auto bytes = stream.Bytes();
  return {bytes.begin(), bytes.end()};
}

template <class T>
T RecordOf(std::span<const std::uint8_t> bytes, T record = {}) {
  tMemoryStream stream(bytes);
  tRecordFields<false> fields(stream);
  record.Fields(fields);
  return record;
}

void Append(tByteArray& file, std::span<const std::uint8_t> bytes) {
  file.insert(file.end(), bytes.begin(), bytes.end());
}

void AppendItem(tByteArray& file, tItemKind kind, std::span<const std::uint8_t> item) {
  Append(file, BytesOf(tItemHead{kind, static_cast<std::uint32_t>(item.size())}));
  Append(file, item);
  KernelSafePoint();
}

/** False when the item cannot be what the store holds. */
bool TakeItem(tItemKind kind, std::span<const std::uint8_t> item, tUserData& data) {
  switch (kind) {
    case tItemKind::Waypoint:
      data.waypoints.push_back(RecordOf<tWaypoint>(item));
      return true;
    case tItemKind::Route: {
      data.routes.push_back(RecordOf<tRouteItem>(item).route);
      const auto exists = [&](int point) {
        return point < static_cast<int>(data.waypoints.size());
      };
      return std::ranges::all_of(data.routes.back().points, exists);
    }
    case tItemKind::Trail: {
      RecordOf(item, tTrailItem{data.trails.emplace_back()});
      return true;
    }
    case tItemKind::TrailPoints:
      return !data.trails.empty() &&
             UnpackTrail(item, data.trails.back().track, tTrailList::kPointLimit);
    case tItemKind::Icon:
      data.icons.push_back(RecordOf<tUserIcon>(item));
      return true;
  }
  return true;  // a kind that came later
}

/** Tells the percentage when it has changed. */
class tSteps {
 public:
  tSteps(const tProgress& progress, std::size_t all) : progress(progress), all(all) {}
  void Reach(std::size_t done) {
    const int percent = all == 0 ? 100 : static_cast<int>(done * 100 / all);
    if (progress && percent != told) progress(told = percent);
  }

 private:
  const tProgress& progress;
  std::size_t all;
  int told = -1;
};

}  // namespace

tByteArray WriteUserDataFile(const tUserData& data, const tUserDataFileOptions& options,
                             const tProgress& progress) {
  tByteArray file(tFileHead::kSize);
  for (tWaypoint waypoint : data.waypoints) {
    if (options.version == tUserDataFileOptions::kOldest) waypoint.depth = tWaypoint::kNoDepth;
    AppendItem(file, tItemKind::Waypoint, BytesOf(waypoint));
  }
  for (const auto& route : data.routes) {
    AppendItem(file, tItemKind::Route, BytesOf(tRouteItem{route}));
  }
  tSteps steps(progress, data.trails.size());  // what takes its time
  for (std::size_t i = 0; i < data.trails.size(); ++i) {
    tUserData::tTrail trail = data.trails[i];
    AppendItem(file, tItemKind::Trail, BytesOf(tTrailItem{trail}));
    AppendItem(file, tItemKind::TrailPoints, PackTrail(trail.track).bytes);
    steps.Reach(i + 1);
  }
  for (const tUserIcon& icon : data.icons) AppendItem(file, tItemKind::Icon, BytesOf(icon));

  const tFileHead head{.version = static_cast<std::uint16_t>(options.version),
                       .created = options.created,
                       .length = static_cast<std::uint32_t>(file.size() - tFileHead::kSize)};
  std::ranges::copy(BytesOf(head), file.begin());
  tByteArray checksum(kChecksumSize);
  StoreLittle(checksum.data(), Crc32(file));
  Append(file, checksum);
  return file;
}

tLoadResult ReadUserDataFile(std::span<const std::uint8_t> bytes, tUserData& data,
                             const tProgress& progress) {
  const auto head = RecordOf<tFileHead>(bytes.first(std::min(bytes.size(), tFileHead::kSize)));
  if (bytes.size() < tFileHead::kSize + kChecksumSize || head.signature != tFileHead::kSignature ||
      head.length > bytes.size() - tFileHead::kSize - kChecksumSize) {
    return kFileDamaged;
  }
  const auto checked = bytes.first(tFileHead::kSize + head.length);
  if (Crc32(checked) != LoadLittle<std::uint32_t>(bytes.data() + checked.size())) {
    return kFileDamaged;
  }
  if (head.version < tUserDataFileOptions::kOldest ||
      head.version > tUserDataFileOptions::kNewest) {
    return kWrongVersion;
  }

  tUserData read;
  tSteps steps(progress, head.length);
  for (auto rest = checked.subspan(tFileHead::kSize); !rest.empty();) {
    if (rest.size() < tItemHead::kSize) return kFileDamaged;
    const auto item = RecordOf<tItemHead>(rest.first(tItemHead::kSize));
    rest = rest.subspan(tItemHead::kSize);
    if (item.length > rest.size()) return kFileDamaged;
    if (!TakeItem(item.kind, rest.first(item.length), read)) return kFileDamaged;
    rest = rest.subspan(item.length);
    steps.Reach(head.length - rest.size());
    KernelSafePoint();
  }
  data = std::move(read);
  return kLoaded;
}
