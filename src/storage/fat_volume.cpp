#include "storage/fat_volume.h"

#include <algorithm>

#include "storage/block_store.h"
#include "storage/card_names.h"
#include "storage/fat/fat_files.h"
#include "storage/fat_card_files.h"
#include "storage/file_type.h"

namespace {

constexpr int kMountAttempts = 3;

bool MountFat(int drive, tSectorDevice& device) {
  for (int attempt = 0; attempt < kMountAttempts; attempt++) {
    FatAttach(drive, &device);  // forgives it what has failed
    if (FatMount(drive)) return true;
  }
  return false;
}

}  // namespace

tFatVolume::tFatVolume(int drive, std::unique_ptr<tSectorDevice> device)
    : tVolume(device->Type(), drive), device(std::move(device)) {}

tFatVolume::~tFatVolume() {
  Reset();
  FatAttach(drive, nullptr);
}

int32_t tFatVolume::GetMediaId() {
  // A card that failed is taken out and put in again, so to speak: it may be well otherwise.
  return device->GetMediaId() == mountedId && !FatHasFailed(drive) ? mountedId : -1;
}

void tFatVolume::Mount() {
  Reset();
  device->StartMedia();
  mountedId = device->GetMediaId();
  present = device->GetSectorCount() > 0;
  if (!present) return;
  if (MountFat(drive, *device)) {
    fileSystem = std::make_unique<tFatCardFiles>(drive);
  } else {
    fileSystem = tBlockStore::Mount(*device);
  }
  mounted = fileSystem != nullptr;
  Refresh();
}

void tFatVolume::Refresh() {
  if (fileSystem) Relist(fileSystem->List());
}

bool tFatVolume::Unmount() {
  files.clear();  // who still reads finds them gone
  fileSystem.reset();
  mounted = false;
  const bool done = FatRelease(drive);
  device->StopMedia();
  return done;
}

void tFatVolume::Reset() {
  tVolume::Reset();
  FatForceUnmount(drive);
  fileSystem.reset();
}

tVolumeInfo tFatVolume::GetInfo() {
  tVolumeInfo info = tVolume::GetInfo();
  info.present = present && IsMediaPresent();  // it may have been pulled just now
  info.allocationUnit = kBlockSize;
  if (present) {
    info.totalBytes = int64_t(device->GetSectorCount()) * tSectorDevice::kSectorSize;
    info.media = device->GetMediaInfo();
    info.isWriteProtected = device->IsWriteProtected();
  }
  if (fileSystem) {
    info.freeBytes = fileSystem->FreeBytes();
    info.maxFiles = fileSystem->MaxFiles();
    info.fileSystem = fileSystem->Kind();
  }
  return info;
}

tString tFatVolume::GetLabel() { return fileSystem ? fileSystem->GetLabel() : tString(); }

tVolumeResult tFatVolume::SetLabel(const tString& label) {
  if (!fileSystem) return tVolumeResult::NoVolume;
  return device->IsWriteProtected() ? tVolumeResult::ReadOnly : fileSystem->SetLabel(label);
}

tVolumeResult tFatVolume::Format(const tString& label) {
  if (!present) return tVolumeResult::NoVolume;
  if (device->IsWriteProtected()) return tVolumeResult::ReadOnly;
  const auto isChart = [](const auto& file) { return file.second.fileType == kChartFile; };
  if (std::any_of(files.begin(), files.end(), isChart)) return tVolumeResult::HasCharts;
  if (!FatIsLegalLabel(label.ToMarkupText())) return tVolumeResult::IllegalName;
  if (fileSystem) fileSystem->Erase();
  fileSystem.reset();
  tVolumeResult result = tVolumeResult::Failed;
  // Cards above 2 GB are too large for the volume that goes with a partition table.
  const auto offset = device->PartitionOffset();
  if ((!offset && FatReformat(drive)) || FatFormatDrive(drive, offset.value_or(0))) {
    FatSetDateTime(tDateTime());
    result = tFatCardFiles(drive).SetLabel(label);
  }
  Mount();
  return result;
}

