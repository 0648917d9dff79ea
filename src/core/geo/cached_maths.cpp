#include "core/geo/cached_maths.h"

#include <array>
#include <bit>
#include <cmath>
#include <cstdint>

namespace {

using tFunction = double (*)(double);

struct tMemoEntry {
  tFunction function;
  double argument;
  double result;
};

constexpr size_t kEntries = 256;
thread_local std::array<tMemoEntry, kEntries> memo;

template <tFunction kFunction>
double Cached(double argument) {
  // Round numbers differ in their high bits only, computed ones in their low bits.
  const uint64_t bits = std::bit_cast<uint64_t>(argument);
  tMemoEntry& entry = memo[(bits ^ (bits >> 44)) % kEntries];
  if (entry.function != kFunction || entry.argument != argument) {
    entry = {kFunction, argument, kFunction(argument)};
  }
  return entry.result;
}

}  // namespace

double CachedSin(double angle) { return Cached<std::sin>(angle); }
double CachedCos(double angle) { return Cached<std::cos>(angle); }
double CachedTan(double angle) { return Cached<std::tan>(angle); }
double CachedAsin(double value) { return Cached<std::asin>(value); }
double CachedAcos(double value) { return Cached<std::acos>(value); }
double CachedAtan(double value) { return Cached<std::atan>(value); }
double CachedExp(double value) { return Cached<std::exp>(value); }
double CachedSqrt(double value) { return Cached<std::sqrt>(value); }
