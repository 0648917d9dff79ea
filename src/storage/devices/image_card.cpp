#include "storage/devices/image_card.h"

#include <algorithm>
#include <cstring>

#include "storage/devices/card_commands.h"
#include "storage/devices/card_crc.h"

namespace {

enum : uint8_t {
  kReady = 0x00,
  kIdle = 0x01,
  kIllegal = 0x04,
  kCrcError = 0x08,
  kAddressError = 0x20,
  kParameterError = 0x40,
};

constexpr uint8_t kStartOfBlock = 0xFE;
constexpr uint8_t kAccepted = 0x05;
constexpr uint8_t kRejectedCrc = 0x0B;
constexpr uint8_t kProtectedStatus = 0x20;
/** Byte addresses have 32 bits, and the register of a card's size ends here too. */
constexpr int64_t kLargestCard = int64_t(4096) * 512 * 2048;

/** The smallest size that the register can tell and that holds the image; what is read beyond the
 *  image's end is zeros. */
tCardRegister MakeCsd(int64_t imageBytes) {
  tCardRegister csd{};
  const int64_t sectors = (imageBytes + 511) / 512;
  uint32_t lengthBits = 9, multiplier = 0;
  const auto blocks = [&] {
    const int64_t unit = int64_t(1) << (multiplier + 2 + lengthBits - 9);
    return std::max<int64_t>((sectors + unit - 1) / unit, 1);
  };
  while (blocks() > 4096) multiplier < 7 ? multiplier++ : lengthBits++;
  SetRegisterBits(csd, 118, 112, 0x26);  // 1.5 ms to the first byte
  SetRegisterBits(csd, 83, 80, lengthBits);
  SetRegisterBits(csd, 73, 62, uint32_t(blocks() - 1));
  SetRegisterBits(csd, 49, 47, multiplier);
  SetRegisterBits(csd, 28, 26, 2);
  SetRegisterBits(csd, 25, 22, lengthBits);
  csd[15] = CommandCrc({csd.data(), 15});
  return csd;
}

tCardRegister MakeCid(uint32_t serialNumber) {
  tCardRegister cid{};
  std::memcpy(&cid[3], "IMAGE ", 6);
  SetRegisterBits(cid, 47, 40, 0x10);
  SetRegisterBits(cid, 39, 16, serialNumber);
  SetRegisterBits(cid, 15, 8, 0x19);
  cid[15] = CommandCrc({cid.data(), 15});
  return cid;
}

}  // namespace

void tImageCard::OpenCard(const host::tFileStatus& status) {
  file = host::tFile(path, host::tFile::tAccess::Write);
  readOnly = !file.IsOpen();
  if (readOnly) file = host::tFile(path, host::tFile::tAccess::Read);
  // Two instruments that write to one card would ruin it.
  if (status.size > kLargestCard || status.size == 0 || !file.Lock()) file.Close();
  known = status;
  writtenSince = false;
  isReady = false;
  startRounds = 0;
  insertions++;
  const uint64_t mixed = (status.number ^ status.volume << 7) * 0x9E3779B97F4A7C15;
  csd = MakeCsd(status.size);
  cid = MakeCid((uint32_t(mixed >> 41) + insertions) & 0xFFFFFF);
}

void tImageCard::CheckSlot() {
  const auto status = host::FileStatus(path);
  if (!status) {
    file.Close();
    isReady = false;
    return;
  }
  const bool isKnown = file.IsOpen() && status->IsSameFile(known) && status->size == known.size &&
                       (writtenSince || status->changedNs == known.changedNs);
  if (!isKnown) return OpenCard(*status);
  known = *status;
  writtenSince = false;
}

void tImageCard::Idle(int) {
  state = tState::Command;
  incoming.clear();
  answer.clear();
  sent = 0;
}

void tImageCard::Answer(std::initializer_list<uint8_t> bytes) {
  answer.assign({0xFF, 0xFF});  // cards take a while
  answer.insert(answer.end(), bytes);
  sent = 0;
}

void tImageCard::AnswerBlock(const uint8_t* data, size_t count) {
  Answer({kReady, 0xFF, kStartOfBlock});
  answer.insert(answer.end(), data, data + count);
  const uint16_t crc = BlockCrc({data, count});
  answer.insert(answer.end(), {uint8_t(crc >> 8), uint8_t(crc)});
}

