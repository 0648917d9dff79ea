#include "userdata/adaptive_bits.h"

#include <algorithm>
#include <utility>

namespace {
constexpr std::uint32_t kSmallestRange = 1 << 24;
constexpr int kEvenBits = 16;  // that even the smallest range can tell apart
}  // namespace

void tBitPacker::Put(tBitLikelihood& likelihood, bool bit) {
  const std::uint32_t zero = likelihood.ShareOfZero(range);
  if (bit) {
    low += zero;
    range -= zero;
  } else {
    range = zero;
  }
  likelihood.Learn(bit);
  while (range < kSmallestRange) Shift();
}

void tBitPacker::PutEven(std::uint32_t value, int bits) {
  for (; bits > 0; bits -= kEvenBits) {
    const int count = std::min(bits, kEvenBits);
    range >>= count;
    low += std::uint64_t{range} * (value >> (bits - count) & ((1U << count) - 1));
    while (range < kSmallestRange) Shift();
  }
}

/** Moves the highest byte out. A sum that has run over 32 bits adds one to the bytes before. */
void tBitPacker::Shift() {
  const bool carry = low > UINT32_MAX;
  const auto top = static_cast<std::uint8_t>(low >> 24);
  if (top != 0xFF || carry) {
    if (!isFirst) bytes.push_back(static_cast<std::uint8_t>(held + carry));
    for (; pending > 0; --pending) bytes.push_back(carry ? 0x00 : 0xFF);
    held = top;
    isFirst = false;
  } else {
    ++pending;
  }
  low = (low & 0x00FFFFFF) << 8;
  range <<= 8;
}

tByteArray tBitPacker::Finish() {
  for (int i = 0; i < kTail; ++i) Shift();
  return std::move(bytes);
}

tBitUnpacker::tBitUnpacker(std::span<const std::uint8_t> bytes) : rest(bytes) {
  for (int i = 0; i < 4; ++i) Fill();
  range = UINT32_MAX;
}

void tBitUnpacker::Fill() {
  std::uint8_t next = 0;
  if (rest.empty()) {
    ranOut = true;
  } else {
    next = rest.front();
    rest = rest.subspan(1);
  }
  code = code << 8 | next;
  range <<= 8;
}

bool tBitUnpacker::Take(tBitLikelihood& likelihood) {
  const std::uint32_t zero = likelihood.ShareOfZero(range);
  const bool bit = code >= zero;
  if (bit) {
    code -= zero;
    range -= zero;
  } else {
    range = zero;
  }
  likelihood.Learn(bit);
  while (range < kSmallestRange) Fill();
  return bit;
}

std::uint32_t tBitUnpacker::TakeEven(int bits) {
  std::uint32_t value = 0;
  for (; bits > 0; bits -= kEvenBits) {
    const int count = std::min(bits, kEvenBits);
    range >>= count;
    const std::uint32_t taken = std::min(code / range, (1U << count) - 1);
    code -= taken * range;
    value = value << count | taken;
    while (range < kSmallestRange) Fill();
  }
  return value;
}
