#include "map/database/at5/reader.h"

#include <algorithm>
#include <string>

namespace {
constexpr int kTooLongText = 20000;
/** Leaves positions room to run over the end. */
constexpr std::int32_t kLargestFile = 0x7F000000;
}  // namespace

bool tAT5Reader::Open(std::int32_t id) {
  const bool isOpen = tFileReader::Open(id);
  start = 0;
  end = std::min(Size(), kLargestFile);
  return isOpen;
}

void tAT5Reader::OpenStretch(const tRefArray<std::uint8_t>& bytes, std::int32_t length,
                             std::int32_t filePosition) {
  OpenMemory(bytes, bytes.Size());
  start = filePosition;
  EndAt(length);
}

void tAT5Reader::SeekTo(std::int64_t position) {
  if (position < 0 || position > end) return Fail();
  Seek(static_cast<std::int32_t>(position));
}

std::int32_t tAT5Reader::UInt24() {
  const std::int32_t low = UInt16();
  return low | Byte() << 16;
}

std::int64_t tAT5Reader::UInt40() {
  const std::int64_t low = UInt32();
  return low | std::int64_t{Byte()} << 32;
}

std::int32_t tAT5Reader::Packed() {
  std::int32_t value = 0;
  ReadPackedUInt(value);
  return value;
}

std::int32_t tAT5Reader::PackedSigned() {
  std::int32_t value = 0;
  ReadPackedInt(value);
  return value;
}

tMercatorPoint tAT5Reader::Point() {
  const std::int32_t x = Int32();
  return {Int32(), x};
}

tMercatorRect tAT5Reader::Rect() {
  const auto near = [](std::int32_t v) { return std::clamp(v, -kMercatorPoleY, kMercatorPoleY); };
  const tMercatorPoint first = Point();
  const tMercatorPoint second = Point();
  return {near(first.y), near(first.x), near(second.y), near(second.x)};
}

tMercatorPoint tAT5Reader::LongStep() {
  std::int16_t x = 0, y = 0;
  ReadPackedInt16Pair(x, y);
  return {y, x};
}

int tAT5Reader::TextLength() {
  std::uint16_t length = 0;
  ReadPackedUInt16(length);
  return length < kTooLongText ? Checked(length, 1) : 0;
}

tString tAT5Reader::Text() {
  const auto length = static_cast<std::size_t>(TextLength());
  if (length == 0) return {};
  std::string bytes(length, '\0');
  ReadBytes({reinterpret_cast<std::uint8_t*>(bytes.data()), length});
  return tString::FromMarkupText(bytes);
}

int tAT5Reader::Checked(std::int64_t count, int bytesEach) {
  if (count >= 0 && count * bytesEach <= BytesLeft()) return static_cast<int>(count);
  Fail();
  return 0;
}

void tAT5Reader::ReadIds(std::vector<std::int32_t>& ids) {
  constexpr int kMostIds = 0xFFFF;
  const int count = Count(1);
  if (count > kMostIds) Fail();
  ids.resize(IsGood() ? count : 0);
  for (std::int32_t& id : ids) id = Packed();
}

tRefArray<std::uint8_t> tAT5Reader::Bytes(std::int32_t length, int slack) {
  if (Checked(length, 1) != length) return {};
  tRefArray<std::uint8_t> bytes(length + slack);
  if (!bytes) return {};
  ReadBytes({bytes.Get(), static_cast<std::size_t>(length)});
  std::fill_n(bytes.Get() + length, slack, 0);
  return IsGood() ? bytes : tRefArray<std::uint8_t>();
}
