#include "storage/map_directory_volume.h"

#include <filesystem>

#include "host/folder.h"
#include "kernel/host_wait.h"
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

int32_t tMapDirectoryVolume::GetMediaId() {
  const auto status = host::FileStatus(folder);
  if (!status) return -1;
  uint64_t id = status->number ^ status->volume << 24;
  if (use == tUse::Maps) {
    // A map that was put there shows at once.
    id ^= static_cast<uint64_t>(status->changedNs);
    if (const auto charts = host::FileStatus(ChartFolder())) {
      id += static_cast<uint64_t>(charts->changedNs);
    }
  }
  return static_cast<int32_t>((id * 0x9E3779B97F4A7C15) >> 33);
}

std::vector<host::tFolderEntry> tMapDirectoryVolume::List(const std::string& from) const {
  if (use != tUse::Stick) return host::ListFolder(from);  // as near as the program itself
  tHostWait wait;
  return host::ListFolder(from);
}

void tMapDirectoryVolume::Mount() {
  Reset();
  for (const std::string& from : {folder, ChartFolder()}) {
    for (const host::tFolderEntry& entry : List(from)) {
      if (!entry.isFolder && files.size() < kMostFiles) AddHostFile(from + '/' + entry.name);
    }
  }
  present = mounted = true;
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
  tString label = folder.substr(folder.rfind('/') + 1);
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
  tStoredFile& file = AddHostFile(path);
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
