#include "storage/devices/spi_sd_card.h"

#include <algorithm>
#include <bit>

#include "host/clock.h"
#include "kernel/task.h"
#include "storage/devices/card_access.h"
#include "storage/devices/card_commands.h"
#include "storage/devices/card_crc.h"

namespace {

constexpr int kStartHz = 200'000;
constexpr int kFullHz = 20'000'000;
constexpr int kLowestHz = 5'000'000;
constexpr int kTransferAttempts = 6;
constexpr int kPowerUpMs = 5000;
constexpr uint8_t kStartOfBlock = 0xFE;

/** Failed probes until a silent card is tried as if it had answered; for all readers together. */
constexpr int kSilentProbes = 10;
int silentProbes = 0;

/** The lowest bit that is set decides. */
template <size_t kBits>
tCardResult Decode(uint8_t bits, const std::array<tCardResult, kBits>& results) {
  const size_t lowest = size_t(std::countr_zero(bits));
  return lowest < kBits ? results[lowest] : kCardOk;
}

tCardResult DecodeResponse(uint8_t response) {
  return Decode<7>(response, {kCardIdle, kCardEraseReset, kCardIllegalCommand, kCardCommandCrcError,
                              kCardEraseSequenceError, kCardAddressError, kCardParameterError});
}

tCardResult DecodeStatus(uint8_t status) {
  return Decode<8>(status & 0xFE, {kCardOk, kCardProtectedEraseSkipped, kCardGeneralError,
                                   kCardControllerError, kCardEccFailed, kCardWriteProtected,
                                   kCardEraseParameterError, kCardOutOfRange});
}

bool IsPoweringUp(tCardResult result) { return result == kCardIdle; }

}  // namespace

tCardResult tSpiSdCardVolume::Begin(uint8_t command, uint32_t argument) {
  std::array<uint8_t, 6> frame = {uint8_t(0x40 | command), uint8_t(argument >> 24),
                                  uint8_t(argument >> 16), uint8_t(argument >> 8),
                                  uint8_t(argument)};
  frame[5] = CommandCrc({frame.data(), 5});
  if (const tCardResult result = SendCommandBytes(frame)) return result;
  Clock(8, true);
  uint8_t response = 0;
  if (const tCardResult result = ReadBytes({&response, 1}, 64))
    return result == kCardNoData ? kCardNoAnswer : result;
  return DecodeResponse(response);
}