tVolumeResult tFatVolume::FormatBlockStore(const tString& label) {
  if (!present) return tVolumeResult::NoVolume;
  if (device->IsWriteProtected()) return tVolumeResult::ReadOnly;
  fileSystem.reset();
  FatForceUnmount(drive);
  const bool done = tBlockStore::Format(*device, label);
  Mount();
  return done ? tVolumeResult::Done : tVolumeResult::Failed;
}

bool tFatVolume::IsLegalName(const tString& name) { return IsLegalCardName(name); }

bool tFatVolume::IsTaken(const tString& name, int32_t except) const {
  return std::any_of(files.begin(), files.end(), [&](const auto& file) {
    return file.first != except && IsSameName(file.second.name, name);
  });
}

/** Only the list of a card with a FAT may lack files: a block store has no more places. */
bool tFatVolume::MakeRoomInList() {
  if (fileSystem->Kind() != tFileSystem::Fat) return false;
  const auto least = std::find_if(files.begin(), files.end(), [](const auto& file) {
    return IsOfLeastUse(file.second.fileType) && !file.second.IsOpen();
  });
  if (least == files.end()) return false;
  files.erase(least);
  return true;
}

bool tFatVolume::MayChange(const tStoredFile& file) const {
  return file.fileType != kChartFile && !device->IsWriteProtected();
}

tVolumeResult tFatVolume::CreateFile(const tNewFile& wanted, int32_t& fileId) {
  if (!fileSystem) return tVolumeResult::NoVolume;
  if (device->IsWriteProtected()) return tVolumeResult::ReadOnly;
  const tString name = WithoutDrive(wanted.name);
  if (!IsLegalName(WithoutFolders(name))) return tVolumeResult::IllegalName;
  if (IsTaken(name)) return tVolumeResult::NameTaken;
  if (static_cast<int>(files.size()) >= fileSystem->MaxFiles() && !MakeRoomInList())
    return tVolumeResult::Full;
  tStoredFile& file = AddFile({});
  file.fileType = wanted.fileType;
  file.time = wanted.time;
  file.attributes = wanted.attributes;
  file.busy = true;
  fileId = file.fileId;
  const tVolumeResult result = fileSystem->Create(name, file);
  if (result != tVolumeResult::Done) files.erase(fileId);
  return result;
}

tVolumeResult tFatVolume::DeleteFile(tStoredFile& file) {
  if (!MayChange(file)) return tVolumeResult::ReadOnly;
  if (file.IsOpen()) return tVolumeResult::Busy;
  const tVolumeResult result = fileSystem->Delete(file);
  if (result == tVolumeResult::Done) files.erase(file.fileId);
  return result;
}

tVolumeResult tFatVolume::RenameFile(tStoredFile& file, const tString& name) {
  if (!MayChange(file)) return tVolumeResult::ReadOnly;
  if (!IsLegalName(name)) return tVolumeResult::IllegalName;
  if (IsTaken(name, file.fileId)) return tVolumeResult::NameTaken;
  if (file.busy) return tVolumeResult::Busy;
  return fileSystem->Rename(file, name);
}

bool tFatVolume::OpenForReading(tStoredFile& file) { return fileSystem->OpenForReading(file); }

void tFatVolume::CloseReading(tStoredFile& file) { fileSystem->CloseReading(file); }

bool tFatVolume::OpenForWriting(tStoredFile& file) {
  return MayChange(file) && fileSystem->OpenForWriting(file);
}

bool tFatVolume::CloseWriting(tStoredFile& file) {
  // A card that was pulled a moment ago may have seemed to take everything.
  return fileSystem->CloseWriting(file) && !IsMediaExchanged();
}

bool tFatVolume::Read(tStoredFile& file, int32_t offset, std::span<uint8_t> out) {
  return fileSystem->Read(file, offset, out);
}

bool tFatVolume::Write(tStoredFile& file, int32_t offset, std::span<const uint8_t> data) {
  return fileSystem->Write(file, offset, data);
}
