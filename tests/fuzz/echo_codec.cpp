// links: core
#include "core/echo_codec.h"

#include "core/memory_stream.h"
#include "fuzz/fuzz.h"

/** The first four bytes ask for sizes, as a log record does; what is asked for comes out whole. */
bool FuzzEchoCodec(std::span<const std::uint8_t> bytes) {
  tMemoryStream stream(bytes);
  std::int16_t budget = 0, count = 0;
  stream.ReadInt16(budget).ReadInt16(count);
  const tByteArray echoes = DecompressEcho(stream, budget, count);
  return echoes.empty() || static_cast<int>(echoes.size()) == count;
}
FUZZ(FuzzEchoCodec, {std::string("\x40\x00\x00\x04\x20\x03\0\0\x7F\x10\x85\x01\xFF\xFF\x41", 15)})
