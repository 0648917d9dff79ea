#pragma once

#include "storage/devices/card_info.h"
#include "storage/devices/sd_link.h"
#include "storage/devices/sector_device.h"

/** The card in one of the instrument's own slots, SD or MMC, behind its SD host controller. */
class tSdCardVolume : public tSectorDevice {
 public:
  /** `drive` places the access icon. The controller is shared by the slots. */
  tSdCardVolume(int slot, int drive, tSdController& controller)
      : tSectorDevice(VolumeTypeSdCard),
        slot(slot),
        drive(drive),
        controller(controller),
        link(controller) {}

  /** Reads that keep failing go on with a single data line; for good unless it is forbidden. */
  void AllowOneLine(bool allowed) { mmcFallback = allowed; }

  void ProbeMedia() override;
  bool IsMediaPresent() override { return ready; }
  int32_t GetMediaId() override;
  tMediaInfo GetMediaInfo() override { return ReadCid(cid, kind); }
  std::vector<uint8_t> GetCardId() override;
  uint32_t GetSectorCount() override { return ready ? sectorCount : 0; }
  int GetMaxReadSectors() override { return 1; }
  int GetMaxWriteSectors() override { return 256; }
  bool ReadSectors(uint32_t first, int count, uint8_t* out) override;
  int WriteSectors(uint32_t first, const uint8_t* data, int count) override;

 private:
  using tResponse = tSdController::tResponse;
  enum class tBusWidth { NotSet, OneLine, FourLines };

  /** Keeps the card's slot selected for a scope. */
  class tSelection {
   public:
    explicit tSelection(tSdCardVolume& card);
    ~tSelection() { controller.Pause(20); }
    tSelection(const tSelection&) = delete;

   private:
    tSdController& controller;
  };

  // Bringing a card up (sd_card.cpp).
  void InitCard();
  bool Identify();
  bool IsMmc();
  bool IsSd();
  void Restart();
  bool Accept();
  tCardResult AssignAddress();
  tCardResult ReadRegister(uint8_t command, uint32_t argument, tCardRegister& out);
  bool DecodeCsd();
  tCardResult SelectCard();
  tCardResult SetBusWidth(tBusWidth width);
  int TransferClock() const { return kind == tCardKind::Mmc ? 20'000'000 : 25'000'000; }
  void Publish();

  // Moving blocks (sd_card_transfer.cpp).
  uint32_t Address(uint32_t sector) const;
  void PrepareRead(int attempt, bool& slowed);
  tCardResult ReadBlock(uint32_t sector, uint8_t* out);
  tCardResult WriteBlock(uint32_t sector, const uint8_t* data);
  tCardResult EndOfTransfer(const char* what, bool complete);
  tCardResult CheckTransferState();
  void HandleError();
  void ShowAccess() const;

  const int slot;
  const int drive;
  tSdController& controller;
  tSdLink link;

  bool ready = false;
  bool mmcFallback = true;
  tCardKind kind = tCardKind::None;
  tBusWidth busWidth = tBusWidth::NotSet;
  uint32_t rca = 0;  // the address that the card answers to
  tCardRegister csd{}, cid{};
  tCardData data;
  uint32_t sectorCount = 0;

  int64_t nextSdProbe = 0;  // host milliseconds
  int sdProbeBudget = 0;    // rounds that a card powering up still has
  int slowClockTries = 0;
};
