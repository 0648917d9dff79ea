#pragma once

#include <atomic>

#include "n2k/can/node.h"

enum class tTransferState { Delivered = 0, Pending = -250, Failed = -253 };
using tTransferStatus = std::atomic<tTransferState>;

/** The transport protocol of ISO 11783-3, for messages of up to 500 bytes in packets of seven: to
 *  everybody at a slow pace after an announcement, or to one node, which grants packets and confirms
 *  the end. Four transfers at a time, in both directions together; those to one receiver take turns. */
class tTransport {
 public:
  explicit tTransport(const tCanNode& node) : node(node) {}

  /** The status, if any, must live until it is no longer Pending. False when there is no room. */
  bool Queue(const tN2kMessage& message, tTransferStatus* status);
  void OnControl(const tN2kMessage& frame);
  /** The message that the packet completes, valid until the next call; else null. */
  const tN2kMessage* OnPacket(const tN2kMessage& frame);
  void Step();
  bool IsBusy() const;

 private:
  enum class tState { Free, ToAnnounce, Sending, AwaitingGrant, AwaitingEnd, ToGrant, Receiving };

  struct tTransfer {
    tState state = tState::Free;
    tN2kMessage message;
    std::size_t size = 0;
    int packetsDone = 0;
    int packetsGranted = 0;  // and not yet done
    std::int64_t dueMs = 0;
    std::uint32_t ticket = 0;  // the order of queueing
    tTransferStatus* status = nullptr;

    bool IsIncoming() const { return state == tState::ToGrant || state == tState::Receiving; }
    bool IsOutgoing() const { return state != tState::Free && !IsIncoming(); }
    bool IsBroadcast() const { return message.destination == kEverybody; }
    int Packets() const;
  };

  tTransfer* FreeTransfer();
  /** The one whose turn it is. */
  tTransfer* OutgoingTo(std::uint8_t destination);
  tTransfer* IncomingOf(const tN2kHeader& frame);

  void BeginReceiving(const tN2kMessage& frame, std::uint32_t pgn);
  void OnGrant(tTransfer& transfer, int packets, int next);
  void StepOutgoing(tTransfer& transfer);
  void SendPacket(tTransfer& transfer);
  void Grant(tTransfer& transfer);
  void Drop(tTransfer& transfer);
  void Await(tTransfer& transfer, tState state, int ms) const;
  static void End(tTransfer& transfer, tTransferState how);

  bool SendSize(int control, const tTransfer& transfer, std::uint8_t to) const;
  void SendAbort(std::uint32_t pgn, std::uint8_t to) const;
  bool SendControl(tN2kMessage frame, std::uint32_t pgn, std::uint8_t to) const;

  const tCanNode& node;
  std::array<tTransfer, 4> transfers;
  std::uint32_t tickets = 0;
};
