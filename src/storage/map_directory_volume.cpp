#include "storage/map_directory_volume.h"

#include <filesystem>

#include "host/folder.h"
#include "kernel/host_wait.h"
#include "storage/block_cache.h"
#include "storage/card_names.h"
#include "storage/file_type.h"

namespace {
constexpr size_t kMostFiles = 1024;
constexpr int kLongestLabel = 20;

bool Remove(const std::string& path) {
  tHostWait wait;
  std::error_code error;
  return std::filesystem::remove(path, error);
}
}  // namespace

tMapDirectoryVolume::tMapDirectoryVolume(int drive, std::string folder, tUse use)
    : tHostFileVolume(VolumeTypeMapDirectory, drive), folder(std::move(folder)), use(use) {}

std::string tMapDirectoryVolume::ChartFolder() const {
  return host::HostPath(folder + "/Thalasso/Charts");
}

/** A number that is another one after files came to the folders or left them. */
uint64_t tMapDirectoryVolume::LastChange() const {
  uint64_t change = 0;
  for (const std::string& path : {folder, ChartFolder()}) {
    if (const auto status = host::FileStatus(path))
      change += static_cast<uint64_t>(status->changedNs);
  }
  return change;
}

/** A number that is another one after something was written into a file, too. */
uint64_t tMapDirectoryVolume::ContentId() const {
  uint64_t id = LastChange();
  for (const std::string& path : {folder, ChartFolder()}) {
    for (const host::tFolderEntry& entry : List(path))
      id = id * 31 + static_cast<uint64_t>(entry.size ^ entry.changed << 32);
  }
  return id;
}

int32_t tMapDirectoryVolume::GetMediaId() {
  const auto status = host::FileStatus(folder);
  if (!status) return -1;
  uint64_t id = status->number ^ status->volume << 24;
  // What is known of a map is read anew, as also when it was read while it was still being copied.
  if (use == tUse::Maps) id ^= ContentId();
  return static_cast<int32_t>((id * 0x9E3779B97F4A7C15) >> 33);
}

bool tMapDirectoryVolume::IsOutOfDate() {
  if (use != tUse::Stick) return false;
  tHostWait wait;
  return LastChange() != listedChange;
}

std::vector<host::tFolderEntry> tMapDirectoryVolume::List(const std::string& from) const {
  if (use != tUse::Stick) return host::ListFolder(from);  // as near as the program itself
  tHostWait wait;
  return host::ListFolder(from);
}

void tMapDirectoryVolume::Mount() {
  Reset();
  present = mounted = true;
  Refresh();
}

void tMapDirectoryVolume::Refresh() {
  if (!mounted) return;
  // Another file may bear the name of a known one by now.
  CloseFile();
  for (const auto& [id, file] : files) BlockCache().Forget(id, 0, file.size);
  listedChange = LastChange();
  std::vector<tStoredFile> found;
  for (const std::string& from : {folder, ChartFolder()}) {
    for (const host::tFolderEntry& entry : List(from)) {
      if (!entry.isFolder && !IsNoteOfAMac(entry.name) && found.size() < kMostFiles)
        found.push_back(Describe(from + '/' + entry.name));
    }
  }
  Relist(std::move(found));
}

tVolumeInfo tMapDirectoryVolume::GetInfo() {
  tVolumeInfo info = tVolume::GetInfo();
  info.allocationUnit = 512;
  info.maxFiles = kMostFiles;
  std::error_code error;
  if (use == tUse::Stick) {
    tHostWait wait;
    const auto space = std::filesystem::space(folder, error);
    if (!error) {
      info.totalBytes = static_cast<int64_t>(space.capacity);
      info.freeBytes = static_cast<int64_t>(space.available);
    }
  }
  return info;
}

tString tMapDirectoryVolume::GetLabel() {
  if (use == tUse::Maps) return "Map directory";
  // However many slashes its name ends in.
  tString label = std::filesystem::path(folder + '/').parent_path().filename().string();
  label.Truncate(kLongestLabel);
  return label;
}

bool tMapDirectoryVolume::IsLegalName(const tString& name) { return IsLegalCardName(name); }

tVolumeResult tMapDirectoryVolume::CreateFile(const tNewFile& wanted, int32_t& fileId) {
  if (use != tUse::Stick || !mounted) return tVolumeResult::NoVolume;
  const tString name = WithoutFolders(wanted.name);
  if (!IsLegalName(name)) return tVolumeResult::IllegalName;
  if (files.size() >= kMostFiles) return tVolumeResult::Full;
  std::string path = folder;
  if (wanted.fileType == kChartFile) {
    path = ChartFolder();
    tHostWait wait;
    std::error_code ignored;  // without the folder there will be no file either
    std::filesystem::create_directories(path, ignored);
  }
  path += '/' + name.ToUtf8();
  if (host::FileStatus(path)) return tVolumeResult::NameTaken;
  tStoredFile& file = AddFile(Describe(path));
  file.busy = true;
  fileId = file.fileId;
  if (FileOf(file).IsOpen()) return tVolumeResult::Done;
  files.erase(fileId);
  return tVolumeResult::Failed;
}

tVolumeResult tMapDirectoryVolume::DeleteFile(tStoredFile& file) {
  if (use != tUse::Stick) return tVolumeResult::ReadOnly;
  if (file.IsOpen()) return tVolumeResult::Busy;
  if (!Remove(file.path)) return tVolumeResult::Failed;
  files.erase(file.fileId);
  return tVolumeResult::Done;
}

bool tMapDirectoryVolume::OpenForWriting(tStoredFile& file) {
  CloseFile();  // it may be open for reading alone
  return use == tUse::Stick && host::tFile(file.path, host::tFile::tAccess::Write).IsOpen();
}
