#pragma once

#include <optional>
#include <span>

#include "storage/devices/card_registers.h"
#include "storage/devices/card_result.h"
#include "storage/devices/sector_device.h"

/** A memory card in its SPI mode. A reader supplies the transport operations; all that a card is
 *  told and how it is brought back after a failure is here. Whatever blocks the card itself has,
 *  its sectors are of 512 bytes, and each takes a command of its own. Sectors move only to and
 *  from the card that was started, never one that has taken its place since. */
class tSpiSdCardVolume : public tSectorDevice {
 public:
  /** `instance` counts the cards and places their access icon. */
  explicit tSpiSdCardVolume(int instance) : tSectorDevice(VolumeTypeSdCard), instance(instance) {}

  void ProbeMedia() override;
  bool IsMediaPresent() override;
  int32_t GetMediaId() override;
  tMediaInfo GetMediaInfo() override;
  std::vector<uint8_t> GetCardId() override;
  void StartMedia() override;
  uint32_t GetSectorCount() override { return sectorCount; }
  bool IsWriteProtected() const override { return isWriteProtected; }
  int GetMaxReadSectors() override { return kLongestRun; }
  int GetMaxWriteSectors() override { return kLongestRun; }
  bool ReadSectors(uint32_t first, int count, uint8_t* out) override;
  int WriteSectors(uint32_t first, const uint8_t* data, int count) override;

 protected:
  // Transport. Those with a tCardResult fail with kCardPortClosed when the reader is not there.
  virtual tCardResult SendCommandBytes(std::span<const uint8_t> bytes) = 0;
  virtual void Clock(int cycles, bool selected) = 0;
  /** Waits up to `pollLimit` bytes for the first that is not 0xFF. */
  virtual tCardResult ReadBytes(std::span<uint8_t> out, int pollLimit) = 0;
  /** Sends a block with its start mark and checksum; kCardDataError when the card refuses it. */
  virtual tCardResult WriteDataBlock(std::span<const uint8_t> data) = 0;
  virtual tCardResult WaitNotBusy(int startClocks, int limit) = 0;
  virtual void SetClock(int hz) = 0;
  /** False when the reader has no switch for the card's supply. */
  virtual bool SetPower(bool on) = 0;

  int busyLimit = 16000;  // polls while the card is busy
  int writeFactor = 32;   // how much longer it may take after a write

 private:
  static constexpr int kLongestRun = 64;  // sectors; other tasks wait meanwhile

  struct tAnswer {
    tCardResult result;
    uint8_t status = 0;  // the second byte that some commands give
  };
  tCardResult Begin(uint8_t command, uint32_t argument);
  tAnswer SpiCommand(uint8_t command, uint32_t argument = 0, bool twoBytes = false);
  tCardResult ReadBlock(uint8_t command, uint32_t argument, std::span<uint8_t> out);
  tCardResult ReadSpiBlock(uint32_t address, uint8_t* out);
  tCardResult WriteSpiBlock(uint32_t address, const uint8_t* data);
  tCardResult ReadStatus();
  bool ResetSpiCard();
  bool ReadSpiCsd();
  std::optional<tCardRegister> ReadSpiCid();
  void SlowDown();
  bool IsStartedCard();
  bool ReadSector(uint32_t sector, uint8_t* out);
  bool WriteSector(uint32_t sector, const uint8_t* data);

  const int instance;
  uint32_t sectorCount = 0;
  bool isWriteProtected = false;
  std::optional<tCardRegister> startedCid;
  bool mayBeAnother = false;  // a reset brings up whatever card is in the slot
  bool cardPresent = false;   // it answered, and must be ready before the deadline
  int64_t presenceDeadline = 0;
  bool ready = false;
  int spiClockHz = 20'000'000;
};
