#include "core/stream.h"

#include <algorithm>
#include <cstring>
#include <string>

#include "core/text/string.h"

namespace {

constexpr int kLongestText = 1024;

/** Bytes and shift of the packed form that begins with this byte. */
struct tPackedForm {
  int bytes;
  int shift;
};

tPackedForm PackedForm(std::uint8_t first) {
  if (first & 1) return {1, 1};
  if (first & 2) return {2, 2};
  if (first & 4) return {3, 3};
  return {4, 3};
}

}  // namespace

void tStream::SetBuffer(std::uint8_t* bytes, int n) {
  buffer = bytes;
  readPos = writePos = 0;
  readEnd = writeEnd = n;
  overflow = false;
}

bool tStream::ReadMore(int n) {
  while (readEnd - readPos < n) {
    if (!Refill()) return readPastEnd && readEnd - readPos >= n;
  }
  return true;
}

bool tStream::MakeRoom(int n) {
  if (!overflow && Flush() && writeEnd - writePos >= n) return true;
  overflow = true;
  writeEnd = writePos;  // a shorter value behind a lost one would be taken for it
  return false;
}

tStream& tStream::ReadBytes(std::span<std::uint8_t> bytes) {
  while (!bytes.empty() && CanRead(1)) {
    const auto n = std::min<std::size_t>(bytes.size(), readEnd - readPos);
    std::memcpy(bytes.data(), buffer + readPos, n);
    readPos += static_cast<int>(n);
    bytes = bytes.subspan(n);
  }
  return *this;
}

tStream& tStream::WriteBytes(std::span<const std::uint8_t> bytes) {
  while (!bytes.empty() && CanWrite(1)) {
    const auto n = std::min<std::size_t>(bytes.size(), writeEnd - writePos);
    std::memcpy(buffer + writePos, bytes.data(), n);
    writePos += static_cast<int>(n);
    bytes = bytes.subspan(n);
  }
  return *this;
}

tStream& tStream::ReadString(tString& text) {
  std::int32_t n = 0;
  ReadInt32(n);
  char bytes[kLongestText] = {};
  if (n < 0 || n > kLongestText) n = 0;
  ReadBytes({reinterpret_cast<std::uint8_t*>(bytes), static_cast<std::size_t>(n)});
  text = tString::FromMarkupText({bytes, static_cast<std::size_t>(n)});
  return *this;
}

tStream& tStream::WriteString(const tString& text) {
  const std::string bytes = text.ToMarkupText();
  const auto n = std::min<std::size_t>(std::strlen(bytes.c_str()), kLongestText);
  WriteInt32(n);
  return WriteBytes({reinterpret_cast<const std::uint8_t*>(bytes.data()), n});
}

tStream& tStream::ReadPackedInt16(std::int16_t& v) {
  if (!CanRead(3)) return *this;
  const auto first = static_cast<std::int8_t>(buffer[readPos++]);
  if (first == -0x80) return ReadInt16(v);
  v = first;
  return *this;
}

tStream& tStream::ReadPackedUInt16(std::uint16_t& v) {
  if (!CanRead(3)) return *this;
  const std::uint8_t first = buffer[readPos++];
  if (first == 0xFF) return ReadUInt16(v);
  v = first;
  return *this;
}

tStream& tStream::ReadPackedInt16Pair(std::int16_t& a, std::int16_t& b) {
  if (!CanRead(6)) return *this;
  return ReadPackedInt16(a).ReadPackedInt16(b);
}

tStream& tStream::ReadPackedUInt(std::int32_t& v) {
  if (!CanRead(4)) return *this;
  const tPackedForm form = PackedForm(buffer[readPos]);
  const auto stored = LoadLittle<std::uint32_t>(buffer + readPos) << (32 - 8 * form.bytes);
  const std::uint32_t value = stored >> (32 - 8 * form.bytes + form.shift);
  v = value == 0x1FFFFFFF ? -1 : static_cast<std::int32_t>(value);
  readPos += form.bytes;
  return *this;
}

tStream& tStream::ReadPackedInt(std::int32_t& v) {
  if (!CanRead(4)) return *this;
  const tPackedForm form = PackedForm(buffer[readPos]);
  const auto stored = LoadLittle<std::uint32_t>(buffer + readPos) << (32 - 8 * form.bytes);
  v = static_cast<std::int32_t>(stored) >> (32 - 8 * form.bytes + form.shift);
  readPos += form.bytes;
  return *this;
}
