#include "nav/serial/correction_relay.h"

#include <algorithm>

#include "core/little_endian.h"
#include "nav/nmea0183/line.h"

namespace {

constexpr std::size_t kRoom = 200;
constexpr int kPauseMs = 100;
constexpr std::size_t kMostInSentence = 15;
constexpr std::size_t kMostInMessage = 64;
constexpr std::int16_t kCorrectionMessage = 1351;

}  // namespace

void tCorrectionRelay::Add(std::span<const std::uint8_t> bytes) {
  const std::size_t count = std::min(bytes.size(), kRoom - held.size());
  held.insert(held.end(), bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(count));
}

std::string tCorrectionRelay::TakeSentence(std::int64_t nowMs) {
  const auto portion = Take(std::min(held.size(), kMostInSentence), nowMs);
  tNmeaLine line("PSRF108");
  line.Integer(static_cast<int>(portion.size()));
  for (const int byte : portion) line.Integer(byte);
  return line.Sentence();
}

tReceiverMessage tCorrectionRelay::TakeMessage(std::int64_t nowMs) {
  const auto portion = Take(std::min(held.size() / 2 * 2, kMostInMessage), nowMs);
  tReceiverMessage message{.id = kCorrectionMessage, .words = {0}, .flags = 0};
  for (std::size_t i = 0; i < portion.size(); i += 2) {
    message.words.push_back(LoadLittle<std::uint16_t>(portion.data() + i));
  }
  return message;
}

std::vector<std::uint8_t> tCorrectionRelay::Take(std::size_t count, std::int64_t nowMs) {
  const auto end = held.begin() + static_cast<std::ptrdiff_t>(count);
  const std::vector<std::uint8_t> portion(held.begin(), end);
  held.erase(held.begin(), end);
  nextMs = nowMs + kPauseMs;
  return portion;
}
