#include "storage/fat/fat_engine.h"

#include "storage/fat/fat_folder.h"

namespace {
constexpr size_t kMaxPath = 255;
constexpr std::string_view kSeparators = "\\/";
}  // namespace

tFatEngine& FatEngine() {
  static tFatEngine engine;
  return engine;
}

bool EndFatCall(tFatError error) {
  FatEngine().error = error;
  return error == kFatOk;
}

/** A path taken apart. The names point into the caller's text. */
struct tFatEngine::tPath {
  tFatNodeRef start;
  std::vector<std::string_view> names;
};

tFatDrive* tFatEngine::Mounted(int drive) {
  if (drive >= 0 && drive < kDrives && drives[size_t(drive)].Mount() == kFatOk)
    return &drives[size_t(drive)];
  error = kFatInvalidDrive;
  return nullptr;
}

tFatFile* tFatEngine::File(int handle) {
  if (handle < 0 || handle >= kOpenFiles) return nullptr;
  tFatFile& file = files[size_t(handle)];
  return file.IsOpen() ? &file : nullptr;
}

tFatError tFatEngine::Begin(std::string_view path, tPath& parts) {
  if (path.size() > kMaxPath && ToLongName(path).size() > kMaxPath) return kFatNotFound;
  int drive = currentDrive;
  if (path.size() >= 2 && path[1] == ':') {
    drive = (path[0] & ~0x20) - 'A';
    path.remove_prefix(2);
  }
  tFatDrive* mounted = Mounted(drive);
  if (!mounted) return kFatInvalidDrive;

  const bool fromRoot = !path.empty() && kSeparators.find(path[0]) != std::string_view::npos;
  const tFatNodeRef& current = currentFolders[size_t(drive)];
  parts.start = fromRoot || !current ? mounted->Root() : current;
  for (size_t at = fromRoot; at < path.size();) {
    const size_t end = std::min(path.find_first_of(kSeparators, at), path.size());
    parts.names.push_back(path.substr(at, end - at));
    at = end + 1;
  }
  return kFatOk;
}

tFatError tFatEngine::Enter(const std::string_view* names, size_t count, tFatNodeRef& node) {
  for (size_t i = 0; i < count; i++) {
    if (!node->IsFolder()) return kFatNotFound;
    if (names[i].empty() || names[i] == ".") continue;
    if (names[i] == "..") {
      if (node->IsRoot()) return kFatNotFound;
      node = node->parent;
      continue;
    }
    const auto name = ParseFatName(names[i], tWildcards::Refused);
    if (!name) return kFatNotFound;
    std::optional<tFatItem> item;
    if (const tFatError error = tFatFolder(*node).Find(*name, item)) return error;
    if (!item) return kFatNotFound;
    node = node->drive->Open(node, *item);
    if (!node) return kFatNoSpace;
  }
  return kFatOk;
}

tFatError tFatEngine::Resolve(std::string_view path, tFatNodeRef& node) {
  tPath parts;
  if (const tFatError error = Begin(path, parts)) return error;
  node = parts.start;
  return Enter(parts.names.data(), parts.names.size(), node);
}

tFatError tFatEngine::Locate(std::string_view path, tWildcards wildcards, tFatTarget& target) {
  tPath parts;
  if (const tFatError error = Begin(path, parts)) return error;
  if (parts.names.empty()) return kFatNotFound;
  tFatNodeRef folder = parts.start;
  if (const tFatError error = Enter(parts.names.data(), parts.names.size() - 1, folder))
    return error;
  if (!folder->IsFolder()) return kFatNotFound;
  target.folder = std::move(folder);
  auto name = ParseFatName(parts.names.back(), wildcards);
  if (!name) return kFatNotFound;
  target.name = std::move(*name);
  if (wildcards == tWildcards::Allowed) return kFatOk;
  return tFatFolder(*target.folder).Find(target.name, target.item);
}

void tFatEngine::DropIdle(const tFatNodeRef& node) {
  for (tFatFile& file : files) {
    if (file.IsOpen() && file.isIdle && file.node == node) file.Drop();
  }
}

bool tFatEngine::FlushDrive(int drive) {
  if (drive < 0 || drive >= kDrives || !drives[size_t(drive)].IsMounted()) return false;
  tFatDrive& flushed = drives[size_t(drive)];
  bool done = true;
  for (tFatFile& file : files) {
    if (file.IsOpen() && file.node->drive == &flushed) done &= file.Flush(now) == kFatOk;
  }
  return flushed.Flush() && done;
}

void tFatEngine::Unmount(int drive) {
  tFatDrive& dropped = drives[size_t(drive)];
  for (tFatFile& file : files) {
    if (file.IsOpen() && file.node->drive == &dropped) file.Drop();
  }
  currentFolders[size_t(drive)] = nullptr;
  dropped.Drop();
}
