#include "storage/fat_card_files.h"

#include <algorithm>

#include "core/text/letter_case.h"
#include "storage/card_names.h"
#include "storage/fat/fat_files.h"
#include "storage/fat/fat_idle.h"
#include "storage/file_type.h"

namespace {

/** Others need files, too: the file system has 20 for everybody. */
constexpr size_t kMostOpenFiles = 10;
constexpr size_t kMostFolders = 1024;

/** What lies here is for the instrument, not for lists of the user's files. */
constexpr std::string_view kOwnFolders[] = {"Skins", "GPSData"};

/** The 11 characters of a label lie in a record as a file's name does. */
std::string LabelOf(const tFindData& found) {
  std::string label = std::string(found.name) + found.extension;
  return label.substr(0, label.find_last_not_of(' ') + 1);
}

int32_t SizeOf(uint32_t bytes) {
  return static_cast<int32_t>(std::min<uint32_t>(bytes, tFileInfo::kLongest));
}

tStoredFile Describe(const std::string& path, const tFindData& found) {
  tStoredFile file;
  file.path = path;
  file.name = ShownCardName(path);
  file.fileType = GetFileTypeOfName(path);
  file.size = SizeOf(found.size);
  file.attributes = found.attributes;
  file.time = SecondsOf(found.written);
  return file;
}

tVolumeResult ResultOf(tFatError error) {
  switch (error) {
    case kFatNoSpace:
      return tVolumeResult::Full;
    case kFatExists:
      return tVolumeResult::NameTaken;
    case kFatAccessRefused:
      return tVolumeResult::ReadOnly;
    default:
      return tVolumeResult::Failed;
  }
}

}  // namespace

bool ReadFatHandle(int handle, int32_t offset, std::span<uint8_t> out) {
  if (FatLseek(handle, offset, tFatSeek::Start) != offset) return false;
  const int32_t read = FatRead(handle, out.data(), static_cast<int32_t>(out.size()));
  if (read < 0) return false;
  std::fill(out.begin() + read, out.end(), uint8_t(0));
  return true;
}

tFatCardFiles::~tFatCardFiles() {
  for (const tOpenFile& file : open) FatClose(file.handle);
}

int64_t tFatCardFiles::FreeBytes() { return FatFreeSpace(drive); }

struct tFatCardFiles::tScan {
  std::vector<tStoredFile> useful, others;
  /** Those found so far, level by level: the user's own files seldom lie deep, his music does. A
   *  damaged card may have folders that lie in each other. */
  std::vector<std::string> folders;
  int itemsLeft = 200'000;
};

std::vector<tStoredFile> tFatCardFiles::List() {
  // A path may lead to another file by now.
  for (const tOpenFile& file : std::vector(open)) {
    if (!file.writing) Close(file.fileId);
  }
  tScan scan;
  scan.folders = {root};
  label.clear();
  for (size_t i = 0; i < scan.folders.size(); ++i) Scan(std::string(scan.folders[i]), scan);
  const size_t room = static_cast<size_t>(MaxFiles()) - scan.useful.size();
  scan.others.resize(std::min(scan.others.size(), room));
  std::ranges::move(scan.others, std::back_inserter(scan.useful));
  return std::move(scan.useful);
}

void tFatCardFiles::Scan(const std::string& folder, tScan& scan) {
  const bool isChartFolder = IsSameInAnyCase(folder, root + "Thalasso\\Charts\\");
  tFindData item;
  for (bool more = FatFindFirst(item, folder + "*.*"); more && scan.itemsLeft-- > 0;
       more = FatFindNext(item)) {
    const std::string name = FoundName(item);
    if (item.attributes & kFatLabel) {
      label = LabelOf(item);
    } else if (item.attributes & kFatHidden || IsNoteOfAMac(name)) {
      continue;
    } else if (item.attributes & kFatFolder) {
      const bool isOwn =
          std::find(std::begin(kOwnFolders), std::end(kOwnFolders), name) != std::end(kOwnFolders);
      if (name[0] != '.' && !isOwn && scan.folders.size() < kMostFolders)
        scan.folders.push_back(folder + name + '\\');
    } else if (const int type = GetFileTypeOfName(name); !isChartFolder || type == kChartFile) {
      auto& files = IsOfLeastUse(type) ? scan.others : scan.useful;
      if (static_cast<int>(files.size()) < MaxFiles())
        files.push_back(Describe(folder + name, item));
    }
  }
  FatFindClose(item);
}

tString tFatCardFiles::GetLabel() {
  tString shown = tString::FromMarkupText(label);
  shown.ToTitleCase();
  return shown;
}

