#include "dialogs/service/updates/send_software.h"

#include "core/text/translate.h"
#include "dialogs/service/files/drives.h"
#include "dialogs/service/trade_knowledge.h"
#include "dialogs/service/updates/bus_update.h"
#include "dialogs/service/updates/bus_update_screen.h"
#include "dialogs/service/updates/downloader_job.h"
#include "dialogs/service/updates/file_sender.h"
#include "dialogs/service/updates/packet_job.h"
#include "dialogs/service/updates/serial_update_screen.h"
#include "storage/card_names.h"
#include "storage/file_type.h"
#include "storage/flash_proxy.h"
#include "ui/toolkit/notices.h"

namespace {

std::string LowerName(const tFileInfo& file) {
  tString name = WithoutFolders(file.name);
  name.ToLower();
  return name.ToUtf8();
}

/** Nothing, and the user is told, unless it is all there and of a size that can be sent. */
std::optional<tByteArray> Load(tWindow& opener, const tFileInfo& file, int most, int least = 0) {
  auto bytes = ReadFileInOnePiece(file.fileId, most);
  if (bytes && std::ssize(*bytes) >= least) return bytes;
  ShowError(opener, Tr("Error loading file."));
  return std::nullopt;
}

void SendToGpsChip(tWindow& opener, const tFileInfo& file) {
  constexpr int kShortestDownloader = 100;
  const std::vector<tFileInfo> files = tFlashProxy().FilesOn(file.volume);
  const auto found = std::ranges::find_if(files, [](auto& other) {
    return IsSameName(WithoutFolders(other.name), kGpsDownloaderFile);
  });
  if (found == files.end() || found->size < kShortestDownloader) {
    return ShowError(opener, Tr("%s not found", {kGpsDownloaderFile}));
  }
  auto downloader = Load(opener, *found, INT32_MAX);
  auto firmware = downloader ? Load(opener, file, INT32_MAX) : std::nullopt;
  if (!firmware) return;
  RunSerialUpdate(opener,
                  std::make_unique<tDownloaderJob>(std::move(*downloader), std::move(*firmware)));
}

void SendInOnePiece(tWindow& opener, const tFileInfo& file, const tSoftwareMark& mark) {
  if (const auto bytes = Load(opener, file, tPcHeader::kLongestPayload)) {
    SendFrameInBackground(opener, MakePcFrame(kPcImage, *bytes, mark.kind, mark.product));
  }
}

}  // namespace

bool IsForGpsModule(const tFileInfo& file) {
  return LowerName(file).find(kGpsFirmwareFile) != std::string::npos;
}

void SendToBusDevices(tWindow& opener, const tFileInfo& file) {
  if (auto bytes = Load(opener, file, tBusUpdate::kLargestFile, tBusUpdate::kHeaderBytes)) {
    RunBusUpdate(opener, std::make_shared<const tByteArray>(std::move(*bytes)));
  }
}

void SendSoftware(tWindow& opener, const tFileInfo& file) {
  // One that is named after a model goes out both ways, for whichever the other display takes.
  if (file.fileType == kDisplayUpdateFile) {
    auto bytes = Load(opener, file, tPacketJob::kLargestImage);
    if (!bytes) return;
    RunSerialUpdate(opener, std::make_unique<tPacketJob>(tPacketJob::kDisplay, std::move(*bytes)));
  }
  const std::string name = LowerName(file);
  if (name == kGpsFirmwareFile) return SendToGpsChip(opener, file);
  if (file.fileType == kDeviceUpdateFile) return SendToBusDevices(opener, file);
  for (const tSoftwareMark& mark : kSoftwareMarks) {
    if (name.starts_with(mark.prefix)) return SendInOnePiece(opener, file, mark);
  }
}
