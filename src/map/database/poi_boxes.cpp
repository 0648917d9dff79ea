#include <optional>

#include "core/kernel_lock.h"
#include "map/database/poi_overlays.h"
#include "storage/file_reader.h"

namespace {

enum tRecordType { kEnd = 0, kBox = 1, kPoint = 2 };
constexpr int kHeadBytes = 5;
constexpr int kDeepest = 32, kMostBoxes = 20000;

struct tHead {
  int type = kEnd;
  std::int32_t start = 0;
  std::int64_t end = 0;
};

/** Nothing at the end of the file, or for a record that would not lead on. */
std::optional<tHead> ReadHead(tFileReader& in) {
  KernelSafePoint();
  tHead head{.start = in.Position()};
  if (in.Size() - head.start < kHeadBytes) return std::nullopt;
  in.ReadUInt8(head.type).ReadInt32(head.end);
  if (in.IsClosed() || head.end < kHeadBytes) return std::nullopt;
  head.end = std::min<std::int64_t>(head.end + head.start, in.Size());
  return head;
}

tMercatorPoint ReadCorner(tFileReader& in) {
  constexpr double kDegreesPerUnit = 0.00001f;
  std::int32_t longitude = 0, latitude = 0;
  in.ReadInt32(longitude).ReadInt32(latitude);
  return tMercatorPoint(tLatLon::Degrees(latitude * kDegreesPerUnit, longitude * kDegreesPerUnit));
}

tOverlayNode ReadOverlayNode(tFileReader& in, const tHead& box, int depth, int& boxesLeft) {
  --boxesLeft;
  const tMercatorPoint northEast = ReadCorner(in), southWest = ReadCorner(in);
  tOverlayNode node;
  node.place = {southWest.y, southWest.x, northEast.y, northEast.x};
  while (in.Position() < box.end && node.children.size() < 2) {
    const std::optional<tHead> head = ReadHead(in);
    if (!head || head->type == kEnd) break;
    if (head->type != kBox) {
      if (head->type == kPoint && node.firstRecordOffset < 0) node.firstRecordOffset = head->start;
      in.Seek(static_cast<std::int32_t>(head->end));
    } else if (node.firstRecordOffset < 0 && depth < kDeepest && boxesLeft > 0) {
      node.children.push_back(ReadOverlayNode(in, *head, depth + 1, boxesLeft));
    } else {
      in.Seek(head->start);
      break;
    }
  }
  return node;
}

}  // namespace

tOverlayNode ReadOverlayFile(tFileReader& in) {
  const std::optional<tHead> head = ReadHead(in);
  int boxesLeft = kMostBoxes;
  if (head && head->type == kBox) return ReadOverlayNode(in, *head, 1, boxesLeft);
  tOverlayNode root;
  if (head && head->type == kPoint) root.firstRecordOffset = 0;
  return root;
}