tVolumeResult tFatCardFiles::SetLabel(const tString& newLabel) {
  const std::string text = newLabel.ToMarkupText();
  if (!FatSetLabel(drive, text)) {
    return FatGetErrno() == kFatNotFound ? tVolumeResult::IllegalName : tVolumeResult::Failed;
  }
  label = text.substr(0, 11);
  return tVolumeResult::Done;
}

int tFatCardFiles::HandleOf(const tStoredFile& file) {
  const auto known = std::find_if(open.begin(), open.end(),
                                  [&](const tOpenFile& o) { return o.fileId == file.fileId; });
  if (known != open.end()) {
    std::rotate(known, known + 1, open.end());
    if (open.back().writing || FatSetIdle(open.back().handle, false)) return open.back().handle;
    Close(file.fileId);  // the file was replaced while nobody read it
  }
  if (open.size() >= kMostOpenFiles) {
    const auto oldest =
        std::find_if(open.begin(), open.end(), [](const tOpenFile& o) { return !o.writing; });
    if (oldest != open.end()) Close(oldest->fileId);
  }
  const int handle = FatOpen(file.path, kFatRead);
  if (handle >= 0) open.push_back({file.fileId, handle, false});
  return handle;
}

bool tFatCardFiles::Close(int32_t fileId) {
  const auto found = std::find_if(open.begin(), open.end(),
                                  [&](const tOpenFile& o) { return o.fileId == fileId; });
  if (found == open.end()) return true;
  const int handle = found->handle;
  open.erase(found);
  return FatClose(handle) == 0;
}

tVolumeResult tFatCardFiles::Create(const tString& name, tStoredFile& file) {
  if (file.fileType == kChartFile) {
    FatMkdir(root + "Thalasso");
    FatMkdir(root + "Thalasso\\Charts");
    file.path = root + "Thalasso\\Charts\\" + WithoutFolders(name).ToUtf8();
  } else {
    file.path = root + name.ToUtf8();
  }
  file.name = ShownCardName(file.path);
  FatSetDateTime(tDateTime(file.time));
  const int handle = FatOpen(file.path, kFatReadWrite | kFatCreate | kFatExclusive);
  if (handle < 0) return ResultOf(FatGetErrno());
  if (file.attributes) FatSetAttributes(file.path, static_cast<uint8_t>(file.attributes));
  open.push_back({file.fileId, handle, true});
  return tVolumeResult::Done;
}

tVolumeResult tFatCardFiles::Delete(const tStoredFile& file) {
  Close(file.fileId);
  if (FatIsOpen(file.path)) return tVolumeResult::Busy;
  return FatUnlink(file.path) ? tVolumeResult::Done : ResultOf(FatGetErrno());
}

tVolumeResult tFatCardFiles::Rename(tStoredFile& file, const tString& name) {
  const std::string path = file.path.substr(0, file.path.rfind('\\') + 1) + name.ToUtf8();
  if (IsSameInAnyCase(file.path, path)) return tVolumeResult::Done;  // cases don't count there
  // Who reads it opens it again; who writes it knows it by its name.
  Close(file.fileId);
  if (FatIsOpen(file.path)) return tVolumeResult::Busy;
  if (!FatRename(file.path, path)) return ResultOf(FatGetErrno());
  file.path = path;
  file.name = ShownCardName(path);
  return tVolumeResult::Done;
}

bool tFatCardFiles::OpenForReading(tStoredFile& file) {
  tFatStat status;
  if (FatStat(file.path, status) != 0) return false;
  file.size = SizeOf(status.size);
  file.time = SecondsOf(status.written);
  return true;
}

void tFatCardFiles::CloseReading(tStoredFile& file) {
  // It stays open, since finding a place in a long file anew takes a walk through the FAT.
  for (const tOpenFile& kept : open) {
    if (kept.fileId == file.fileId && !kept.writing) FatSetIdle(kept.handle, true);
  }
}

bool tFatCardFiles::OpenForWriting(tStoredFile& file) {
  Close(file.fileId);
  const int handle = FatOpen(file.path, kFatReadWrite);
  if (handle >= 0) open.push_back({file.fileId, handle, true});
  return handle >= 0;
}

bool tFatCardFiles::CloseWriting(tStoredFile& file) { return Close(file.fileId); }

bool tFatCardFiles::Read(const tStoredFile& file, int32_t offset, std::span<uint8_t> out) {
  return ReadFatHandle(HandleOf(file), offset, out);
}

bool tFatCardFiles::Write(tStoredFile& file, int32_t offset, std::span<const uint8_t> data) {
  const int handle = HandleOf(file);
  const auto size = static_cast<int32_t>(data.size());
  return handle >= 0 && FatLseek(handle, offset, tFatSeek::Start) == offset &&
         FatWrite(handle, data.data(), size) == size;
}
