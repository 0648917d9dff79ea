#include "radar/link/line_framer.h"

#include <algorithm>
#include <utility>

#include "core/trace.h"

using namespace scanner;

namespace {

bool IsAll(tBytes bytes, std::uint8_t mark) {
  return std::ranges::count(bytes, mark) == std::ssize(bytes);
}

std::size_t FindMark(tBytes bytes, std::uint8_t mark) {
  return std::search_n(bytes.begin(), bytes.end(), kFrameMark, mark) - bytes.begin();
}

/** A frame that has lost bytes ends early, and all before that end is pixels. Of one that broke off
 *  only the header is sure. */
std::size_t BrokenFrameLength(tBytes frame) {
  const tBytes body = frame.subspan(kFrameMark);
  const std::size_t end = FindMark(body, kFrameCloses);
  return end < FindMark(body, kFrameOpens) ? end + 2 * kFrameMark : kFrameMark;
}

}  // namespace

void tLineFramer::Append(tBytes bytes) {
  waiting.erase(waiting.begin(), waiting.begin() + std::exchange(done, 0));
  waiting.insert(waiting.end(), bytes.begin(), bytes.end());
  isOver = false;
}

tLineFramer::tFind tLineFramer::FindMessage(tBytes rest) const {
  if (rest[0] != kCommandLead && rest[0] != kSecondLead && rest[0] != kReplyLead) return {1};
  if (rest.size() < 2) return Incomplete();
  const std::size_t length = MessageLength(rest[1]);
  if (length > rest.size()) return Incomplete();
  return length > 0 && rest[length - 1] == kMessageEnd ? tFind{length, true} : tFind{1};
}

tLineFramer::tFind tLineFramer::FindFrame(tBytes rest, bool masked) const {
  if (!IsAll(rest.first(std::min(rest.size(), kFrameMark)), kFrameOpens)) return {1};
  if (rest.size() < kFrameHeader) return Incomplete();
  const std::size_t length = ImageFrameLength(rest, masked);
  if (length == 0) {
    DbgPrintf("Bad radar image header");
    return {1};
  }
  if (length > rest.size()) return {isOver ? BrokenFrameLength(rest) : 0};
  const tBytes frame = rest.first(length);
  if (!IsAll(frame.last(kFrameMark), kFrameCloses)) return {BrokenFrameLength(frame)};
  return {length, true};
}

std::optional<tBytes> tLineFramer::Next(bool masked) {
  while (done < waiting.size()) {
    const tBytes rest = tBytes(waiting).subspan(done);
    const tFind found = rest[0] == kFrameOpens ? FindFrame(rest, masked) : FindMessage(rest);
    if (found.length == 0) break;
    done += found.length;
    if (found.isWhole) return rest.first(found.length);
  }
  return std::nullopt;
}
