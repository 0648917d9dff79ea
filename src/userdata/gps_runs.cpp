#include "userdata/gps_runs.h"

#include <algorithm>
#include <charconv>
#include <mutex>
#include <utility>

#include "core/geo/view_transform.h"
#include "core/settings_record.h"
#include "core/trace.h"
#include "userdata/card_file.h"

namespace {

const std::string kFolder = "A:\\GPSData\\";
constexpr int kPointSize = 20;
constexpr std::size_t kMostPoints = 50000;  // of all runs, in memory
constexpr std::size_t kWriteAfter = 60 * kPointSize;

tByteArray ReadAll(const std::string& path) {
  tCardFile file(path, kFatRead);
  tByteArray bytes(file.IsOpen() ? std::min<std::int64_t>(file.Size(), kMostPoints * kPointSize)
                                 : 0);
  bytes.resize(std::max(0, file.Read(bytes)));
  return bytes;
}

/** The numbers of the runs on the card, in their order. */
std::vector<int> RunNumbers() {
  std::vector<int> numbers;
  tFindData found;
  for (bool more = FatFindFirst(found, kFolder + "Run*.bin"); more; more = FatFindNext(found)) {
    const std::string name = FoundName(found);
    int number = 0;
    std::from_chars(name.data() + 3, name.data() + name.size(), number);
    if (number > 0) numbers.push_back(number);
  }
  FatFindClose(found);
  std::ranges::sort(numbers);
  return numbers;
}

std::string RunFile(int number) { return kFolder + "Run" + std::to_string(number) + ".bin"; }

std::vector<tGpsRunPoint> ReadRun(int number) {
  tMemoryStream stream(ReadAll(RunFile(number)));
  tRecordFields<false> fields(stream);
  std::vector<tGpsRunPoint> run(stream.Bytes().size() / kPointSize);
  for (tGpsRunPoint& point : run) point.Fields(fields);
  if (!run.empty()) run.front().isStart = true;
  return run;
}

}  // namespace

void tGpsRunsStore::Load() {
  constexpr int kUsualIntervalMs = 1000;
  const bool isWanted = tCardFile(kFolder + "config.bin", kFatRead).IsOpen();
  std::vector<tGpsRunPoint> stored;
  std::string next;
  int interval = kUsualIntervalMs;
  if (isWanted) {
    tMemoryStream(ReadAll(kFolder + "config.bin")).ReadInt32(interval);
    const std::vector<int> numbers = RunNumbers();
    for (auto number = numbers.rbegin(); number != numbers.rend() && stored.size() < kMostPoints;
         ++number) {
      const auto run = ReadRun(*number);
      stored.insert(stored.begin(), run.begin(), run.end());
    }
    next = RunFile(numbers.empty() ? 1 : numbers.back() + 1);
  }
  if (stored.size() > kMostPoints) stored.erase(stored.begin(), stored.end() - kMostPoints);

  std::lock_guard lock(mutex);
  points = std::move(stored);
  unwritten.clear();
  file = next;
  intervalMs = std::max(0, interval);
  hasStarted = false;
}

void tGpsRunsStore::Update(const tGpsRunPoint& fix, std::uint32_t now, std::int32_t zone) {
  {
    std::lock_guard lock(mutex);
    // Fixes do not come on the very millisecond: one that is a little early keeps the beat.
    const int early = intervalMs - static_cast<std::int32_t>(now - lastStored);
    if (file.empty() || (hasStarted && early > std::min(intervalMs / 10, 250))) return;
    lastStored = now + (hasStarted ? std::max(early, 0) : 0);
    tGpsRunPoint point = fix;
    point.isStart = !std::exchange(hasStarted, true);
    points.push_back(point);
    localTime = fix.time + zone;
    if (points.size() > kMostPoints) points.erase(points.begin(), points.end() - kMostPoints / 2);

    tMemoryStream stream;
    tRecordFields<true> fields(stream);
    point.Fields(fields);
    const auto bytes = stream.Bytes();
    unwritten.insert(unwritten.end(), bytes.begin(), bytes.end());
    if (unwritten.size() < kWriteAfter) return;
  }
  Flush();
}

void tGpsRunsStore::Flush() {
  tByteArray bytes;
  std::string path;
  std::int32_t time = 0;
  {
    std::lock_guard lock(mutex);
    bytes = std::exchange(unwritten, {});
    path = file;
    time = localTime;
  }
  if (bytes.empty()) return;
  FatSetDateTime(tDateTime(time));
  tCardFile run(path, kFatWrite | kFatCreate | kFatAppend);
  if (run.IsOpen() && run.Write(bytes) && run.Close()) return;
  DbgPrintf("GPS run: the card takes no more");
  std::lock_guard lock(mutex);
  if (file == path) file.clear();
}

std::vector<tGpsRunPoint> tGpsRunsStore::GetPoints() const {
  std::lock_guard lock(mutex);
  return points;
}

void tGpsRunsStore::ReadPoints(
    const std::function<void(std::span<const tGpsRunPoint>)>& read) const {
  std::lock_guard lock(mutex);
  read(points);
}

std::optional<tGpsRunPoint> tGpsRunsStore::Find(const tViewTransform& view,
                                                const tMercatorPoint& place, int pixels) const {
  const tScreenPoint centre = view.WorldToScreen(place);
  std::lock_guard lock(mutex);
  std::optional<tGpsRunPoint> nearest;
  int shortest = pixels * pixels;
  for (const tGpsRunPoint& point : points) {
    const auto pixel = view.WorldToScreenIfNear(point.position);
    if (!pixel) continue;
    const int dx = pixel->x - centre.x, dy = pixel->y - centre.y;
    if (dx * dx + dy * dy > shortest) continue;
    shortest = dx * dx + dy * dy;
    nearest = point;
  }
  return nearest;
}

tGpsRunsStore& GpsRuns() {
  static tGpsRunsStore runs;
  return runs;
}
