// links: services
#include "services/pclink/pc_link.h"

#include "fuzz/fuzz.h"

/** Whatever a PC sends, the link stays within its bounds. */
bool FuzzPcLink(std::span<const std::uint8_t> bytes) {
  tPcLink link;
  while (!bytes.empty()) {
    const std::size_t chunk = std::min<std::size_t>(bytes.size(), bytes.front() + 1U);
    link.Receive(bytes.first(chunk));
    bytes = bytes.subspan(chunk);
  }
  const auto progress = link.Progress();
  return progress.bytesReceived <= progress.bytesExpected &&
         progress.bytesBuffered <= tBlockStream::kRoom;
}
FUZZ(FuzzPcLink, {std::string("$PVMXSNUM,13,5\r$PVMXSNUM,12\r"),
                  std::string("\xAA\x55\x04\x00\x00\x00\xBA\xBE\x77", 9),
                  std::string("\xAA\x55\x07\x00\x00\x05\x00\x00\x00hello\x34\xF6", 16)})

/** Blocks are found again or asked for again, but never for ever. */
bool FuzzBlockStream(std::span<const std::uint8_t> bytes) {
  tBlockStream stream(2);
  stream.Append(bytes);
  int frames = 0;
  while (stream.TakeFrame() != tBlockStream::Waiting) ++frames;
  return frames <= static_cast<int>(bytes.size());
}
FUZZ(FuzzBlockStream, {std::string(3000, '\0'), std::string(1028, '\1') + std::string(2056, '\0')})
