#include "image_card.h"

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

constexpr size_t kCommandLength = 6;
constexpr uint8_t kStartOfBlock = 0xFE;
constexpr uint8_t kAccepted = 0x05;
constexpr uint8_t kRejectedCrc = 0x0B;
constexpr uint8_t kProtectedStatus = 0x20;

/** The smallest size that the register can tell and that holds the image; what is read beyond the
 *  image's end is zeros. */
tCardRegister MakeCsd(int64_t imageBytes, bool isWriteProtected) {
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
  SetRegisterBits(csd, 12, 12, isWriteProtected);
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
  if (status.size == 0) file.Close();
  known = status;
  isReady = false;
  startRounds = 0;
  insertions++;
  csd = MakeCsd(status.size, readOnly);
  capacity = int64_t(ReadCsd(csd, tCardKind::Mmc).sectorCount) * 512;
  cid = MakeCid(insertions);
}

void tImageCard::CheckSlot() {
  const auto status = host::FileStatus(path);
  if (file.IsOpen() && status && status->IsSameFile(known)) return;
  file.Close();
  isReady = false;
  if (status) OpenCard(*status);
}

void tImageCard::Idle(int) {
  state = tState::Command;
  received = answerLength = sent = 0;
}

void tImageCard::Answer(std::initializer_list<uint8_t> bytes) {
  constexpr size_t kDelay = 2;  // cards take a while
  std::ranges::copy(bytes, std::fill_n(answer.begin(), kDelay, uint8_t(0xFF)));
  answerLength = kDelay + bytes.size();
  sent = 0;
}

void tImageCard::AnswerBlock(const uint8_t* data, size_t count) {
  Answer({kReady, 0xFF, kStartOfBlock});
  std::copy_n(data, count, &answer[answerLength]);
  answerLength += count;
  const uint16_t crc = BlockCrc({data, count});
  answer[answerLength++] = uint8_t(crc >> 8);
  answer[answerLength++] = uint8_t(crc);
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
  const bool isOutside = int64_t(argument) + blockLength > capacity;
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
      if (argument == 0 || argument > kLongestBlock) return Answer({kParameterError});
      blockLength = argument;
      return Answer({kReady});
    case kReadOneBlock:
      if (isOutside || argument % blockLength) return Answer({kAddressError});
      incoming.fill(0);
      file.ReadAt(argument, incoming.data(), blockLength);
      return AnswerBlock(incoming.data(), blockLength);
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

void tImageCard::TakeCommand() {
  if (incoming[5] == CommandCrc({incoming.data(), 5})) {
    Run(incoming[0] & 0x3F,
        uint32_t(incoming[1]) << 24 | incoming[2] << 16 | incoming[3] << 8 | incoming[4]);
  } else if (file.IsOpen()) {
    Answer({kCrcError});
  }
}

void tImageCard::TakeBlock() {
  const std::span<const uint8_t> block(incoming.data(), blockLength);
  const bool isWhole = BlockCrc(block) == (incoming[blockLength] << 8 | incoming[blockLength + 1]);
  if (isWhole) writeFailed = readOnly || !file.WriteAt(writeAddress, block.data(), block.size());
  state = tState::Command;
  answer[0] = isWhole ? kAccepted : kRejectedCrc;
  answer[1] = answer[2] = 0x00;  // busy for a moment
  answerLength = isWhole ? 3 : 1;
  sent = 0;
}

uint8_t tImageCard::Exchange(uint8_t out) {
  const uint8_t in = sent < answerLength ? answer[sent++] : 0xFF;
  if (out != 0xFF || state == tState::Data || received > 0) Send(&out, 1);
  return in;
}

void tImageCard::Receive(uint8_t* out, size_t count) {
  const size_t given = std::min(count, answerLength - sent);
  std::copy_n(answer.data() + sent, given, out);
  std::fill(out + given, out + count, uint8_t(0xFF));
  sent += given;
}

void tImageCard::Send(const uint8_t* data, size_t count) {
  for (const uint8_t* end = data + count; data < end;) {
    if (state == tState::DataStart) {
      if (*data++ == kStartOfBlock) state = tState::Data;
      continue;
    }
    if (state == tState::Command && received == 0 && (*data & 0xC0) != 0x40) {
      data++;  // no command begins so
      continue;
    }
    const size_t whole = state == tState::Data ? blockLength + 2 : kCommandLength;
    const size_t part = std::min(size_t(end - data), whole - received);
    std::copy_n(data, part, &incoming[received]);
    data += part;
    received += part;
    if (received < whole) continue;
    received = 0;
    state == tState::Data ? TakeBlock() : TakeCommand();
  }
}
