#include "codec/jpeg2000/jpeg2000_tile_decoder.h"

#include <algorithm>
#include <cstring>
#include <mutex>

#include "codec/jpeg2000/jpeg2000.h"
#include "core/heap.h"
#include "core/kernel_lock.h"
#include "kernel/mutex.h"

namespace {

constexpr std::size_t kChunkSize = 2 << 20;  // nearly every tile gets by with one
constexpr std::size_t kMostBytes =
    20 * kChunkSize;  // a damaged tile must not take what others need

constinit tMutex turns;

int32_t GiveWay(void*) {
  KernelSafePoint();
  return 0;
}

/** Whether all channels of the picture stay within the rows of the canvas. */
bool Fits(tJ2kDecoder* decoder, int32_t stride) {
  tJ2kValue channels, width, height;
  if (J2kGetParameter(decoder, kJ2kComponentCount, &channels)) return false;
  for (int32_t channel = 0; channel < channels.number; ++channel) {
    if (J2kGetParameter(decoder, kJ2kWidth, &width, 0, channel) ||
        J2kGetParameter(decoder, kJ2kHeight, &height, 0, channel) || width.number > stride ||
        height.number * stride > tJpeg2000TileDecoder::kPixels) {
      return false;
    }
  }
  return true;
}

}  // namespace

tJpeg2000TileDecoder* tJpeg2000TileDecoder::GetInstance() {
  static tJpeg2000TileDecoder* instance = nullptr;
  const std::lock_guard turn(turns);
  if (!instance) {
    if (void* chunk = DeviceMalloc(kChunkSize)) instance = new tJpeg2000TileDecoder(chunk);
  }
  return instance;
}

void* tJpeg2000TileDecoder::ArenaAlloc(std::size_t size, void* decoder) {
  auto& self = *static_cast<tJpeg2000TileDecoder*>(decoder);
  constexpr std::size_t kAlignment = alignof(std::max_align_t);
  if (size > kMostBytes) return nullptr;
  size = (size + kAlignment - 1) / kAlignment * kAlignment;
  if (self.used + size > kChunkSize) {
    const std::size_t chunkSize = std::max(size, kChunkSize);
    const bool isAllowed = kChunkSize + self.furtherBytes + chunkSize <= kMostBytes;
    void* chunk = isAllowed ? DeviceMalloc(chunkSize) : nullptr;
    if (!chunk) return nullptr;
    self.furtherBytes += chunkSize;
    self.chunks.push_back(chunk);
    self.used = 0;
  }
  void* block = static_cast<uint8_t*>(self.chunks.back()) + self.used;
  self.used += size;
  return block;
}

int32_t tJpeg2000TileDecoder::ArenaFree(void*, void*) { return 0; }

void tJpeg2000TileDecoder::ResetArena() {
  for (; chunks.size() > 1; chunks.pop_back()) DeviceFree(chunks.back());
  used = furtherBytes = 0;
}

uint32_t tJpeg2000TileDecoder::ReadSourceBytes(void* destination, uint32_t offset, uint32_t length,
                                               void* source) {
  const auto& from = *static_cast<const tSource*>(source);
  if (offset >= from.length) return 0;
  const uint32_t count = std::min(length, from.length - offset);
  std::memcpy(destination, from.bytes + offset, count);
  return count;
}

int32_t tJpeg2000TileDecoder::WriteRgb565Row(const void* samples, int32_t channel, int32_t row,
                                             int32_t column, int32_t count, void* canvas) {
  constexpr struct {
    uint8_t kept;
    int8_t up;  // left of where the byte stands; less than 0: right of it
  } kFields[] = {{0xF8, 8}, {0xFC, 3}, {0xF8, -3}};
  if (channel > 2) return 0;
  const auto& to = *static_cast<const tCanvas*>(canvas);
  const auto field = kFields[channel];
  const auto* from = static_cast<const uint8_t*>(samples);
  const int64_t start = int64_t{row} * to.stride + column;
  const int64_t room = std::min<int64_t>(to.stride - column, kPixels - start);
  for (int64_t i = 0; i < std::min<int64_t>(count, room); ++i) {
    const int kept = from[i] & field.kept;
    to.pixels[start + i] |=
        static_cast<uint16_t>(field.up < 0 ? kept >> -field.up : kept << field.up);
  }
  return 0;
}

bool tJpeg2000TileDecoder::DecodeTile(const uint8_t* source, int32_t length, int32_t stride,
                                      uint16_t* output) {
  const std::lock_guard turn(turns);
  std::fill_n(output, kPixels, uint16_t{0});
  tSource from{source, static_cast<uint32_t>(std::max(length, 0))};
  tCanvas to{output, stride};
  tJ2kDecoder* decoder = nullptr;
  J2kCreate(&decoder, {ArenaAlloc, this, ArenaFree, this, ReadSourceBytes, &from});
  bool isDone = false;
  if (decoder && Fits(decoder, stride)) {
    J2kSetParameter(decoder, kJ2kRowFunction, WriteRgb565Row);
    J2kSetParameter(decoder, kJ2kRowArgument, static_cast<void*>(&to));
    J2kSetParameter(decoder, kJ2kAbortFunction, GiveWay);
    isDone = J2kDecode(decoder) == kJ2kOk;
  }
  J2kClose(decoder);
  ResetArena();
  return isDone;
}
