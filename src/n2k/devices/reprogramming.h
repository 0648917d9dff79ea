#pragma once

#include <bitset>
#include <deque>
#include <memory>
#include <vector>

#include "core/ref.h"
#include "n2k/can/stack.h"

/** New software travels over the network in numbered packets of 128 bytes. The sender offers an image
 *  to everybody; each device that it is meant for asks for it block by block, asks again for packets
 *  that it has missed, and says how it ended. The owner of either side guards it. */

constexpr int kImagePacketBytes = 128;

struct tImageOffer {
  std::uint16_t modelNumber = kUnitProductCode;
  std::array<std::uint8_t, 3> version = {};
  /** ByteSum16 of all behind the first 256 bytes. */
  std::uint16_t checksum = 0;
  std::uint32_t size = 0;
  bool isStart = true;

  tN2kMessage Message() const;
  static std::optional<tImageOffer> Read(const tN2kMessage& message);
};

/** What a device that is being updated says. */
struct tImageStatus {
  enum tCode : int { Failed = 1, NotNewer = 5, Ready = 6, WantsOffer = 7, Complete = 8 };

  bool isPacketRequest = false;
  /** The packet; or a tCode, with the size of the next block in the byte above it. */
  std::uint32_t value = 0;
  std::uint8_t source = kNullAddress;

  int Code() const { return static_cast<int>(value & 0xFF); }
  /** How many a device that is Ready takes next: 32, or half as many for each step of that byte. */
  int Packets() const;

  tN2kMessage Message() const;
  static std::optional<tImageStatus> Read(const tN2kMessage& message);
};

using tImage = std::shared_ptr<const std::vector<std::uint8_t>>;

/** Filled up with 0xFF, also when it lies wholly behind the end. */
tN2kMessage ImagePacketMessage(std::uint16_t modelNumber, int packet, tBytes image);

class tImageSender {
 public:
  explicit tImageSender(tN2kStack& stack) : stack(stack) {}

  /** Without an image it ends. */
  void Begin(std::uint16_t forModel, tImage bytes);
  bool IsSending() const { return image != nullptr; }

  /** At once, for a device that has missed it. */
  bool SendPacket(int packet);
  void QueuePackets(int first, int count);
  /** Every 100 ms: as many of the queue as the stack has room for. */
  void Step();

 private:
  tN2kStack& stack;
  std::uint16_t modelNumber = 0;
  tImage image;
  std::deque<int> queue;
};

class tImageReceiver {
 public:
  enum class tState { Idle, Receiving, Verified, Failed };
  struct tProgress {
    tState state = tState::Idle;
    int size = 0;
    int bytesDone = 0;
  };
  static constexpr int kHeaderBytes = 256;

  explicit tImageReceiver(tN2kStack& stack) : stack(stack) {}

  /** Only of software for this unit, and not during another transfer. */
  void OnOffer(const tN2kMessage& message, std::int64_t nowMs);
  /** Only from who made the offer. */
  void OnPacket(const tN2kMessage& message, std::int64_t nowMs);
  /** Every 100 ms: asks for what is missing, and gives up after 30 s without a packet. */
  void Step(std::int64_t nowMs);

  tProgress Progress() const;
  bool IsReceiving() const { return state == tState::Receiving; }

 private:
  static constexpr int kBlockPackets = 32;

  void AskForBlock();
  void End(bool isSound);

  tN2kStack& stack;
  tState state = tState::Idle;
  tImageOffer offer;
  std::uint8_t sender = kNullAddress;
  tRefArray<std::uint8_t> image;
  int firstPacket = 0;  // of the block that is expected
  std::bitset<kBlockPackets> arrived;
  std::int64_t lastPacketMs = 0;
  int stepsWaited = 0;
};
