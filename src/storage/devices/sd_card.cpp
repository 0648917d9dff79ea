#include "storage/devices/sd_card.h"

#include "core/trace.h"
#include "host/clock.h"
#include "storage/devices/card_commands.h"

namespace {

constexpr uint32_t kVoltages = 0x00FF8000;
constexpr uint32_t kPoweredUp = 0x80000000;
constexpr int kStartHz = 300'000;
constexpr int kPowerUpRounds = 5;
constexpr int kSdProbePauseMs = 200;

std::string Decimal(const tCardRegister& bytes) {
  std::string text;
  for (const uint8_t byte : bytes) text += std::to_string(byte);
  return text;
}

}  // namespace

tCardCounters cardCounters;

tCardInfo& CardInfo(int slot) {
  static std::array<tCardInfo, kCardSlots> infos;
  return infos[size_t(slot)];
}

tSdCardVolume::tSelection::tSelection(tSdCardVolume& card) : controller(card.controller) {
  controller.Pause(10);
  controller.SelectSlot(card.slot);
  card.link.SetClock(card.link.ClockHz());
  controller.Pause(10);
}

void tSdCardVolume::ProbeMedia() {
  if (ready) return;
  InitCard();
}

void tSdCardVolume::Restart() {
  rca = 0;
  link.SetClock(kStartHz);
  controller.Reset();
  controller.Pause(1000);
  link.Command(kGoIdle, 0, tResponse::None);
}

void tSdCardVolume::InitCard() {
  controller.Pause(50);
  if (host::TheClock().Milliseconds() < nextSdProbe) return;
  CardInfo(slot) = {};
  tSelection selection(*this);
  ready = Identify() && Accept();
  slowClockTries = 0;
  if (ready) Publish();
}

/** Learns what kind of card there is. SD cards may take several probes to power up. */
bool tSdCardVolume::Identify() {
  if (sdProbeBudget > 0) {
    if (!IsSd()) {
      sdProbeBudget--;
      return false;
    }
    kind = tCardKind::Sd;
    return true;
  }
  busWidth = tBusWidth::NotSet;
  Restart();
  kind = IsMmc() ? tCardKind::Mmc : IsSd() ? tCardKind::Sd : tCardKind::None;
  return kind != tCardKind::None;
}

