#include "map/database/at5/run_reader.h"

namespace {
constexpr std::int32_t kLongestKeptRun = 128 << 10;
constexpr std::int32_t kMostKeptBytes = 1 << 20;
}  // namespace

tAT5Reader& tAT5RunReader::FileOf(const tAT5Library& library) {
  const auto [file, isNew] = files.try_emplace(library.fileId);
  if (isNew) library.OpenReader(file->second);
  return file->second;
}

void tAT5RunReader::Open(const tAT5Library& library, const tAT5Run& run, tAT5Reader& in) {
  in.version = library.version;
  if (run.length <= kLongestKeptRun) {
    if (keptBytes > kMostKeptBytes) ForgetBytes();
    tRefArray<std::uint8_t>& bytes = kept[{library.fileId, run.position, run.length}];
    if (!bytes) {
      tAT5Reader& file = FileOf(library);
      file.SeekTo(run.position);
      bytes = file.Bytes(run.length, tAT5Reader::kSlack);
      keptBytes += run.length;
    }
    if (bytes) return in.OpenStretch(bytes, run.length, run.position);
  }
  library.OpenReader(in);
  in.EndAt(run.position + run.length);
  in.SeekTo(run.position);
}

void tAT5RunReader::ForgetBytes() {
  kept.clear();
  keptBytes = 0;
}

void tAT5RunReader::CloseFiles() {
  ForgetBytes();
  files.clear();
}
