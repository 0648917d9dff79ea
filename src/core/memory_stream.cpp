#include "core/memory_stream.h"

namespace {
constexpr int kFirstSize = 256;
constexpr int kLargestSize = 4096;
}  // namespace

void tMemoryStream::Assign(std::span<const std::uint8_t> bytes) {
  data.assign(bytes.begin(), bytes.end());
  SetBuffer(data.data(), static_cast<int>(data.size()));
  writePos = writeEnd;
}

std::span<const std::uint8_t> tMemoryStream::Bytes() const {
  return {data.data(), static_cast<std::size_t>(writePos)};
}

bool tMemoryStream::Refill() {
  if (readEnd < writePos) {
    readEnd = writePos;
    return true;
  }
  underflow = true;
  return false;
}

bool tMemoryStream::Flush() {
  if (data.size() >= kLargestSize) return false;
  data.resize(data.empty() ? kFirstSize : kLargestSize);
  buffer = data.data();
  writeEnd = static_cast<int>(data.size());
  return true;
}
