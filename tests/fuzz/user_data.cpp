// links: userdata
#include "core/checksum.h"
#include "fuzz/fuzz.h"
#include "userdata/data_storage.h"
#include "userdata/gpx_file.h"

namespace {

/** Whether the store can take it, apart from its limits. */
bool IsSound(const tUserData& data) {
  for (const auto& route : data.routes) {
    for (const int point : route.points) {
      if (point < 0 || point >= static_cast<int>(data.waypoints.size())) return false;
    }
  }
  for (const auto& trail : data.trails) {
    if (trail.track.Count() > tTrailList::kPointLimit) return false;
  }
  return true;
}

std::string UserDataFile() {
  tUserData data;
  data.waypoints.resize(3);
  data.waypoints[0].name = "Harbour";
  data.routes.push_back({"Home", false, {0, 2, 1}});
  data.trails.emplace_back();
  for (int i = 0; i < 50; ++i) data.trails[0].track.Append({i * i, i * 7}, i != 9);
  data.icons.push_back({{1, 2}, 10007});
  const tByteArray file = WriteUserDataFile(data);
  return {file.begin(), file.end()};
}

}  // namespace

/** A file whose checksum happens to be right gives sound data, too. */
bool FuzzUserDataFile(std::span<const std::uint8_t> bytes) {
  constexpr std::size_t kChecksumSize = 4;
  tByteArray file(bytes.begin(), bytes.end());
  if (file.size() > kChecksumSize) {
    const std::size_t checked = file.size() - kChecksumSize;
    StoreLittle(&file[checked], Crc32(std::span(file).first(checked)));
  }
  tUserData data;
  return ReadUserDataFile(file, data) == kLoaded ? IsSound(data) : data == tUserData();
}
FUZZ(FuzzUserDataFile, {UserDataFile()})

bool FuzzGpxFile(std::span<const std::uint8_t> bytes) {
  tUserData data;
  tUserDataCount leftOut;
  const auto read = [&bytes](std::span<std::uint8_t> to) {
    const std::size_t count = std::min(bytes.size(), to.size());
    std::ranges::copy(bytes.first(count), to.begin());
    bytes = bytes.subspan(count);
    return static_cast<int>(count);
  };
  const auto size = static_cast<std::int64_t>(bytes.size());
  return ReadGpxFile(read, size, data, leftOut) == kLoaded ? IsSound(data) : data == tUserData();
}
FUZZ(FuzzGpxFile,
     {"<?xml version='1.0'?><gpx><wpt lat='1.5' lon='-2e0'><ele>1</ele><name>A</name>"
      "<time>2008-06-15T12:30:00+02:00</time></wpt><rte><rtept lat='1.5' lon='-2'><name>A</name>"
      "</rtept><rtept lat='3' lon='4'/></rte><trk><trkseg><trkpt lat='1' lon='2'/></trkseg></trk>"
      "</gpx>",
      "<?xml version='1.0'?><loc><waypoint><name id='G'>A</name><coord lat='1' lon='2'/>"
      "</waypoint></loc>"})

/** An object that is whole but says anything: type, then payload. The store starts all the same,
 * and every list can be walked. */
bool FuzzStoredObject(std::span<const std::uint8_t> bytes) {
  if (bytes.empty() || bytes[0] >= kDSTypes) return true;
  static tDSStore flash;
  flash.EraseAll();
  flash.BeginObject(static_cast<tDSType>(bytes[0]));
  flash.WriteBytes(bytes.subspan(1));
  flash.CommitObject();
  tDataStorage store(flash);
  for (int i = 0; i < store.GetRouteCount(); ++i) store.GetRoutePoint(store.GetRouteAt(i), 0);
  for (int i = 0; i < store.GetTrailCount(); ++i) {
    const int id = store.GetTrailAt(i);
    if (!store.GetTrailPoints(id, 0, store.GetTrailPointCount(id))) return false;
  }
  return store.SaveAll() == kStored;
}
FUZZ(FuzzStoredObject, [] {
  std::vector<std::string> seeds;
  for (char type = 0; type < kDSTypes; ++type) {
    seeds.push_back(std::string{type} + std::string("\0\0\0\0\0\0\1\0\0\0A\1\0\2\0\0\0\3\0", 19));
  }
  return seeds;
}())
