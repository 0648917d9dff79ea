#include "storage/flash_proxy.h"

#include <algorithm>
#include <map>

#include "storage/file_reader.h"
#include "storage/file_system_lock.h"
#include "storage/file_writer.h"
#include "storage/flash_jobs.h"
#include "storage/flash_task.h"
#include "storage/volume_manager.h"

namespace {

constexpr int kMostWaitingPieces = 5;

/** Files that the service writes for others; guarded by the file system lock. */
std::map<int32_t, tRef<tFileWriter>> writers;

tRef<tFileWriter> WriterOf(int32_t fileId) {
  tFileSystemGuard guard;
  const auto found = writers.find(fileId);
  return found == writers.end() ? nullptr : found->second;
}

}  // namespace

// ---- drives

int tFlashProxy::GetVolumeCount() const { return tVolumeManager::kDrives; }

tVolumeInfo tFlashProxy::GetVolumeInfo(int drive) const {
  tFileSystemGuard guard;
  tVolume* volume = VolumeManager().Volume(drive);
  return volume ? volume->GetInfo() : tVolumeInfo();
}

tString tFlashProxy::GetVolumeLabel(int drive) const {
  tFileSystemGuard guard;
  tVolume* volume = VolumeManager().Volume(drive);
  return volume && volume->IsMounted() ? volume->GetLabel() : tString();
}

bool tFlashProxy::UnlockWrites(int drive, uint32_t number) const {
  tFileSystemGuard guard;
  tVolume* volume = VolumeManager().Volume(drive);
  return volume && volume->UnlockWrites(number);
}

void tFlashProxy::SetMediaCheckSuspended(bool suspended) const {
  VolumeManager().SetMediaCheckSuspended(suspended);
}

void tFlashProxy::RefreshVolumes() const { VolumeManager().RefreshCardVolumes(); }
void tFlashProxy::RefreshFile(std::string_view path) const { VolumeManager().RefreshFile(path); }

// ---- files

std::vector<tFileInfo> tFlashProxy::Files() const {
  tFileSystemGuard guard;
  std::vector<tFileInfo> files;
  for (int drive = 0; drive < tVolumeManager::kDrives; drive++) {
    for (const auto& [id, file] : VolumeManager().Volume(drive)->Files()) files.push_back(file);
  }
  return files;
}

std::vector<tFileInfo> tFlashProxy::FilesOn(int drive) const {
  std::vector<tFileInfo> files = Files();
  std::erase_if(files, [&](const tFileInfo& file) { return file.volume != drive; });
  return files;
}

int tFlashProxy::GetFileCount() const {
  tFileSystemGuard guard;
  int count = 0;
  for (int drive = 0; drive < tVolumeManager::kDrives; drive++) {
    count += static_cast<int>(VolumeManager().Volume(drive)->Files().size());
  }
  return count;
}

tFileInfo tFlashProxy::GetFileInfo(int n) const {
  tFileSystemGuard guard;
  for (int drive = 0; drive < tVolumeManager::kDrives && n >= 0; drive++) {
    const auto& files = VolumeManager().Volume(drive)->Files();
    if (n < static_cast<int>(files.size())) return std::next(files.begin(), n)->second;
    n -= static_cast<int>(files.size());
  }
  return {};
}

tFileInfo tFlashProxy::GetFileInfoById(int32_t fileId) const {
  tFileSystemGuard guard;
  tVolume* volume = VolumeManager().VolumeOf(fileId);
  return volume ? *volume->Find(fileId) : tFileInfo();
}

bool tFlashProxy::ValidateName(int drive, const tString& name) const {
  tFileSystemGuard guard;
  tVolume* volume = VolumeManager().Volume(drive);
  return volume && volume->IsLegalName(name);
}

std::vector<uint8_t> tFlashProxy::ReadFileRange(int32_t fileId, int32_t offset,
                                                int32_t count) const {
  tFileReader reader;
  if (offset < 0 || !reader.Open(fileId)) return {};
  std::vector<uint8_t> bytes(size_t(std::clamp(reader.Size() - offset, 0, std::max(count, 0))));
  reader.Seek(offset);
  reader.ReadBytes(bytes);
  if (reader.IsClosed()) return {};
  return bytes;
}

// ---- requests

tVolumeResult tFlashProxy::Run(std::function<tVolumeResult()> work) {
  const auto request = MakeRef<tFlashRequest>([work] { return static_cast<int>(work()); });
  tRef<tMessage> reply;
  if (Transact(request, tFlashReply::kCode, reply, kWaitForever) != kDone)
    return tVolumeResult::Failed;
  return static_cast<tVolumeResult>(reply->As<tFlashReply>().result);
}

