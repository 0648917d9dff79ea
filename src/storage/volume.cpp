#include "storage/volume.h"

#include <utility>

#include "core/text/letter_case.h"
#include "storage/block_cache.h"

namespace {

/** What tells a file from the others of its medium. */
std::pair<int, std::string> WhereIs(const tStoredFile& file) {
  return {file.place, InCapitals(file.path)};
}

void Update(tStoredFile& known, tStoredFile found) {
  if (found.size != known.size || found.time != known.time)
    BlockCache().Forget(known.fileId, 0, known.size);
  found.fileId = known.fileId;
  found.volume = known.volume;
  known = std::move(found);
}

}  // namespace

void tVolume::Reset() {
  files.clear();
  present = mounted = false;
}

bool tVolume::IdentifyMedia() {
  mediaId = GetMediaId();
  return mediaId != -1;
}

tVolumeInfo tVolume::GetInfo() {
  tVolumeInfo info;
  info.type = type;
  info.present = present;
  info.mounted = mounted;
  if (present) info.mediumId = mediaId;
  info.maxFiles = static_cast<int>(files.size());
  if (mounted) info.fileSystem = tFileSystem::Host;
  return info;
}

tStoredFile* tVolume::Find(int32_t fileId) {
  const auto found = files.find(fileId);
  return found == files.end() ? nullptr : &found->second;
}

tStoredFile& tVolume::AddFile(tStoredFile file) {
  static int32_t nextFileId = 0;  // of all drives; guarded by the file system lock
  file.fileId = nextFileId++;
  file.volume = drive;
  return files.emplace(file.fileId, std::move(file)).first->second;
}

void tVolume::Relist(std::vector<tStoredFile> found) {
  std::map<std::pair<int, std::string>, int32_t> missing;
  for (const auto& [id, file] : files) missing[WhereIs(file)] = id;
  tFiles before = std::exchange(files, {});
  for (tStoredFile& file : found) {
    const auto known = missing.extract(WhereIs(file));
    if (!known) {
      AddFile(std::move(file));
      continue;
    }
    tStoredFile& kept = files.insert(before.extract(known.mapped())).position->second;
    if (!kept.IsOpen()) Update(kept, std::move(file));
  }
  std::erase_if(before, [](const auto& file) { return !file.second.IsOpen(); });
  files.merge(before);
}