void tImageCard::Run(uint8_t command, uint32_t argument) {
  if (command == kGoIdle || command == kSendOpCond || command == kSendCid) CheckSlot();
  if (!file.IsOpen()) return;
  switch (command) {
    case kGoIdle:
      isReady = false;
      startRounds = 3;
      blockLength = 512;
      return Answer({kIdle});
    case kSendOpCond:
      if (!isReady && startRounds == 0) return;  // a new card first wants to be told to go idle
      isReady = isReady || --startRounds == 0;
      return Answer({isReady ? kReady : kIdle});
    case kCrcOnOff:
      return Answer({isReady ? kReady : kIdle});
  }
  if (isReady)
    RunWhenReady(command, argument);
  else if (startRounds > 0)
    Answer({kIdle | kIllegal});
}

void tImageCard::RunWhenReady(uint8_t command, uint32_t argument) {
  const bool isOutside =
      argument + uint64_t(blockLength) > uint64_t(ReadCsd(csd, tCardKind::Mmc).sectorCount) * 512;
  switch (command) {
    case kSendCsd:
      return AnswerBlock(csd.data(), csd.size());
    case kSendCid:
      return AnswerBlock(cid.data(), cid.size());
    case kSendStatus:
      Answer({kReady, uint8_t(writeFailed ? kProtectedStatus : 0)});
      writeFailed = false;
      return;
    case kSetBlockLength:
      if (argument == 0 || argument > 2048) return Answer({kParameterError});
      blockLength = argument;
      return Answer({kReady});
    case kReadOneBlock: {
      if (isOutside || argument % blockLength) return Answer({kAddressError});
      std::array<uint8_t, 2048> block{};
      file.ReadAt(argument, block.data(), blockLength);
      return AnswerBlock(block.data(), blockLength);
    }
    case kWriteOneBlock:
      if (isOutside || argument % blockLength) return Answer({kAddressError});
      writeAddress = argument;
      state = tState::DataStart;
      return Answer({kReady});
    case kClearProtection:
      return Answer({kReady, 0x00, 0x00});
    default:
      return Answer({kIllegal});
  }
}

void tImageCard::Store() {
  const size_t length = blockLength;
  const uint16_t crc = uint16_t(incoming[length] << 8 | incoming[length + 1]);
  state = tState::Command;
  sent = 0;
  if (crc != BlockCrc({incoming.data(), length})) {
    answer = {kRejectedCrc};
  } else {
    // Bytes beyond the end of the image exist on the card alone.
    const size_t inside =
        size_t(std::clamp<int64_t>(known.size - writeAddress, 0, int64_t(length)));
    writeFailed = readOnly || !file.WriteAt(writeAddress, incoming.data(), inside);
    writtenSince = true;
    answer = {kAccepted, 0x00, 0x00};  // busy for a moment
  }
  incoming.clear();
}

uint8_t tImageCard::Exchange(uint8_t out) {
  uint8_t in = 0xFF;
  Receive(&in, 1);
  if (out != 0xFF || state != tState::Command || !incoming.empty()) Send(&out, 1);
  return in;
}

void tImageCard::Receive(uint8_t* out, size_t count) {
  const size_t given = std::min(count, answer.size() - sent);
  std::copy_n(answer.begin() + std::ptrdiff_t(sent), given, out);
  std::fill(out + given, out + count, uint8_t(0xFF));
  sent += given;
}

void tImageCard::Send(const uint8_t* data, size_t count) {
  while (count > 0) {
    if (state == tState::DataStart) {
      if (*data == kStartOfBlock) state = tState::Data;
      data++;
      count--;
      continue;
    }
    const size_t whole = state == tState::Data ? blockLength + 2 : 6;
    const size_t part = std::min(count, whole - incoming.size());
    incoming.insert(incoming.end(), data, data + part);
    data += part;
    count -= part;
    if (state == tState::Command && (incoming[0] & 0xC0) != 0x40) incoming.erase(incoming.begin());
    if (incoming.size() < whole) continue;
    if (state == tState::Data) {
      Store();
      continue;
    }
    const std::vector<uint8_t> frame = std::move(incoming);
    incoming.clear();
    if (frame[5] != CommandCrc({frame.data(), 5})) {
      if (file.IsOpen()) Answer({kCrcError});
      continue;
    }
    Run(frame[0] & 0x3F, uint32_t(frame[1]) << 24 | frame[2] << 16 | frame[3] << 8 | frame[4]);
  }
}
