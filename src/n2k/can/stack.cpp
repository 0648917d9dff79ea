#include "n2k/can/stack.h"

#include <mutex>
#include <utility>

void tN2kStack::Open(host::CanLine& line, tNodeIdentity who, std::uint8_t preferredAddress,
                     std::int64_t nowMs) {
  std::lock_guard guard(mutex);
  identity = std::move(who);
  node = {.line = &line, .name = identity.name, .nowMs = nowMs};
  claim.Begin(preferredAddress);
  Publish();
}

void tN2kStack::SetName(std::uint64_t name) {
  std::lock_guard guard(mutex);
  node.name = identity.name = name;
  if (!node.line) return;
  claim.OnRequest();
  Publish();
}

void tN2kStack::Publish() {
  ownAddress = node.isSettled ? node.address : kEverybody;
  isBusy = claim.IsBusy() || transport.IsBusy() || (fastOut.IsBusy() && node.MaySend());
}

bool tN2kStack::Send(const tN2kMessage& message) {
  std::lock_guard guard(mutex);
  if (!node.MaySend()) return false;
  if (!IsFastPacket(message.pgn)) {
    return message.Size() <= kFrameBytes && node.Write(message, message.Bytes());
  }
  isBusy = true;
  return fastOut.Queue(message);
}

bool tN2kStack::SendByTransport(const tN2kMessage& message, tTransferStatus* status) {
  std::lock_guard guard(mutex);
  if (!node.MaySend()) return false;
  isBusy = true;
  return transport.Queue(message, status);
}

void tN2kStack::Poll(std::int64_t nowMs, const std::function<void(const tN2kMessage&)>& listener) {
  std::unique_lock lock(mutex);
  if (!node.line) return;
  node.nowMs = nowMs;
  for (tN2kMessage message; ReadUntilWhole(message);) {
    Publish();
    lock.unlock();
    listener(message);
    lock.lock();
  }
  claim.Step();
  fastOut.Step();
  transport.Step();
  Publish();
}

bool tN2kStack::ReadUntilWhole(tN2kMessage& message) {
  for (tCanFrame frame; node.line->Read(frame);) {
    if (Assemble(frame, message)) return true;
  }
  return false;
}

bool tN2kStack::Assemble(const tCanFrame& frame, tN2kMessage& message) {
  const tN2kHeader header = tN2kHeader::OfIdentifier(frame.id);
  // Two networks have been joined, and somebody has this address, too. One of the two has to move.
  const bool isDouble = node.MaySend() && header.source == node.address;
  if (isDouble && header.pgn != kAddressClaimPgn) claim.OnDouble();
  const bool isForUs =
      header.destination == kEverybody || (node.MaySend() && header.destination == node.address);
  if (frame.flags != tCanFrame::Extended || !isForUs || !IsAccepted(header.pgn)) return false;

  const tBytes data = Head(frame.data, frame.length);
  const tN2kMessage single(header, data);
  const tN2kMessage* whole = &single;
  if (IsFastPacket(header.pgn)) {
    whole = fastIn.Take(header, data, node.nowMs);
  } else if (header.pgn == kTransportDataPgn) {
    whole = transport.OnPacket(single);
  }
  if (!whole) return false;
  message = *whole;
  return !Manage(message, header.pgn == kTransportDataPgn);
}

bool tN2kStack::Manage(const tN2kMessage& message, bool cameByTransport) {
  switch (message.pgn) {
    case kAcknowledgementPgn:
      return true;
    case kRequestPgn:
      AnswerRequest(message);
      return true;
    case kTransportControlPgn:
      transport.OnControl(message);
      return true;
    case kAddressClaimPgn:
      if (const auto rival = message.Raw<std::uint64_t>(0);
          rival && message.source == node.address) {
        claim.OnRival(*rival);
      }
      return false;
    case kCommandedAddressPgn:
      if (cameByTransport && message.destination == kEverybody && message.Size() == 9 &&
          message.Raw<std::uint64_t>(0) == node.name && message.Bytes()[8] <= kLastAddress) {
        claim.MoveTo(message.Bytes()[8]);
      }
      return false;
    default:
      if (IsNameRequest(message)) AnswerNameRequest(message, cameByTransport);
      return false;
  }
}

void tN2kStack::AnswerRequest(const tN2kMessage& request) {
  const auto pgn = request.Bits(0, 0, 24);
  if (!pgn) return;
  const bool isToAll = request.destination == kEverybody;
  if (*pgn == kAddressClaimPgn) {
    claim.OnRequest();
  } else if (*pgn == kProductInformationPgn || *pgn == kMakerProductPgn) {
    Send(ProductInformation(identity));
  } else if (*pgn == kPgnListPgn) {
    const std::uint8_t to = isToAll ? kEverybody : request.source;
    Send(TransmitList(to));
    Send(ReceiveList(to));
  } else if (!isToAll) {
    Send(Refusal(*pgn, request.source));
  }
}

void tN2kStack::AnswerNameRequest(const tN2kMessage& request, bool byTransport) {
  const auto objection = ObjectionTo(request, node.name);
  if (!objection) return claim.OnRequest();
  if (request.destination == kEverybody) return;
  byTransport ? SendByTransport(*objection) : Send(*objection);
}
