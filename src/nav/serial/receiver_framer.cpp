#include "nav/serial/receiver_framer.h"

#include <numeric>
#include <optional>

#include "core/checksum.h"
#include "core/little_endian.h"

namespace {

constexpr std::uint16_t kSync = 0x81FF;
constexpr std::size_t kHeaderBytes = 10;
constexpr std::size_t kMostWords = 249;

std::uint16_t WordAt(std::span<const std::uint8_t> bytes, std::size_t index) {
  return LoadLittle<std::uint16_t>(bytes.data() + 2 * index);
}

struct tFrame {
  std::size_t bytes;
  bool isGood;
};

/** What stands at the beginning; nothing while too little has arrived to tell. */
std::optional<tFrame> FrameIn(std::span<const std::uint8_t> bytes) {
  if (bytes.size() < 2) return std::nullopt;
  if (WordAt(bytes, 0) != kSync) return tFrame{1, false};
  if (bytes.size() < kHeaderBytes) return std::nullopt;
  const std::size_t words = WordAt(bytes, 2);
  if (WordSum16(bytes.first(kHeaderBytes)) != 0 || words > kMostWords) return tFrame{2, false};
  // Receivers end a message without data behind its header.
  const std::size_t dataBytes = words == 0 ? 0 : 2 * words + 2;
  if (bytes.size() < kHeaderBytes + dataBytes) return std::nullopt;
  if (WordSum16(bytes.subspan(kHeaderBytes, dataBytes)) != 0) return tFrame{2, false};
  return tFrame{kHeaderBytes + dataBytes, true};
}

tReceiverMessage MessageIn(std::span<const std::uint8_t> frame) {
  tReceiverMessage message;
  message.id = static_cast<std::int16_t>(WordAt(frame, 1));
  message.words.resize(WordAt(frame, 2));
  for (std::size_t i = 0; i < message.words.size(); ++i) message.words[i] = WordAt(frame, 5 + i);
  return message;
}

}  // namespace

void tReceiverFramer::Feed(std::span<const std::uint8_t> bytes, const tTaker& take) {
  held.insert(held.end(), bytes.begin(), bytes.end());
  std::span<const std::uint8_t> rest = held;
  while (const auto frame = FrameIn(rest)) {
    if (frame->isGood) take(MessageIn(rest));
    rest = rest.subspan(frame->bytes);
  }
  held.erase(held.begin(), held.end() - static_cast<std::ptrdiff_t>(rest.size()));
}

std::vector<std::uint8_t> ReceiverFrame(const tReceiverMessage& message) {
  std::vector<std::uint16_t> words{kSync, static_cast<std::uint16_t>(message.id),
                                   static_cast<std::uint16_t>(message.words.size()), message.flags};
  const auto appendChecksum = [&words](std::size_t from) {
    const auto first = words.begin() + static_cast<std::ptrdiff_t>(from);
    words.push_back(static_cast<std::uint16_t>(-std::accumulate(first, words.end(), 0)));
  };
  appendChecksum(0);
  words.insert(words.end(), message.words.begin(), message.words.end());
  appendChecksum(kHeaderBytes / 2);

  std::vector<std::uint8_t> frame(2 * words.size());
  for (std::size_t i = 0; i < words.size(); ++i) StoreLittle(frame.data() + 2 * i, words[i]);
  return frame;
}
