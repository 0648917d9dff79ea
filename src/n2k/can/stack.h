#pragma once

#include <functional>

#include "kernel/mutex.h"
#include "n2k/can/address_claim.h"
#include "n2k/can/fast_packet.h"
#include "n2k/can/introductions.h"
#include "n2k/can/transport.h"

/** A node of an NMEA 2000 network. It claims an address, cuts messages into frames and puts them
 *  together, and answers by itself what everybody is asked: its claim, its product information and its
 *  lists of PGNs. All its buffers are part of it.
 *
 *  One task polls it; any task may send. Its mutex comes last, and is never held while the listener
 *  runs. */
class tN2kStack {
 public:
  /** The line must outlive the stack. */
  void Open(host::CanLine& line, tNodeIdentity who, std::uint8_t preferredAddress,
            std::int64_t nowMs);
  /** Everybody is told. */
  void SetName(std::uint64_t name);

  /** kEverybody while the claim is under way; kNullAddress when there is no address to be had, or the
   *  stack is not open. */
  std::uint8_t OwnAddress() const { return ownAddress; }

  /** One frame at once, or a fast packet in its turn, as its PGN has it. False, with nothing sent,
   *  without an address, without room, and when the driver refuses a single frame. */
  bool Send(const tN2kMessage& message);
  /** By the transport protocol, to its destination whatever its PGN. */
  bool SendByTransport(const tN2kMessage& message, tTransferStatus* status = nullptr);

  /** Hands on every message that has come for this node or for all, then does what is due. */
  void Poll(std::int64_t nowMs, const std::function<void(const tN2kMessage&)>& listener);
  /** Something waits to be sent or timed: it wants to be polled every 5 ms. Also for interrupts. */
  bool IsBusy() const { return isBusy; }

 private:
  /** False when no frame is left. */
  bool ReadUntilWhole(tN2kMessage& message);
  bool Assemble(const tCanFrame& frame, tN2kMessage& message);
  /** True for what is the stack's business alone. */
  bool Manage(const tN2kMessage& message, bool cameByTransport);
  void AnswerRequest(const tN2kMessage& request);
  void AnswerNameRequest(const tN2kMessage& request, bool byTransport);
  void Publish();

  tMutex mutex{tLockRank::Service};
  tNodeIdentity identity;
  tCanNode node;
  tAddressClaim claim{node};
  tFastPacketSender fastOut{node};
  tFastPacketReceiver fastIn;
  tTransport transport{node};
  std::atomic<std::uint8_t> ownAddress = kNullAddress;
  std::atomic<bool> isBusy = false;
};