bool tSdCardVolume::IsMmc() {
  std::string& status = CardInfo(slot).status;
  for (int round = 0; round < kPowerUpRounds; round++) {
    const tCardResult result = link.SendCommand(kSendOpCond, kVoltages, tResponse::Short, true);
    if (result == kCardOk && link.Response() & kPoweredUp) return true;
    status = result ? "CheckIfMMC - Error: " + std::to_string(result) : "CheckIfMMC - OCR Failed";
    if (result == kCardResponseTimeout) return false;
    controller.Pause(10'000);
  }
  return false;
}

bool tSdCardVolume::IsSd() {
  if (sdProbeBudget == 0) sdProbeBudget = kPowerUpRounds;
  nextSdProbe = host::TheClock().Milliseconds() + kSdProbePauseMs;
  tCardResult result = link.SendCommand(kNextIsForSd, rca << 16, tResponse::Short);
  if (result == kCardOk)
    result = link.SendCommand(kSdSendOpCond, kVoltages, tResponse::Short, true);
  if (result == kCardOk && link.Response() & kPoweredUp) {
    sdProbeBudget = 0;
    nextSdProbe = 0;
    return true;
  }
  CardInfo(slot).status =
      result ? "CheckIfSD - Error: " + std::to_string(result) : "CheckIfSD - OCR Failed";
  return false;
}

tCardResult tSdCardVolume::ReadRegister(uint8_t command, uint32_t argument, tCardRegister& out) {
  if (const tCardResult result = link.Command(command, argument, tResponse::Long)) return result;
  const auto words = controller.Response();
  for (size_t i = 0; i < out.size(); i++) out[i] = uint8_t(words[i / 4] >> (24 - i % 4 * 8));
  out[15] |= 1;
  return kCardOk;
}

tCardResult tSdCardVolume::AssignAddress() {
  const bool isMmc = kind == tCardKind::Mmc;
  rca = isMmc ? uint32_t(slot + 3855) : 0;
  if (const tCardResult result = link.Command(kSetRelativeAddress, rca << 16, tResponse::Short))
    return result;
  if (!isMmc) rca = link.Response() >> 16;  // SD cards choose their own
  return kCardOk;
}

tCardResult tSdCardVolume::SelectCard() {
  const tCardResult result = link.CommandWithStatus(kSelectCard, rca << 16);
  if (result) DbgPrintf("SelectCard - Failure1\r");
  return result;
}

tCardResult tSdCardVolume::SetBusWidth(tBusWidth width) {
  if (width == tBusWidth::NotSet) return kCardBadBusWidth;
  const bool four = width == tBusWidth::FourLines;
  if (kind == tCardKind::Sd) {
    tCardResult result = link.CommandWithStatus(kNextIsForSd, rca << 16);
    if (!result) result = link.CommandWithStatus(kSetBusWidthOfSd, four ? 2 : 0, true);
    if (!result && four) result = link.CommandWithStatus(kNextIsForSd, rca << 16);
    if (!result && four) result = link.CommandWithStatus(kSetClearPullUp, 0, true);
    if (result) return result;
  }
  busWidth = kind == tCardKind::Mmc ? tBusWidth::OneLine : width;
  controller.SetDataLines(busWidth == tBusWidth::FourLines ? 4 : 1);
  return kCardOk;
}

bool tSdCardVolume::DecodeCsd() {
  data = ReadCsd(csd, kind);
  const bool isUsable = data.readBlockLength == data.writeBlockLength &&
                        data.readBlockLength >= 256 && data.readBlockLength <= 2048;
  sectorCount = isUsable ? data.sectorCount : 0;
  DbgPrintf("SD - DAT: %d ns", int(data.accessTimeNs));
  return isUsable;
}

/** From a card that has powered up to one that takes transfers. */
bool tSdCardVolume::Accept() {
  if (ReadRegister(kAllSendCid, 0, cid) || AssignAddress() ||
      ReadRegister(kSendCsd, rca << 16, csd) || !DecodeCsd())
    return false;
  link.SetClock(TransferClock());
  return !SelectCard() && !SetBusWidth(tBusWidth::FourLines) &&
         !link.CommandWithStatus(kSetBlockLength, kSectorSize);
}

void tSdCardVolume::Publish() {
  const tMediaInfo media = ReadCid(cid, kind);
  tCardInfo& info = CardInfo(slot);
  info.kind = kind;
  info.status = "Initizalized";
  info.csdVersion = data.version;
  info.sectorCount = sectorCount;
  info.blockLength = kSectorSize;
  info.transferClockHz = uint32_t(TransferClock());
  info.accessTimeNs = data.accessTimeNs;
  info.manufacturerId =
      kind == tCardKind::Sd ? RegisterBits(cid, 127, 120) : RegisterBits(cid, 127, 104);
  info.serialNumber = media.serialNumber;
  info.csd = csd;
  info.cid = cid;
  info.csdText = Decimal(csd);
  info.cidText = Decimal(cid);
}

int32_t tSdCardVolume::GetMediaId() {
  if (!ready) return -1;
  tSelection selection(*this);
  if (link.CommandWithStatus(kSendStatus, rca << 16)) {
    ready = false;
    return -1;
  }
  return ReadCid(cid, kind).serialNumber;
}

std::vector<uint8_t> tSdCardVolume::GetCardId() {
  return ready ? std::vector<uint8_t>(cid.begin(), cid.end()) : std::vector<uint8_t>();
}

/** Brings a card back that stopped answering in the middle of its work. */
void tSdCardVolume::HandleError() {
  DbgPrintf("HandleError\r");
  Restart();
  if (!IsMmc() && !IsSd() && !IsSd()) return;
  if (ReadRegister(kAllSendCid, 0, cid) || AssignAddress()) return;
  link.SetClock(TransferClock());
  if (!SelectCard()) SetBusWidth(tBusWidth::FourLines);
}
