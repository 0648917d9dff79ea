#include <algorithm>

#include "core/little_endian.h"
#include "core/trace.h"
#include "storage/devices/card_access.h"
#include "storage/devices/card_commands.h"
#include "storage/devices/sd_card.h"

namespace {

constexpr int kAttempts = 11;
constexpr int kBlockWords = tSectorDevice::kSectorSize / 4;
constexpr int kFirstWordPolls = 100'000;
constexpr int kWordPolls = 3000;
constexpr int kSlowHz = 595'238;
constexpr int kOneLineHz = 18'750'000;
constexpr int kMaxSlowClockTries = 1000;

/** The last line that fits counts. */
tCardResult DataErrorToResult(uint32_t status) {
  constexpr struct {
    uint32_t bit;
    tCardResult result;
    const char* text;
  } kErrors[] = {
      {kSdFifoError, kCardFifoError, "SDI Data Error(1): FIFO failure"},
      {kSdCrcError, kCardDataError, "SDI Data Error(2): CRC status failure"},
      {kSdStartBitError, kCardFifoError, "SDI Data Error(3): Start bit failure"},
      {kSdTimeout, kCardBusy, "SDI Data Error(4): Data/Busy Timeout"},
  };
  tCardResult result = kCardOk;
  for (const auto& error : kErrors) {
    if (!(status & error.bit)) continue;
    DbgPrintf("%s", error.text);
    result = error.result;
  }
  return result;
}

bool WaitForFifo(tSdController& controller, int polls) {
  while (polls-- > 0) {
    const uint32_t status = controller.Status();
    if (status & kSdDataErrors) return false;
    if (status & kSdFifoReady) return true;
  }
  return false;
}

}  // namespace

/** Cards of high capacity count their blocks, all others their bytes. */
uint32_t tSdCardVolume::Address(uint32_t sector) const {
  return data.version == 2 ? sector : sector * kSectorSize;
}

void tSdCardVolume::ShowAccess() const {
  ShowCardAccess(drive,
                 busWidth == tBusWidth::FourLines ? kFourLineAccessIcon : kOneLineAccessIcon);
}

void tSdCardVolume::PrepareRead(int attempt, bool& slowed) {
  if ((attempt >= 5 || kind == tCardKind::Mmc) && mmcFallback && busWidth != tBusWidth::OneLine) {
    DbgPrintf("Switch to MMC Mode: %dHz , Blk: %d", kOneLineHz, int(kSectorSize));
    link.SetClock(kOneLineHz);
    SetBusWidth(tBusWidth::OneLine);
  } else if (attempt > 0 && busWidth == tBusWidth::FourLines) {
    SetBusWidth(tBusWidth::FourLines);
  }
  if (!slowed && (attempt >= 1 || slowClockTries >= 10)) {
    slowed = true;
    slowClockTries = std::min(slowClockTries + 1, kMaxSlowClockTries);
    DbgPrintf("SDI Read SlowClockTries: %d", slowClockTries);
    link.SetClock(kSlowHz);
  }
}

tCardResult tSdCardVolume::EndOfTransfer(const char* what, bool complete) {
  const tCardResult error = DataErrorToResult(controller.Status());
  controller.ClearStatus();
  if (!complete || error) {
    DbgPrintf("SDI data transfer error at end of %s.", what);
    cardCounters.transferErrors++;
  }
  const tCardResult state = CheckTransferState();
  return !complete || error ? kCardDataError : state;
}

tCardResult tSdCardVolume::ReadBlock(uint32_t sector, uint8_t* out) {
  ShowAccess();
  controller.StartRead(kSectorSize);
  if (const tCardResult result = link.CommandWithStatus(kReadOneBlock, Address(sector)))
    return result;
  int words = 0;
  while (words < kBlockWords && WaitForFifo(controller, words ? kWordPolls : kFirstWordPolls))
    StoreLittle<uint32_t>(out + 4 * words++, controller.ReadFifo());
  return EndOfTransfer("read", words == kBlockWords);
}

tCardResult tSdCardVolume::WriteBlock(uint32_t sector, const uint8_t* from) {
  ShowAccess();
  controller.StartWrite(kSectorSize);
  if (const tCardResult result = link.CommandWithStatus(kWriteOneBlock, Address(sector)))
    return result;
  int words = 0;
  while (words < kBlockWords && WaitForFifo(controller, kWordPolls))
    controller.WriteFifo(LoadLittle<uint32_t>(from + 4 * words++));
  for (int i = 0; i < kWordPolls && controller.Status() & kSdTransferActive; i++) {
    controller.Pause(10);
    if (controller.Status() & kSdFifoReady)
      controller.WriteFifo(0xDECAFBAD);  // pushes the rest out
  }
  return EndOfTransfer("write", words == kBlockWords);
}

/** Waits until the card is through with a block and fit for the next. */
tCardResult tSdCardVolume::CheckTransferState() {
  enum { kTransfer = 4, kSendingData = 5, kReceivingData = 6, kProgramming = 7 };
  for (int budget = 10'000; budget > 0; budget--) {
    const bool answered = link.Command(kSendStatus, rca << 16, tResponse::Short) == kCardOk;
    const uint32_t status = answered ? link.Response() : 0;
    const uint32_t state = status >> 9 & 0xF;
    const bool isReady = status >> 8 & 1;
    if (state == kTransfer && isReady && StatusToError(status) == kCardOk) return kCardOk;
    if (state == kProgramming) continue;
    if (state == kSendingData || state == kReceivingData)
      link.Command(kStopTransmission, 0, tResponse::Short, true);
    else
      cardCounters.unexpectedStates++;
    budget -= 500;
  }
  HandleError();
  cardCounters.failedRecoveries++;
  controller.ClearStatus();
  return kCardRetriesExhausted;
}

bool tSdCardVolume::ReadSectors(uint32_t first, int count, uint8_t* out) {
  if (!ready || first + uint64_t(count) > sectorCount) return false;
  tSelection selection(*this);
  const int usualHz = link.ClockHz();
  bool slowed = false;
  bool done = true;
  for (int i = 0; i < count && done; i++) {
    done = false;
    for (int attempt = 0; attempt < kAttempts && !done; attempt++) {
      PrepareRead(attempt, slowed);
      done = ReadBlock(first + uint32_t(i), out + i * kSectorSize) == kCardOk;
      cardCounters.retriesOfLastRead = attempt;
    }
  }
  if (slowed) link.SetClock(usualHz);
  return done;
}

int tSdCardVolume::WriteSectors(uint32_t first, const uint8_t* from, int count) {
  if (!ready || first + uint64_t(count) > sectorCount) return 0;
  tSelection selection(*this);
  if (kind == tCardKind::Sd && busWidth == tBusWidth::OneLine) SetBusWidth(tBusWidth::FourLines);
  for (int i = 0; i < count; i++) {
    bool done = false;
    for (int attempt = 0; attempt < kAttempts && !done; attempt++)
      done = WriteBlock(first + uint32_t(i), from + i * kSectorSize) == kCardOk;
    if (!done) return i;
  }
  return count;
}
