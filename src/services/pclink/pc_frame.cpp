#include "services/pclink/pc_frame.h"

#include "core/checksum.h"

namespace {

constexpr std::uint8_t kFirst = 0xAA;
constexpr std::uint8_t kSecond = 0x55;

void AppendChecksum(tByteArray& bytes, std::span<const std::uint8_t> of) {
  const std::uint16_t sum = Crc16(of);
  bytes.push_back(static_cast<std::uint8_t>(sum >> 8));
  bytes.push_back(static_cast<std::uint8_t>(sum));
}

}  // namespace

std::optional<tPcHeader> ReadPcHeader(std::span<const std::uint8_t, tPcHeader::kSize> bytes) {
  if (bytes[0] != kFirst || bytes[1] != kSecond) return std::nullopt;
  // PC programs are about that ask for user data without a checksum.
  if (bytes[2] != kPcUserDataGet && Crc8(bytes.first(8)) != bytes[8]) return std::nullopt;
  const std::uint32_t length =
      std::uint32_t{bytes[3]} << 16 | std::uint32_t{bytes[4]} << 8 | bytes[5];
  return tPcHeader{bytes[2], length, bytes[6], bytes[7]};
}

tByteArray tPcHeader::Bytes() const {
  const auto lengthByte = [this](int shift) { return static_cast<std::uint8_t>(length >> shift); };
  tByteArray bytes{kFirst,        kSecond,       command, lengthByte(16),
                   lengthByte(8), lengthByte(0), kind,    product};
  bytes.push_back(Crc8(bytes));
  return bytes;
}

tByteArray MakePcBlock(int number, std::span<const std::uint8_t> bytes) {
  constexpr std::uint8_t kErased = 0xFF;
  tByteArray block{static_cast<std::uint8_t>(number >> 8), static_cast<std::uint8_t>(number)};
  block.insert(block.end(), bytes.begin(), bytes.end());
  block.resize(2 + kPcBlockBytes, kErased);
  AppendChecksum(block, block);
  return block;
}

tByteArray MakePcFrame(std::uint8_t command, std::span<const std::uint8_t> payload,
                       std::uint8_t kind, std::uint8_t product) {
  const auto length = static_cast<std::uint32_t>(payload.size());
  tByteArray frame = tPcHeader{command, length, kind, product}.Bytes();
  frame.insert(frame.end(), payload.begin(), payload.end());
  AppendChecksum(frame, payload);
  return frame;
}

bool HasGoodChecksum(std::span<const std::uint8_t> payload) {
  if (payload.size() < 2) return false;
  const auto sum = payload.last(2);
  return Crc16(payload.first(payload.size() - 2)) == (sum[0] << 8 | sum[1]);
}
