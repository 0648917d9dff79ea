#include "map/database/at5/vertex_block.h"

#include "core/kernel_lock.h"

namespace {

constexpr int kMostVertices = 1 << 20;

tAT5AddressInstruction ReadAddressInstruction(tAT5Reader& in, int vertex) {
  constexpr int kLongRun = 15;
  constexpr int kValuesOfKind[16] = {0, 4, 4, 4, 2, 2, 2, 2, 4};
  const std::uint8_t head = in.Byte();
  tAT5AddressInstruction instruction{.vertex = vertex};
  instruction.kind = head >> 4;
  instruction.runLength = (head & kLongRun) == kLongRun ? in.Byte() : head & kLongRun;
  for (int i = 0; i < kValuesOfKind[instruction.kind]; ++i) {
    instruction.values[i] = in.PackedSigned();
  }
  return instruction;
}

}  // namespace

tMercatorPoint tAT5VertexBlock::Advance(const tMercatorPoint& previous, int i) const {
  const auto moved = [&](std::int64_t from, std::int64_t by) {
    return static_cast<std::int32_t>(from + by * scale);
  };
  if (i == 0) return {moved(0, points[0].y), moved(0, points[0].x)};
  return {moved(previous.y, points[i].y), tMercatorPoint::Wrapped(moved(previous.x, points[i].x))};
}

float tAT5VertexBlock::Value(int i) const {
  return i >= std::ssize(values) || values[i] == 0 ? kAT5NoValue : values[i];
}

void tAT5VertexBlock::Read(tAT5Reader& in, std::uint32_t flags) {
  if (flags & 0x1) in.Point();
  if (flags & kValue) in.Fixed24_8();
  if (flags & kAngle) in.Int8();
  if (flags & kPriority) in.Byte();
  if (flags & 0x10) scale = in.UInt16();
  if (flags & kAddresses) ReadAddressInstruction(in, 0);
  if (flags & kMode) mode = in.Byte();
}

void tAT5VertexBlock::ReadBlock(tAT5Reader& in) {
  IsReadAgain() ? ReadVertices(in, in.Count(2)) : ReadObject(in, *this);
}

void tAT5VertexBlock::ReadVertices(tAT5Reader& in, int count) {
  if (count > kMostVertices) in.Fail(), count = 0;
  points.resize(count);
  values.clear(), angles.clear(), priorities.clear(), addresses.clear();
  if (count == 0) return;

  points[0] = in.Point();
  if (!Has(kValue | kAngle | kPriority | kAddresses | kMode)) {
    for (int i = 1; i < count; ++i) points[i] = in.Step();
    return;
  }
  int segmentsLeft = 0;
  for (int i = 0; i < count; ++i) {
    KernelSafePoint();
    if (i > 0) points[i] = in.Step();
    ReadExtras(in, i, segmentsLeft);
  }
}

void tAT5VertexBlock::ReadExtras(tAT5Reader& in, int i, int& segmentsLeft) {
  if (Has(kValue)) {
    values.push_back(i == 0 ? in.Fixed24_8()
                            : values.back() + static_cast<std::uint32_t>(in.Packed()) / 256.0f);
  }
  if (Has(kAngle)) angles.push_back(in.Int8());
  if (Has(kPriority)) priorities.push_back(in.Byte());
  if (Has(kAddresses) && (i == 0 || (i + 1 < Count() && segmentsLeft > 0 && --segmentsLeft == 0))) {
    addresses.push_back(ReadAddressInstruction(in, i));
    segmentsLeft = addresses.back().runLength;
  }
  if (Has(kMode)) mode = in.Byte();
}
