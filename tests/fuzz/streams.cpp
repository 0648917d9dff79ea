// links: core
#include "core/memory_stream.h"
#include "core/text/string.h"
#include "fuzz/fuzz.h"

/** Whatever a record holds, its texts stay within their longest length. */
bool FuzzRecordTexts(std::span<const std::uint8_t> bytes) {
  tMemoryStream stream(bytes);
  while (!stream.Underflow()) {
    tString text;
    std::int32_t packed;
    stream.ReadString(text).ReadPackedUInt(packed).ReadPackedInt(packed);
    if (text.Length() > 1024) return false;
  }
  return true;
}
FUZZ(FuzzRecordTexts, {std::string("\3\0\0\0abc\7\2\1\5\0\0\0|1|xy", 19)})
