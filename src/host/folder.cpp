#include "host/folder.h"

#include <strings.h>
#include <sys/stat.h>

#include <algorithm>
#include <filesystem>

#include "host/file.h"

namespace host {
namespace {

/** The name in `folder` that differs from `name` in letter case alone, else `name`. */
std::string NameOnDisk(const std::string& folder, const std::string& name) {
  std::error_code error;
  for (std::filesystem::directory_iterator entry(folder.empty() ? "." : folder, error), end;
       !error && entry != end; entry.increment(error)) {
    std::string found = entry->path().filename().string();
    if (strcasecmp(found.c_str(), name.c_str()) == 0) return found;
  }
  return name;
}

}  // namespace

std::vector<tFolderEntry> ListFolder(const std::string& path) {
  std::vector<tFolderEntry> entries;
  std::error_code error;
  for (std::filesystem::directory_iterator entry(path, error), end; !error && entry != end;
       entry.increment(error)) {
    struct stat status;
    if (stat(entry->path().c_str(), &status) != 0) continue;
    const bool isFolder = S_ISDIR(status.st_mode);
    entries.push_back({entry->path().filename().string(), isFolder, isFolder ? 0 : status.st_size,
                       status.st_mtim.tv_sec});
  }
  std::sort(entries.begin(), entries.end(),
            [](const tFolderEntry& a, const tFolderEntry& b) { return a.name < b.name; });
  return entries;
}

std::string HostPath(std::string_view path) {
  std::string wanted(path);
  std::replace(wanted.begin(), wanted.end(), '\\', '/');
  if (FileStatus(wanted)) return wanted;

  std::string found;
  for (size_t at = 0; at < wanted.size();) {
    if (wanted[at] == '/') {
      found += wanted[at++];
      continue;
    }
    const size_t end = std::min(wanted.find('/', at), wanted.size());
    const std::string name = wanted.substr(at, end - at);
    found += FileStatus(found + name) ? name : NameOnDisk(found, name);
    at = end;
  }
  return found;
}

}  // namespace host
