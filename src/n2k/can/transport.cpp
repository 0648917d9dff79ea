#include "n2k/can/transport.h"

#include <algorithm>

namespace {

enum tControl { kRequestToSend = 16, kGrant = 17, kEnd = 19, kAnnouncement = 32, kAbort = 255 };

constexpr std::size_t kPacketBytes = 7;
constexpr int kPacketsAGrant = 2;
constexpr int kBroadcastPaceMs = 60;
constexpr int kNextPacketMs = 260;
constexpr int kHoldMs = 560;
constexpr int kAnswerMs = 1260;

}  // namespace

int tTransport::tTransfer::Packets() const {
  return static_cast<int>((size + kPacketBytes - 1) / kPacketBytes);
}

bool tTransport::IsBusy() const {
  return std::ranges::any_of(transfers,
                             [](auto& transfer) { return transfer.state != tState::Free; });
}

tTransport::tTransfer* tTransport::FreeTransfer() {
  const auto free = std::ranges::find(transfers, tState::Free, &tTransfer::state);
  return free == transfers.end() ? nullptr : &*free;
}

tTransport::tTransfer* tTransport::OutgoingTo(std::uint8_t destination) {
  tTransfer* oldest = nullptr;
  for (tTransfer& transfer : transfers) {
    if (!transfer.IsOutgoing() || transfer.message.destination != destination) continue;
    if (!oldest || transfer.ticket < oldest->ticket) oldest = &transfer;
  }
  return oldest;
}

tTransport::tTransfer* tTransport::IncomingOf(const tN2kHeader& frame) {
  for (tTransfer& transfer : transfers) {
    const bool isSameKind = transfer.IsBroadcast() == (frame.destination == kEverybody);
    if (transfer.IsIncoming() && isSameKind && transfer.message.source == frame.source)
      return &transfer;
  }
  return nullptr;
}

void tTransport::Await(tTransfer& transfer, tState state, int ms) const {
  transfer.state = state;
  transfer.dueMs = node.nowMs + ms;
}

void tTransport::End(tTransfer& transfer, tTransferState how) {
  if (transfer.status) *transfer.status = how;
  transfer.state = tState::Free;
}

bool tTransport::SendControl(tN2kMessage frame, std::uint32_t pgn, std::uint8_t to) const {
  frame.Unused(5 - frame.Size()).PutPgn(pgn);
  return node.MaySend() && node.Write({kTransportControlPgn, 6, to}, frame.Bytes());
}

bool tTransport::SendSize(int control, const tTransfer& transfer, std::uint8_t to) const {
  return SendControl(
      tN2kMessage().Byte(control).Put<std::uint16_t>(transfer.size).Byte(transfer.Packets()),
      transfer.message.pgn, to);
}

void tTransport::SendAbort(std::uint32_t pgn, std::uint8_t to) const {
  SendControl(tN2kMessage().Byte(kAbort), pgn, to);
}

void tTransport::Step() {
  for (tTransfer& transfer : transfers) {
    if (transfer.state == tState::ToGrant && node.nowMs < transfer.dueMs) {
      Grant(transfer);
    } else if (transfer.IsIncoming()) {
      if (node.nowMs >= transfer.dueMs) Drop(transfer);
    } else if (&transfer == OutgoingTo(transfer.message.destination)) {
      StepOutgoing(transfer);
    }
  }
}

void tTransport::OnControl(const tN2kMessage& frame) {
  if (frame.Size() < kFrameBytes) return;
  const tBytes bytes = frame.Bytes();
  const std::uint32_t pgn = *frame.Bits(5, 0, 24);
  if (frame.destination == kEverybody) {
    if (bytes[0] == kAnnouncement) BeginReceiving(frame, pgn);
    return;
  }
  if (bytes[0] == kRequestToSend) return BeginReceiving(frame, pgn);

  tTransfer* incoming = IncomingOf(frame);
  if (bytes[0] == kAbort && incoming && incoming->message.pgn == pgn)
    incoming->state = tState::Free;
  tTransfer* outgoing = frame.source == kEverybody ? nullptr : OutgoingTo(frame.source);
  if (!outgoing || outgoing->message.pgn != pgn || outgoing->state == tState::ToAnnounce) return;
  if (bytes[0] == kAbort) {
    End(*outgoing, tTransferState::Failed);
  } else if (bytes[0] == kGrant) {
    OnGrant(*outgoing, bytes[1], bytes[2]);
  } else if (bytes[0] == kEnd && outgoing->state == tState::AwaitingEnd &&
             frame.Raw<std::uint16_t>(1) == outgoing->size) {
    End(*outgoing, tTransferState::Delivered);
  }
}

// ---- sending

bool tTransport::Queue(const tN2kMessage& message, tTransferStatus* status) {
  tTransfer* transfer = FreeTransfer();
  const bool hasReceiver = message.destination <= kLastAddress || message.destination == kEverybody;
  if (!transfer || !hasReceiver || message.Size() == 0) return false;
  *transfer = {.state = tState::ToAnnounce,
               .message = message,
               .size = message.Size(),
               .ticket = ++tickets,
               .status = status};
  if (status) *status = tTransferState::Pending;
  return true;
}

