#include "n2k/can/fast_packet.h"

#include <algorithm>

namespace {

constexpr int kFrameBits = 5;
constexpr int kFrameMask = (1 << kFrameBits) - 1;
constexpr std::size_t kPieceBytes = kFrameBytes - 1;
constexpr int kPatienceMs = 760;
/** An autopilot that hears the unit again must not be given old directions. */
constexpr int kStaleMs = 2000;

}  // namespace

int tFastPacketSender::NextSequence(std::uint32_t pgn) {
  // There is room for all kinds that a node sends; any more would share the last counter.
  const auto known = std::find_if(sequences.begin(), sequences.end() - 1, [pgn](auto& sequence) {
    return sequence.pgn == pgn || sequence.pgn == 0;
  });
  known->pgn = pgn;
  const int sequence = known->next;
  known->next = (sequence + 1) % 8;
  return sequence;
}

bool tFastPacketSender::Queue(const tN2kMessage& message) {
  if (count == ring.size() || message.Size() > kFastPacketRoom) return false;
  tWaiting& waiting = ring[(first + count++) % ring.size()];
  waiting.header = message;
  waiting.queuedMs = node.nowMs;
  waiting.counter = NextSequence(message.pgn) << kFrameBits;
  waiting.size = 1 + message.Size();
  waiting.bytes[0] = static_cast<std::uint8_t>(message.Size());
  std::ranges::copy(message.Bytes(), waiting.bytes.begin() + 1);
  return true;
}

void tFastPacketSender::DropFirst() {
  first = (first + 1) % ring.size();
  --count;
}

void tFastPacketSender::Step() {
  while (count > 0 && node.nowMs - ring[first].queuedMs > kStaleMs) DropFirst();
  if (count == 0 || !node.MaySend()) return;
  tWaiting& waiting = ring[first];
  const auto sent = static_cast<std::size_t>(waiting.counter & kFrameMask) * kPieceBytes;
  for (tBytes rest = Tail({waiting.bytes.data(), waiting.size}, sent); !rest.empty();
       rest = Tail(rest, kPieceBytes)) {
    if (!node.WritePiece(waiting.header, waiting.counter, rest)) return;
    ++waiting.counter;
  }
  DropFirst();
}

const tN2kMessage* tFastPacketReceiver::Take(const tN2kHeader& header, tBytes frame,
                                             std::int64_t nowMs) {
  if (frame.size() < 2) return nullptr;
  const int number = frame[0] & kFrameMask;
  const int sequence = frame[0] >> kFrameBits & 3;  // older devices count to 3 only
  const auto isFree = [nowMs](const tAssembly& assembly) { return assembly.untilMs <= nowMs; };
  auto assembly = std::ranges::find_if(assemblies, [&](const tAssembly& assembly) {
    return !isFree(assembly) && assembly.message.pgn == header.pgn &&
           assembly.message.source == header.source &&
           assembly.message.destination == header.destination;
  });

  if (number == 0) {
    if (assembly == assemblies.end()) assembly = std::ranges::find_if(assemblies, isFree);
    if (assembly == assemblies.end()) return nullptr;
    *assembly = {0, frame[1], sequence, 0, tN2kMessage(header)};
  } else if (assembly == assemblies.end() || assembly->sequence != sequence) {
    return nullptr;
  }

  tN2kMessage& message = assembly->message;
  assembly->untilMs = 0;
  if (number != assembly->nextFrame++ || assembly->expected > kFastPacketRoom) return nullptr;
  message.Append(Head(frame.subspan(number == 0 ? 2 : 1), assembly->expected - message.Size()));
  if (message.Size() == assembly->expected) return &message;
  if (frame.size() == kFrameBytes)
    assembly->untilMs = nowMs + kPatienceMs;  // only the last is short
  return nullptr;
}
