#include "n2k/devices/reprogramming.h"

#include <algorithm>

#include "core/checksum.h"

namespace {

constexpr std::uint32_t kBlockBytes = 4096;
/** Packets are numbered in 16 bits, and one block more may be needed than the image fills. */
constexpr std::uint32_t kLargestImage = 65536 * kImagePacketBytes - kBlockBytes;
constexpr std::size_t kPacketAt = 6;

}  // namespace

tN2kMessage tImageOffer::Message() const {
  return tN2kMessage::OfMaker(kImageOfferPgn, 7)
      .Put<std::uint16_t>(modelNumber)
      .Append(version)
      .Put<std::uint16_t>(checksum)
      .Put<std::uint32_t>(size)
      .Byte(isStart);
}

std::optional<tImageOffer> tImageOffer::Read(const tN2kMessage& message) {
  if (message.Size() < 14 || !message.IsOfMaker()) return std::nullopt;
  const tBytes bytes = message.Bytes();
  return tImageOffer{*message.Raw<std::uint16_t>(2),
                     {bytes[4], bytes[5], bytes[6]},
                     *message.Raw<std::uint16_t>(7),
                     *message.Raw<std::uint32_t>(9),
                     (bytes[13] & 1) != 0};
}

int tImageStatus::Packets() const { return 32 >> std::min(value >> 8 & 0xFF, 5U); }

tN2kMessage tImageStatus::Message() const {
  return tN2kMessage::OfMaker(kImageStatusPgn).Byte(isPacketRequest).Put<std::uint32_t>(value);
}

std::optional<tImageStatus> tImageStatus::Read(const tN2kMessage& message) {
  if (message.Size() != 7 || !message.IsOfMaker()) return std::nullopt;
  return tImageStatus{(message.Bytes()[2] & 1) != 0, *message.Raw<std::uint32_t>(3),
                      message.source};
}

tN2kMessage ImagePacketMessage(std::uint16_t modelNumber, int packet, tBytes image) {
  const tBytes part =
      Head(Tail(image, static_cast<std::size_t>(packet) * kImagePacketBytes), kImagePacketBytes);
  return tN2kMessage::OfMaker(kImagePacketPgn, 4)
      .Put<std::uint16_t>(modelNumber)
      .Put<std::uint16_t>(packet)
      .Append(part)
      .Unused(kImagePacketBytes - part.size());
}

// ---- sending

void tImageSender::Begin(std::uint16_t forModel, tImage bytes) {
  modelNumber = forModel;
  image = std::move(bytes);
  queue.clear();
}

bool tImageSender::SendPacket(int packet) {
  return image && stack.Send(ImagePacketMessage(modelNumber, packet, *image));
}

void tImageSender::QueuePackets(int first, int count) {
  // A device that starts over and over must not pile up more than the bus can carry.
  for (int packet = first; image && packet < first + count; ++packet) {
    if (std::ranges::find(queue, packet) == queue.end()) queue.push_back(packet);
  }
}

void tImageSender::Step() {
  while (!queue.empty() && SendPacket(queue.front())) queue.pop_front();
}

// ---- receiving

void tImageReceiver::OnOffer(const tN2kMessage& message, std::int64_t nowMs) {
  const auto offered = tImageOffer::Read(message);
  if (!offered || offered->modelNumber != kUnitProductCode || IsReceiving()) return;
  offer = *offered;
  firstPacket = 0;
  const bool isPossible = offer.size > kHeaderBytes && offer.size <= kLargestImage;
  if (!isPossible ||
      !image.Allocate(static_cast<int>((offer.size / kBlockBytes + 1) * kBlockBytes))) {
    offer.size = 0;
    return End(false);
  }
  state = tState::Receiving;
  sender = message.source;
  lastPacketMs = nowMs;
  AskForBlock();
}

void tImageReceiver::AskForBlock() {
  arrived.reset();
  stepsWaited = 0;
  stack.Send(tImageStatus{.value = tImageStatus::Ready}.Message());
}

void tImageReceiver::OnPacket(const tN2kMessage& message, std::int64_t nowMs) {
  const bool isOurs = IsReceiving() && message.source == sender && message.IsOfMaker() &&
                      message.Size() == kPacketAt + kImagePacketBytes &&
                      message.Raw<std::uint16_t>(2) == kUnitProductCode;
  if (!isOurs) return;
  const int packet = *message.Raw<std::uint16_t>(4);
  if (packet < firstPacket || packet >= firstPacket + kBlockPackets) return;
  std::ranges::copy(message.Bytes().subspan(kPacketAt), &image[packet * kImagePacketBytes]);
  arrived.set(static_cast<std::size_t>(packet - firstPacket));
  lastPacketMs = nowMs;
  if (!arrived.all()) return;

  firstPacket += kBlockPackets;
  if (static_cast<int>(offer.size) / kImagePacketBytes >= firstPacket) return AskForBlock();
  End(ByteSum16({&image[kHeaderBytes], offer.size - kHeaderBytes}) == offer.checksum);
}

void tImageReceiver::Step(std::int64_t nowMs) {
  constexpr int kPatienceMs = 30000;
  constexpr int kStepsBeforeAsking = 7;
  constexpr int kAskedAtATime = 2;
  if (!IsReceiving()) return;
  if (nowMs - lastPacketMs >= kPatienceMs) return End(false);
  if (++stepsWaited < kStepsBeforeAsking) return;
  stepsWaited = 0;
  for (int slot = 0, asked = 0; slot < kBlockPackets && asked < kAskedAtATime; ++slot) {
    if (arrived[static_cast<std::size_t>(slot)]) continue;
    stack.Send(tImageStatus{true, static_cast<std::uint32_t>(firstPacket + slot)}.Message());
    ++asked;
  }
}

/** A PC has no flash to program, so a sound image has served its purpose, too. */
void tImageReceiver::End(bool isSound) {
  state = isSound ? tState::Verified : tState::Failed;
  image = {};
  const std::uint32_t code = isSound ? tImageStatus::Complete : tImageStatus::Failed;
  stack.Send(tImageStatus{.value = code}.Message());
}

tImageReceiver::tProgress tImageReceiver::Progress() const {
  const auto size = static_cast<int>(offer.size);
  return {state, size, std::min(firstPacket * kImagePacketBytes, size)};
}
