#include "nav/serial/sentence_framer.h"

#include <utility>

#include "core/trace.h"

void tSentenceFramer::Feed(std::span<const std::uint8_t> bytes, const tTaker& take) {
  // Four times what a sentence may have: some receivers are talkative.
  constexpr std::size_t kLongest = 328;
  for (const char c : bytes) {
    if (c == '$') {
      held.assign(1, c);
    } else if (held.empty()) {
      continue;
    } else if (c == '\r' || c == '\n') {
      take(std::exchange(held, {}));
    } else if (held.size() < kLongest) {
      held += c;
    } else {
      DbgPrintf("Overrun NMEA input serial buffer!");
      held.clear();
    }
  }
}
