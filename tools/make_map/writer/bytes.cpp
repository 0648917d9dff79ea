#include "make_map/writer/bytes.h"

#include <cmath>
#include <stdexcept>
#include <string>

#include "make_map/writer/text.h"

namespace mapmaker {
namespace {

/** The lowest bits of the first byte tell how many bytes there are. */
struct tPackedForm {
  int width, shift, mark;
  int Bits() const { return 8 * width - shift; }
};
constexpr tPackedForm kPackedForms[] = {{1, 1, 1}, {2, 2, 2}, {3, 3, 4}, {4, 3, 0}};

[[noreturn]] void TooLarge(int64_t value) {
  throw std::range_error("a map file has no room for the value " + std::to_string(value));
}

}  // namespace

tBytes& tBytes::Little(int64_t value, int width) {
  const int64_t limit = int64_t{1} << 8 * width;
  if (value >= limit || value < -limit / 2) TooLarge(value);
  for (int i = 0; i < width; ++i) bytes.push_back(static_cast<uint8_t>(value >> 8 * i));
  return *this;
}

tBytes& tBytes::Packed(int64_t value, int atLeast) {
  for (const tPackedForm& form : kPackedForms) {
    if (form.width >= atLeast && value >> form.Bits() == 0) {
      return Little(value << form.shift | form.mark, form.width);
    }
  }
  TooLarge(value);
}

tBytes& tBytes::PackedSigned(int64_t value) {
  for (const tPackedForm& form : kPackedForms) {
    const int64_t half = int64_t{1} << (form.Bits() - 1);
    if (-half <= value && value < half) return Little(value << form.shift | form.mark, form.width);
  }
  TooLarge(value);
}

tBytes& tBytes::PackedList(std::span<const int> values) {
  Packed(values.size());
  for (int value : values) Packed(value);
  return *this;
}

tBytes& tBytes::Step(int64_t value) {
  if (std::abs(value) > INT16_MAX) TooLarge(value);
  return std::abs(value) <= INT8_MAX ? U8(value) : U8(0x80).U16(value);
}

tBytes& tBytes::Fixed8_8(double value) { return U16(std::llround(value * 0x100)); }
tBytes& tBytes::Fixed16_8(double value) { return U24(std::llround(value * 0x100)); }
tBytes& tBytes::Fixed24_8(double value) { return U32(std::llround(value * 0x100)); }
tBytes& tBytes::Fixed16_16(double value) { return U32(std::llround(value * 0x10000)); }

tBytes& tBytes::Text(std::string_view utf8) {
  constexpr size_t kLongest = 19999;
  const std::string text = MarkupText(utf8);
  if (text.size() > kLongest) TooLarge(text.size());
  text.size() < 0xFF ? U8(text.size()) : U8(0xFF).U16(text.size());
  bytes.insert(bytes.end(), text.begin(), text.end());
  return *this;
}

tBytes& tBytes::Append(std::span<const uint8_t> more) {
  bytes.insert(bytes.end(), more.begin(), more.end());
  return *this;
}

tBytes& tBytes::FillTo(size_t size) {
  if (size < bytes.size()) TooLarge(bytes.size());
  bytes.resize(size);
  return *this;
}

tBytes& tOffsetTable::Next() {
  offsets.push_back(records.Size());
  return records;
}

tBytes tOffsetTable::Bytes() const {
  tBytes out;
  out.Packed(offsets.size());
  for (size_t offset : offsets) out.U32(offset);
  return out.Append(records);
}

}  // namespace mapmaker
