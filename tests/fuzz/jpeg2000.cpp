// links: codec_jpeg2000
#include "codec/jpeg2000/jpeg2000.h"

#include <cstdlib>
#include <cstring>

#include "codec/jpeg2000/jpeg2000_metadata.h"
#include "fuzz/fuzz.h"

namespace {

using tInput = std::span<const std::uint8_t>;

/** A damaged header may ask for more than a test can wait for. */
struct tLimits {
  std::size_t memory = 32 << 20;
  int rows = 20000;
};

void* Allocate(std::size_t size, void* limits) {
  auto& left = static_cast<tLimits*>(limits)->memory;
  if (size > left) return nullptr;
  left -= size;
  return std::malloc(size);
}
std::int32_t Free(void* block, void*) {
  std::free(block);
  return 0;
}
std::uint32_t Read(void* to, std::uint32_t offset, std::uint32_t length, void* input) {
  const tInput& bytes = *static_cast<const tInput*>(input);
  if (offset >= bytes.size()) return 0;
  length = std::min(length, static_cast<std::uint32_t>(bytes.size()) - offset);
  std::memcpy(to, bytes.data() + offset, length);
  return length;
}

}  // namespace

/** No row leaves the picture, whatever the file says. */
bool FuzzJpeg2000(tInput bytes) {
  tLimits limits;
  tJ2kDecoder* decoder = nullptr;
  if (J2kCreate(&decoder, {Allocate, &limits, Free, &limits, Read, &bytes}))
    return decoder == nullptr;
  struct tSeen {
    tJ2kDecoder* decoder;
    bool isSound = true;
  } seen{decoder};
  J2kSetParameter(decoder, kJ2kRowArgument, static_cast<void*>(&seen));
  J2kSetParameter(
      decoder, kJ2kRowFunction,
      +[](const void*, std::int32_t channel, std::int32_t row, std::int32_t column,
          std::int32_t count, void* argument) {
        auto& to = *static_cast<tSeen*>(argument);
        tJ2kValue width, height;
        J2kGetParameter(to.decoder, kJ2kWidth, &width, 0, channel);
        J2kGetParameter(to.decoder, kJ2kHeight, &height, 0, channel);
        to.isSound &= row >= 0 && column >= 0 && count > 0 && row < height.number &&
                      std::int64_t{column} + count <= width.number;
        return 0;
      });
  J2kSetParameter(decoder, kJ2kAbortArgument, static_cast<void*>(&limits));
  J2kSetParameter(
      decoder, kJ2kAbortFunction,
      +[](void* argument) { return static_cast<tLimits*>(argument)->rows-- <= 0 ? 1 : 0; });
  J2kSetParameter(decoder, kJ2kReduction, 1 << bytes.size() % 3);
  J2kDecode(decoder);
  J2kDecodeRegion(decoder, 3, 9, 5, 20);
  std::uint32_t notes = 0;
  tJ2kBytes note;
  if (J2kGetXmlBoxCount(decoder, &notes) == kJ2kOk && notes)
    J2kGetXmlBox(decoder, notes - 1, &note);
  J2kClose(decoder);
  return seen.isSound;
}
FUZZ(FuzzJpeg2000, {})
