#pragma once

#include "core/byte_array.h"
#include "dialogs/service/updates/serial_job.h"

/** Firmware for the chip of a GPS module. Its boot loader takes a small program first, the
 *  downloader; that takes the firmware in blocks, and says of each whether it has come whole. */
class tDownloaderJob : public tSerialJob {
 public:
  tDownloaderJob(tByteArray downloader, tByteArray firmware);
  ~tDownloaderJob() override;

  int Percent() const override;

 private:
  enum class tNext { Downloader, FullSpeed, Size, Reply, GpsOff, GpsOn };

  void Work() override;
  std::span<const std::uint8_t> Block() const;
  void SendDownloader();
  void SendSize();
  void SendBlock();
  void AwaitReply();

  const tByteArray downloader;
  const tByteArray firmware;
  tNext next = tNext::Downloader;
  std::size_t accepted = 0;  // bytes of the firmware
  int refusals = 0;          // of the block that is on its way
  std::int64_t deadlineMs = 0;
  std::int64_t nudgeMs = 0;
};
