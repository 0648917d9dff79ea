#include "dialogs/service/updates/downloader_job.h"

#include "core/checksum.h"
#include "core/little_endian.h"
#include "core/text/translate.h"
#include "dialogs/service/percent.h"
#include "n2k/eth/frames.h"
#include "nav/gps/gps.h"

namespace {

constexpr int kBootBaud = 38400;
constexpr int kFullBaud = 115200;
constexpr std::size_t kBlockBytes = 65536;
constexpr std::string_view kLead = "$$$$?";
constexpr std::uint8_t kAccepted = 'Y';
constexpr int kMostRefusals = 10;

constexpr int kStartMs = 1000;
constexpr int kReplyMs = 20000;
constexpr int kNudgeMs = 2000;
constexpr int kRestartMs = 200;

template <class T>
std::array<std::uint8_t, sizeof(T)> LowestFirst(T value) {
  std::array<std::uint8_t, sizeof(T)> bytes;
  StoreLittle(bytes.data(), value);
  return bytes;
}

}  // namespace

tDownloaderJob::tDownloaderJob(tByteArray downloader, tByteArray firmware)
    : tSerialJob(tBorrowedPort::kLinkPort, kBootBaud),
      downloader(std::move(downloader)),
      firmware(std::move(firmware)) {}

tDownloaderJob::~tDownloaderJob() {
  if (next == tNext::GpsOn) GPS().SetGpsOff(false);
}

int tDownloaderJob::Percent() const {
  return PercentOf(static_cast<std::int64_t>(accepted), std::ssize(firmware));
}

void tDownloaderJob::Work() {
  switch (next) {
    case tNext::Downloader:
      next = tNext::FullSpeed;
      return SendDownloader();
    case tNext::FullSpeed:
      if (!IsSent()) return;
      SetBaud(kFullBaud);
      next = tNext::Size;
      return Pause(kStartMs);
    case tNext::Size:
      SendSize();
      next = tNext::Reply;
      return SendBlock();
    case tNext::Reply:
      return AwaitReply();
    case tNext::GpsOff:
      GPS().SetGpsOff(true);
      next = tNext::GpsOn;
      return Pause(kRestartMs);
    case tNext::GpsOn:
      return Finish();
  }
}

void tDownloaderJob::SendDownloader() {
  tByteArray bytes{'S', 0};
  AppendBig(bytes, static_cast<std::uint32_t>(downloader.size()), 4);
  Append(bytes, downloader);
  AppendBig(bytes, 0, 4);
  Write(bytes);
}

void tDownloaderJob::SendSize() {
  Write(kLead);
  Write(LowestFirst(static_cast<std::uint32_t>(firmware.size())));
}

std::span<const std::uint8_t> tDownloaderJob::Block() const {
  return std::span(firmware).subspan(accepted, std::min(kBlockBytes, firmware.size() - accepted));
}

void tDownloaderJob::SendBlock() {
  TakeReply();
  Write(kLead);
  Write(Block());
  Write(LowestFirst(ByteSum16(Block())));
  deadlineMs = Now() + kReplyMs;
  nudgeMs = Now() + kNudgeMs;
}

void tDownloaderJob::AwaitReply() {
  const std::uint8_t reply = TakeReply();
  if (reply == 0) {
    if (Now() > deadlineMs) return Fail(Tr("Timeout sending packet"));
    if (Now() < nudgeMs) return;
    // A downloader that has lost a byte waits for one more before it answers.
    nudgeMs = Now() + kNudgeMs;
    return Write(LowestFirst(std::uint8_t{0}));
  }
  if (reply != kAccepted) {
    if (++refusals == kMostRefusals) return Fail(Tr("The device refuses the data."));
    return SendBlock();
  }
  refusals = 0;
  accepted += Block().size();
  if (accepted < firmware.size()) return SendBlock();
  next = tNext::GpsOff;
  Pause(kRestartMs);
}