tVolumeResult tFlashProxy::DeleteFile(int32_t fileId) {
  return Run([=] { return VolumeManager().DeleteFile(fileId); });
}

tVolumeResult tFlashProxy::RenameFile(int32_t fileId, const tString& name) {
  return Run([=] { return VolumeManager().RenameFile(fileId, name); });
}

tVolumeResult tFlashProxy::SetVolumeLabel(int drive, const tString& label) {
  return Run([=] { return VolumeManager().SetVolumeLabel(drive, label); });
}

tVolumeResult tFlashProxy::FormatVolume(int drive, const tString& label) {
  return Run([=] { return VolumeManager().FormatVolume(drive, label); });
}

tVolumeResult tFlashProxy::FormatBlockStore(int drive, const tString& label) {
  return Run([=] { return VolumeManager().FormatBlockStore(drive, label); });
}

// ---- news

void tFlashProxy::RegisterFileListener(int32_t tag, const tMailAddress& mailbox) const {
  VolumeManager().listeners.Add(tFlashNews::Files, tag, mailbox);
  if (VolumeManager().IsReady()) ::Post<tFlashNotice>(mailbox, tFlashNews::Files, tag, -1);
}

void tFlashProxy::UnregisterFileListener(int32_t tag, const tMailAddress& mailbox) const {
  VolumeManager().listeners.Remove(tFlashNews::Files, tag, mailbox);
}

void tFlashProxy::RegisterVolumeListener(int32_t tag, const tMailAddress& mailbox) const {
  tFileSystemGuard guard;
  VolumeManager().listeners.Add(tFlashNews::VolumeMounted, tag, mailbox);
  for (int drive = 0; drive < tVolumeManager::kDrives; drive++) {
    if (VolumeManager().Volume(drive)->IsPresent())
      ::Post<tFlashNotice>(mailbox, tFlashNews::VolumeMounted, tag, drive);
  }
}

void tFlashProxy::UnregisterVolumeListener(int32_t tag, const tMailAddress& mailbox) const {
  VolumeManager().listeners.Remove(tFlashNews::VolumeMounted, tag, mailbox);
}

void tFlashProxy::RegisterRemovalListener(int32_t tag, const tMailAddress& mailbox) const {
  VolumeManager().listeners.Add(tFlashNews::VolumeRemoved, tag, mailbox);
}

void tFlashProxy::UnregisterRemovalListener(int32_t tag, const tMailAddress& mailbox) const {
  VolumeManager().listeners.Remove(tFlashNews::VolumeRemoved, tag, mailbox);
}

// ---- a file that the service writes

tVolumeResult tFlashProxy::CreateFile(int drive, const tNewFile& file, int32_t& fileId) const {
  fileId = tFileInfo::kNoFile;
  const tVolumeInfo volume = GetVolumeInfo(drive);
  if (!volume.mounted) return tVolumeResult::NoVolume;
  if (volume.freeBytes < file.size) return tVolumeResult::Full;
  const auto writer = MakeRef<tFileWriter>();
  if (!writer) return tVolumeResult::Failed;
  const tVolumeResult result = writer->Create(drive, file);
  if (result != tVolumeResult::Done) return result;
  tFileSystemGuard guard;
  fileId = writer->FileId();
  writers[fileId] = writer;
  return result;
}

tVolumeResult tFlashProxy::WriteData(int32_t fileId, std::vector<uint8_t> bytes) {
  const auto writer = WriterOf(fileId);
  if (!writer) return tVolumeResult::NoFile;
  auto write = [writer, bytes = std::move(bytes)] {
    writer->WriteBytes(bytes);
    return writer->HasFailed() ? tVolumeResult::Failed : tVolumeResult::Done;
  };
  if (FlashJobsWaiting() >= kMostWaitingPieces) return Run(std::move(write));
  AddFlashJob(std::move(write));
  return writer->HasFailed() ? tVolumeResult::Failed : tVolumeResult::Done;
}

void tFlashProxy::FlushWriter(int32_t fileId) const {
  if (const auto writer = WriterOf(fileId)) AddFlashJob([writer] { writer->Reopen(); });
}

tVolumeResult tFlashProxy::CloseWriter(int32_t fileId) {
  return Run([=] {
    const auto writer = WriterOf(fileId);
    if (!writer) return tVolumeResult::NoFile;
    const bool done = writer->Close();
    {
      tFileSystemGuard guard;
      writers.erase(fileId);
    }
    VolumeManager().TellFilesChanged();
    return done ? tVolumeResult::Done : tVolumeResult::Failed;
  });
}
