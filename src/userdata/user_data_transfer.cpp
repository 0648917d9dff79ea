#include "userdata/user_data_transfer.h"

#include <algorithm>
#include <cctype>
#include <string>

#include "userdata/card_file.h"
#include "userdata/gpx_file.h"

namespace {

bool IsFromOtherProgram(std::string_view path) {
  const std::string_view name = path.substr(path.find_last_of("\\:") + 1);
  if (name.size() <= 3) return false;
  std::string end(name.substr(name.size() - 3));
  std::ranges::transform(end, end.begin(), [](unsigned char c) { return std::tolower(c); });
  return end == "gpx" || end == "loc";
}

tLoadReport Add(tDataStorage& store, const tUserData& data, const tUserDataCount& unread) {
  const tAddedUserData added = AddUserData(store, data);
  if (added.result != kStored) {
    return {.result = added.result == kStorageFull ? kNoSpace : kLoadFailed};
  }
  return {.result = kLoaded, .leftOut = added.leftOut + unread};
}

}  // namespace

tLoadReport LoadUserData(tDataStorage& store, std::string_view path, const tProgress& progress) {
  tCardFile file(path, kFatRead);
  if (!file.IsOpen()) return {.result = kFileNotFound};
  const std::int64_t size = file.Size();
  if (IsFromOtherProgram(path)) {
    tUserData data;
    tUserDataCount unread;
    const tLoadResult result =
        ReadGpxFile([&](auto bytes) { return file.Read(bytes); }, size, data, unread, progress);
    return result == kLoaded ? Add(store, data, unread) : tLoadReport{.result = result};
  }
  constexpr std::int64_t kLongest = 64 << 20;  // ten times what the store can hold
  if (size < 0 || size > kLongest) return {.result = kFileDamaged};
  tByteArray bytes(static_cast<std::size_t>(size));
  if (file.Read(bytes) != size) return {.result = kFileDamaged};
  return LoadUserData(store, bytes, progress);
}

tLoadReport LoadUserData(tDataStorage& store, std::span<const std::uint8_t> file,
                         const tProgress& progress) {
  tUserData data;
  const tLoadResult result = ReadUserDataFile(file, data, progress);
  return result == kLoaded ? Add(store, data, {}) : tLoadReport{.result = result};
}

tVolumeResult SaveUserData(const tDataStorage& store, std::string_view path, int sections,
                           const tUserDataFileOptions& options, const tProgress& progress) {
  const tByteArray bytes = WriteUserDataFile(CopyUserData(store, sections), options, progress);
  return ReplaceCardFile(path, bytes, tDateTime(options.local));
}