void tTransport::StepOutgoing(tTransfer& transfer) {
  const bool isBroadcast = transfer.IsBroadcast();
  const bool isDue = node.nowMs >= transfer.dueMs;
  if (transfer.state == tState::ToAnnounce && node.address != kNullAddress) {
    const int control = isBroadcast ? kAnnouncement : kRequestToSend;
    if (!SendSize(control, transfer, transfer.message.destination)) return;
    isBroadcast ? Await(transfer, tState::Sending, kBroadcastPaceMs)
                : Await(transfer, tState::AwaitingGrant, kAnswerMs);
  } else if (transfer.state == tState::Sending && node.MaySend()) {
    if (isDue) SendPacket(transfer);
  } else if (isDue || !node.MaySend()) {
    End(transfer, tTransferState::Failed);
  }
}

void tTransport::SendPacket(tTransfer& transfer) {
  const tN2kMessage& message = transfer.message;
  const tBytes rest =
      Tail(message.Bytes(), static_cast<std::size_t>(transfer.packetsDone) * kPacketBytes);
  if (!node.WritePiece({kTransportDataPgn, 6, message.destination}, transfer.packetsDone + 1,
                       rest)) {
    if (transfer.IsBroadcast()) End(transfer, tTransferState::Failed);
    return;
  }
  const bool isLast = ++transfer.packetsDone == transfer.Packets();
  if (transfer.IsBroadcast()) {
    isLast ? End(transfer, tTransferState::Delivered)
           : Await(transfer, tState::Sending, kBroadcastPaceMs);
  } else if (isLast || --transfer.packetsGranted == 0) {
    Await(transfer, isLast ? tState::AwaitingEnd : tState::AwaitingGrant, kAnswerMs);
  }
}

void tTransport::OnGrant(tTransfer& transfer, int packets, int next) {
  if (packets == 0) return Await(transfer, tState::AwaitingGrant, kHoldMs);
  // The receiver may go back, but not skip anything.
  if (next < 1 || next > std::min(transfer.packetsDone + 1, transfer.Packets())) return;
  transfer.packetsDone = next - 1;
  transfer.packetsGranted = packets;
  Await(transfer, tState::Sending, 0);
}

// ---- receiving

void tTransport::BeginReceiving(const tN2kMessage& frame, std::uint32_t pgn) {
  if (tTransfer* unfinished = IncomingOf(frame)) unfinished->state = tState::Free;
  const std::size_t size = *frame.Raw<std::uint16_t>(1);
  const bool isBroadcast = frame.destination == kEverybody;
  tTransfer* transfer = FreeTransfer();
  if (!transfer || !IsAccepted(pgn) || size == 0 || size > tN2kMessage::kRoom) {
    if (!isBroadcast) SendAbort(pgn, frame.source);
    return;
  }
  *transfer = {.message = tN2kMessage({pgn, frame.priority, frame.destination, frame.source}),
               .size = size};
  isBroadcast ? Await(*transfer, tState::Receiving, kNextPacketMs) : Grant(*transfer);
}

void tTransport::Grant(tTransfer& transfer) {
  if (transfer.state != tState::ToGrant) Await(transfer, tState::ToGrant, kAnswerMs);
  transfer.packetsGranted = std::min(kPacketsAGrant, transfer.Packets() - transfer.packetsDone);
  if (SendControl(
          tN2kMessage().Byte(kGrant).Byte(transfer.packetsGranted).Byte(transfer.packetsDone + 1),
          transfer.message.pgn, transfer.message.source)) {
    Await(transfer, tState::Receiving, kAnswerMs);
  }
}

void tTransport::Drop(tTransfer& transfer) {
  if (!transfer.IsBroadcast()) SendAbort(transfer.message.pgn, transfer.message.source);
  transfer.state = tState::Free;
}

const tN2kMessage* tTransport::OnPacket(const tN2kMessage& frame) {
  tTransfer* transfer = IncomingOf(frame);
  if (!transfer) return nullptr;
  tN2kMessage& message = transfer->message;
  const std::size_t wanted = std::min(kPacketBytes, transfer->size - message.Size());
  if (frame.Size() <= wanted || frame.Bytes()[0] != ++transfer->packetsDone) {
    Drop(*transfer);
    return nullptr;
  }
  message.Append(frame.Bytes().subspan(1, wanted));
  if (message.Size() == transfer->size) {
    if (!transfer->IsBroadcast()) SendSize(kEnd, *transfer, message.source);
    transfer->state = tState::Free;
    return &message;
  }
  const bool needsGrant = !transfer->IsBroadcast() && --transfer->packetsGranted <= 0;
  needsGrant ? Grant(*transfer) : Await(*transfer, tState::Receiving, kNextPacketMs);
  return nullptr;
}
