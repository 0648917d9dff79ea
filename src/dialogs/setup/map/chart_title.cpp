#include "dialogs/setup/map/chart_title.h"

#include <algorithm>
#include <string>

#include "core/little_endian.h"
#include "map/chart/open_chart.h"
#include "storage/file_reader.h"

namespace {

/** Empty unless all of them lie inside the file. */
std::string BytesAt(tFileReader& file, std::int64_t position, int count) {
  if (position + count > file.Size()) return {};
  std::string bytes(count, '\0');
  file.Seek(static_cast<std::int32_t>(position));
  file.ReadBytes({reinterpret_cast<std::uint8_t*>(bytes.data()), bytes.size()});
  return file.IsClosed() ? std::string() : bytes;
}

/** 0 outside the file. */
template <class T>
T NumberAt(tFileReader& file, std::int64_t position) {
  const std::string bytes = BytesAt(file, position, sizeof(T));
  return bytes.empty() ? 0 : LoadLittle<T>(reinterpret_cast<const std::uint8_t*>(bytes.data()));
}

std::string Nv2Title(tFileReader& file) {
  constexpr int kShortestBlock = 58, kTitleAt = 34, kLength = 20;
  const std::int64_t block = NumberAt<std::uint32_t>(file, 0);
  if (NumberAt<std::uint16_t>(file, block) < kShortestBlock) return {};
  return BytesAt(file, block + kTitleAt, kLength);
}

std::string LegacyTitle(tFileReader& file) {
  constexpr int kTooShort = 512, kTitleTag = 0xF00D, kLongestTitle = 80, kMostRecords = 1000;
  if (file.Size() <= kTooShort) return {};
  std::int64_t record = 0;
  for (int n = 0; n < kMostRecords; ++n) {
    const int tag = NumberAt<std::uint16_t>(file, record);
    const int length = NumberAt<std::uint16_t>(file, record + 2);
    if (length == 0) break;
    if (tag == kTitleTag) return BytesAt(file, record + 4, std::min(length, kLongestTitle));
    record += 4 + length;
  }
  return {};
}

bool IsControl(unsigned char letter) { return letter < 32 || letter == 127; }

}  // namespace

tString ChartTitle(tFileReader& file, const tString& fileName) {
  tString name = fileName;
  name.ToLower();
  std::string title = name.FindString("nv2") >= 0 ? Nv2Title(file) : LegacyTitle(file);
  title.erase(title.find_last_not_of(std::string_view(" \0", 2)) + 1);
  const bool isUsable = !title.empty() && std::ranges::none_of(title.substr(0, 2), IsControl);
  return isUsable ? FromChartText(title) : fileName;
}
