#include "map/chart_engine/file/record.h"

#include "core/kernel_lock.h"

namespace chart {

tRecord ReadRecord(tCursor& in, uint32_t fileSize) {
  tRecord record{in.U16()};
  const uint32_t length = in.Unsigned(record.CountWidth());
  record.start = record.end = in.Position();
  if (record.Type() == tRecord::kLink) return record;
  if (length > fileSize - record.start) in.Fail();
  record.end += length;
  return in ? record : tRecord{};
}

std::optional<tRecord> FindRecord(tChartBytes& bytes, tRecord::tType type) {
  constexpr uint32_t kShortestRecord = 3;
  tCursor in(bytes, 0);
  // A chain with more records than the file can hold runs in a circle.
  for (uint32_t left = bytes.Size() / kShortestRecord; in && left > 0; --left) {
    KernelSafePoint();
    const tRecord record = ReadRecord(in, bytes.Size());
    if (record.Type() == type && record.IsMarked()) return record;
    in.Seek(record.Type() == tRecord::kLink ? in.U32() : record.end);
  }
  return {};
}

}  // namespace chart
