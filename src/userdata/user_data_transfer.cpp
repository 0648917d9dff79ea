#include "userdata/user_data_transfer.h"

#include <algorithm>
#include <cctype>
#include <optional>
#include <string>

#include "storage/fat/fat_files.h"
#include "userdata/gpx_file.h"

namespace {

/** An open file of a card. */
class tCardFile {
 public:
  tCardFile(std::string_view path, std::uint32_t flags) : handle(FatOpen(path, flags)) {}
  ~tCardFile() { Close(); }
  tCardFile(const tCardFile&) = delete;
  tCardFile& operator=(const tCardFile&) = delete;

  bool IsOpen() const { return handle >= 0; }
  bool Close() { return !IsOpen() || FatClose(std::exchange(handle, -1)) == 0; }
  std::int64_t Size() {
    const std::int64_t size = FatLseek(handle, 0, tFatSeek::End);
    FatLseek(handle, 0, tFatSeek::Start);
    return size;
  }
  int Read(std::span<std::uint8_t> bytes) {
    return FatRead(handle, bytes.data(), static_cast<std::int32_t>(bytes.size()));
  }
  bool Write(std::span<const std::uint8_t> bytes) {
    const auto count = static_cast<std::int32_t>(bytes.size());
    return FatWrite(handle, bytes.data(), count) == count;
  }

 private:
  int handle;
};

bool IsFromOtherProgram(std::string_view path) {
  const std::string_view name = path.substr(path.find_last_of("\\:") + 1);
  if (name.size() <= 3) return false;
  std::string end(name.substr(name.size() - 3));
  std::ranges::transform(end, end.begin(), [](unsigned char c) { return std::tolower(c); });
  return end == "gpx" || end == "loc";
}

tLoadReport Add(tDataStorage& store, const tUserData& data, const tUserDataCount& unread) {
  const tAddedUserData added = AddUserData(store, data);
  if (added.isStorageFull) return {.result = kNoSpace};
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

bool SaveUserData(const tDataStorage& store, std::string_view path, int sections,
                  const tUserDataFileOptions& options, const tProgress& progress) {
  const tByteArray bytes = WriteUserDataFile(CopyUserData(store, sections), options, progress);
  const std::string unfinished = std::string(path) + "~";  // the old file stays until the end
  tCardFile file(unfinished, kFatWrite | kFatCreate | kFatTruncate);
  if (!file.IsOpen()) return false;
  const bool isWritten = file.Write(bytes);
  if (file.Close() && isWritten) {
    FatUnlink(path);
    if (FatRename(unfinished, path)) return true;
  }
  FatUnlink(unfinished);
  return false;
}
