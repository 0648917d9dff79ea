#include "storage/host_file_volume.h"

#include <algorithm>
#include <optional>

#include "kernel/host_wait.h"
#include "storage/card_names.h"
#include "storage/file_type.h"

void tHostFileVolume::Reset() {
  tVolume::Reset();
  CloseFile();
}

void tHostFileVolume::CloseFile() {
  open.Close();
  openId = tFileInfo::kNoFile;
}

tStoredFile tHostFileVolume::Describe(const std::string& path) {
  tStoredFile file;
  file.path = path;
  file.name = NameFromPc(path.substr(path.rfind('/') + 1));
  file.fileType = GetFileTypeOfName(path);
  OpenForReading(file);
  return file;
}

bool tHostFileVolume::OpenForReading(tStoredFile& file) {
  constexpr int64_t kNsPerSecond = 1'000'000'000, kFrom1970To2000 = 946'684'800;
  const auto status = host::FileStatus(file.path);
  if (!status) return false;
  file.time = static_cast<int32_t>(
      std::max<int64_t>(status->changedNs / kNsPerSecond - kFrom1970To2000, 0));
  file.size = static_cast<int32_t>(std::min<int64_t>(status->size, tFileInfo::kLongest));
  return true;
}

host::tFile& tHostFileVolume::FileOf(const tStoredFile& file) {
  using tAccess = host::tFile::tAccess;
  if (openId == file.fileId) return open;
  std::optional<tHostWait> wait;
  if (file.busy) wait.emplace();  // a new file has to be entered in its folder
  open = host::tFile(file.path, file.busy ? tAccess::Create : tAccess::Read);
  wait.reset();
  openId = file.fileId;
  return open;
}

bool tHostFileVolume::Read(tStoredFile& file, int32_t offset, std::span<uint8_t> out) {
  const size_t inFile = std::min(out.size(), static_cast<size_t>(file.size - offset));
  const host::tFile& from = FileOf(file);
  return from.IsOpen() && ReadAside(from, offset, out.data(), inFile) == inFile;
}

bool tHostFileVolume::Write(tStoredFile& file, int32_t offset, std::span<const uint8_t> data) {
  host::tFile& to = FileOf(file);
  tHostWait wait;
  return to.WriteAt(offset, data.data(), data.size());
}

bool tHostFileVolume::CloseWriting(tStoredFile& file) {
  host::tFile& written = FileOf(file);
  tHostWait wait;
  const bool done = written.Sync();
  CloseFile();
  return done;
}
