// links: test_bench
#include "bench/candump.h"

#include "fuzz/fuzz.h"

/** A line that is taken for a frame says the same when it is written again. */
bool FuzzCandump(std::span<const std::uint8_t> bytes) {
  const auto read = FromCandump({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  if (!read) return true;
  const auto again = FromCandump(ToCandump(*read));
  return again && again->microseconds == read->microseconds && again->frame == read->frame;
}
FUZZ(FuzzCandump, {"(1198238400.123000) can0 09F80123#0102030405060708", "(0.000001) can1 7FF#"})
