// links: dialogs_setup
#include "dialogs/setup/map/chart_title.h"

#include "fuzz/fuzz.h"
#include "storage/file_reader.h"

namespace {

using namespace std::string_literals;

tString TitleOf(std::string_view bytes, const char* name) {
  const tRefArray<std::uint8_t> copy(static_cast<int>(bytes.size()));
  std::ranges::copy(bytes, copy.Get());
  tFileReader file;
  file.OpenMemory(copy, static_cast<std::int32_t>(bytes.size()));
  return ChartTitle(file, name);
}

const std::string kNv2 = "\4\0\0\0\x3A\0"s + std::string(32, '\0') + "Sound and Bay       ";
const std::string kRest(600, '\0');
const std::string kLegacy = "\1\xF0\2\0xx\x0D\xF0\5\0Sound"s + kRest;

TEST(ChartTitle, IsTheFileNameUnlessTheHeaderHasAGoodOne) {
  const struct {
    std::string bytes;
    const char *name, *title;
  } cases[] = {
      {kNv2, "A.NV2", "Sound and Bay"},
      {kNv2.substr(0, kNv2.size() - 1), "cut.nv2", "cut.nv2"},
      {"\xFF\xFF\xFF\xFF" + kNv2.substr(4), "beyond.nv2", "beyond.nv2"},
      {kLegacy, "a.nav", "Sound"},
      {"\1\xF0\0\0"s + kLegacy, "empty record.nav", "empty record.nav"},
      {"\x0D\xF0\3\0S\1d"s + kRest, "control.nav", "control.nav"},
  };
  for (const auto& c : cases) EXPECT_EQ(TitleOf(c.bytes, c.name), c.title);
}

bool FuzzChartTitle(std::span<const std::uint8_t> bytes) {
  const std::string text(bytes.begin(), bytes.end());
  return !TitleOf(text, "a.nv2").IsEmpty() && !TitleOf(text, "a.nav").IsEmpty();
}

}  // namespace

FUZZ(FuzzChartTitle, {kNv2, kLegacy})
