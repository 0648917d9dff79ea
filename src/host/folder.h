#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace host {

struct tFolderEntry {
  std::string name;
  bool isFolder = false;
  int64_t size = 0;     // bytes; 0 for a folder
  int64_t changed = 0;  // seconds since 1970, UTC
};

/** What a folder of the PC holds, by name; empty when it cannot be read. */
std::vector<tFolderEntry> ListFolder(const std::string& path);

/** The path of the PC for a path of the instrument: '\' becomes '/', and each part takes the letter
 *  case of what is there. Parts that don't exist stay as written, so the path also serves to create
 *  a file. */
std::string HostPath(std::string_view path);

}  // namespace host