tSpiSdCardVolume::tAnswer tSpiSdCardVolume::SpiCommand(uint8_t command, uint32_t argument,
                                                       bool twoBytes) {
  tAnswer answer{Begin(command, argument)};
  if (answer.result != kCardNoAnswer && answer.result != kCardPortClosed) {
    if (twoBytes) ReadBytes({&answer.status, 1}, 0);
    WaitNotBusy(0, 10'000);
  }
  Clock(24, false);
  return answer;
}

tCardResult tSpiSdCardVolume::ReadBlock(uint8_t command, uint32_t argument,
                                        std::span<uint8_t> out) {
  std::array<uint8_t, 1 + kSectorSize + 2> block;
  const auto whole = std::span(block).first(out.size() + 3);
  if (out.size() > 32) ShowCardAccess(instance, kOneLineAccessIcon);
  tCardResult result = Begin(command, argument);
  if (result == kCardOk) result = ReadBytes(whole, busyLimit);
  Clock(24, false);
  if (result != kCardOk) return result;
  if (block[0] != kStartOfBlock) return kCardBadToken;
  std::copy_n(&block[1], out.size(), out.begin());
  const uint8_t* crc = &block[1 + out.size()];
  return BlockCrc(out) == (crc[0] << 8 | crc[1]) ? kCardOk : kCardDataError;
}

tCardResult tSpiSdCardVolume::ReadStatus() {
  const tAnswer answer = SpiCommand(kSendStatus, 0, true);
  return answer.result ? answer.result : DecodeStatus(answer.status);
}

tCardResult tSpiSdCardVolume::ReadSpiBlock(uint32_t address, uint8_t* out) {
  const tCardResult result = ReadBlock(kReadOneBlock, address, {out, kSectorSize});
  if (result == kCardBadToken) ReadStatus();  // clears what the card holds against us
  return result;
}

tCardResult tSpiSdCardVolume::WriteSpiBlock(uint32_t address, const uint8_t* data) {
  ShowCardAccess(instance, kOneLineAccessIcon);
  tCardResult result = Begin(kWriteOneBlock, address);
  if (result == kCardOk) result = WriteDataBlock({data, kSectorSize});
  Clock(24, false);
  const tCardResult status = ReadStatus();  // tells why the card refused the block
  return status ? status : result;
}

bool tSpiSdCardVolume::ResetSpiCard() {
  mayBeAnother = true;
  SetClock(kStartHz);
  Clock(10'000, true);
  for (int round = 0; round < 10; round++) {
    Clock(100, false);
    if (!IsPoweringUp(SpiCommand(kGoIdle).result)) continue;
    tCardResult result = kCardIdle;
    for (int i = 0; i < 400 && IsPoweringUp(result); i++) result = SpiCommand(kSendOpCond).result;
    if (IsPoweringUp(result)) continue;
    if (result != kCardOk) return false;
    SetClock(spiClockHz);
    return SpiCommand(kSetBlockLength, kSectorSize).result == kCardOk;
  }
  return false;
}

void tSpiSdCardVolume::ProbeMedia() {
  SetClock(kStartHz);
  if (cardPresent) return;
  if (SetPower(true)) TaskSleep(100);
  Clock(100, false);
  const tCardResult result = SpiCommand(kGoIdle).result;
  if (result != kCardOk && !IsPoweringUp(result) && silentProbes < kSilentProbes) {
    silentProbes++;
    return;
  }
  silentProbes = 0;
  cardPresent = true;
  presenceDeadline = host::TheClock().Milliseconds() + kPowerUpMs;
}

bool tSpiSdCardVolume::IsMediaPresent() {
  if (!cardPresent) return false;
  tCardResult result = kCardIdle;
  for (int i = 0; i < 5 && IsPoweringUp(result); i++) {
    Clock(100, false);
    result = SpiCommand(kSendOpCond).result;
  }
  const bool isLate = host::TheClock().Milliseconds() > presenceDeadline;
  if ((result != kCardOk && !IsPoweringUp(result)) || isLate) cardPresent = false;
  ready = result == kCardOk;
  if (ready)
    Clock(1024, false);
  else if (!cardPresent)
    SetPower(false);
  return ready;
}

bool tSpiSdCardVolume::ReadSpiCsd() {
  tCardRegister csd;
  SpiCommand(kCrcOnOff, 1);
  if (ReadBlock(kSendCsd, 0, csd) != kCardOk) return false;
  const tCardData card = ReadCsd(csd, tCardKind::Mmc);
  const bool isUsable =
      card.readBlockLength >= 32 &&
      (card.writeBlockLength == card.readBlockLength || card.writeBlockLength == 1);
  if (!isUsable || SpiCommand(kSetBlockLength, kSectorSize).result != kCardOk) return false;
  sectorCount = card.sectorCount;
  isWriteProtected = card.isWriteProtected;
  // Ten polls for each half microsecond of the access time, and what the card needs in clocks.
  busyLimit = int(card.accessClocks * 10 + 10 * ((card.accessTimeNs + 250) / 500));
  writeFactor = int(card.writeFactor);
  return true;
}

void tSpiSdCardVolume::StartMedia() {
  sectorCount = 0;
  startedCid = ReadSpiCid();
  for (int round = 0; round < 5; round++) {
    if (ReadSpiCsd()) {
      spiClockHz = kFullHz;
      SetClock(spiClockHz);
      return;
    }
    ResetSpiCard();
  }
  if (SetPower(false)) TaskSleep(100);
}

std::optional<tCardRegister> tSpiSdCardVolume::ReadSpiCid() {
  tCardRegister cid;
  for (int round = 0; round < kTransferAttempts; round++) {
    if (ReadBlock(kSendCid, 0, cid) == kCardOk) return cid;
    ResetSpiCard();
  }
  return std::nullopt;
}

int32_t tSpiSdCardVolume::GetMediaId() {
  const auto cid = ReadSpiCid();
  if (!cid) cardPresent = ready = false;
  return cid ? ReadCid(*cid, tCardKind::Mmc).serialNumber : -1;
}

tMediaInfo tSpiSdCardVolume::GetMediaInfo() {
  const auto cid = ReadSpiCid();
  return cid ? ReadCid(*cid, tCardKind::Mmc) : tMediaInfo();
}

std::vector<uint8_t> tSpiSdCardVolume::GetCardId() {
  const auto cid = ready ? ReadSpiCid() : std::nullopt;
  return cid ? std::vector<uint8_t>(cid->begin(), cid->end()) : std::vector<uint8_t>();
}

void tSpiSdCardVolume::SlowDown() {
  spiClockHz = std::max(spiClockHz - 5'000'000, kLowestHz);
  SetClock(spiClockHz);
}

bool tSpiSdCardVolume::IsStartedCard() {
  if (mayBeAnother) mayBeAnother = !startedCid || ReadSpiCid() != startedCid;
  return !mayBeAnother;
}

bool tSpiSdCardVolume::ReadSector(uint32_t sector, uint8_t* out) {
  for (int attempt = 0; attempt < kTransferAttempts && IsStartedCard(); attempt++) {
    if (ReadSpiBlock(sector * kSectorSize, out) == kCardOk) return true;
    if (attempt % 2 == 0) SlowDown();
    if (!ResetSpiCard()) return false;
  }
  return false;
}

bool tSpiSdCardVolume::WriteSector(uint32_t sector, const uint8_t* data) {
  for (int attempt = 0; attempt < kTransferAttempts && IsStartedCard(); attempt++) {
    const tCardResult result = WriteSpiBlock(sector * kSectorSize, data);
    if (result == kCardOk) return true;
    if (result == kCardWriteProtected)
      SpiCommand(kClearProtection, sector * kSectorSize);
    else if (!ResetSpiCard())
      return false;
  }
  return false;
}

bool tSpiSdCardVolume::ReadSectors(uint32_t first, int count, uint8_t* out) {
  if (first + int64_t(count) > sectorCount) return false;
  int done = 0;
  while (done < count && ReadSector(first + uint32_t(done), out + done * kSectorSize)) done++;
  return done == count;
}

int tSpiSdCardVolume::WriteSectors(uint32_t first, const uint8_t* data, int count) {
  if (first + int64_t(count) > sectorCount) return 0;
  int done = 0;
  while (done < count && WriteSector(first + uint32_t(done), data + done * kSectorSize)) done++;
  return done;
}
