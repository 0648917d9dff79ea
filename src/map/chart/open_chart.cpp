#include "map/chart/open_chart.h"

#include <algorithm>
#include <functional>
#include <vector>

#include "storage/file_reader.h"
#include "storage/file_type.h"
#include "storage/flash_proxy.h"

namespace {

tMutex gMutex(tLockRank::ChartEngine);
int gNesting = 0;
tFileInfo gInfo;
tFileReader gReader;
std::unique_ptr<chart::tChartFile> gFile;

/** Opens the file only when the engine lacks a page of it. */
class tDriveSource : public chart::tChartSource {
 public:
  tDriveSource(const tFileInfo& info, tFileReader& reader) : info(info), reader(reader) {}

  std::uint32_t Size() const override { return info.size; }

  bool Read(std::uint32_t position, std::span<std::uint8_t> out) override {
    if (reader.IsClosed() && !reader.Open(info.fileId, false)) return false;
    reader.Seek(static_cast<std::int32_t>(position));
    reader.ReadBytes(out);
    return !reader.IsClosed() && reader.Size() == info.size &&
           std::cmp_equal(reader.Position(), position + out.size());
  }

 private:
  const tFileInfo info;
  tFileReader& reader;
};

chart::tFormat FormatOf(tString name) {
  name.ToLower();
  return name.FindString("nv2", 1) > 0 ? chart::tFormat::Nv2 : chart::tFormat::Legacy;
}

/** Null when the file is no sound chart. */
std::unique_ptr<chart::tChartFile> OpenChart(const tFileInfo& info, tFileReader& reader) {
  return chart::tChartFile::Open(std::make_unique<tDriveSource>(info, reader), FormatOf(info.name));
}

bool IsSound(const tFileInfo& info) {
  tFileReader reader;
  return OpenChart(info, reader) != nullptr;
}

}  // namespace

tString ChartNameOf(const tFileInfo& file) {
  if (file.fileId == tFileInfo::kNoFile) return {};
  return tString(tUnit(static_cast<char>('A' + file.volume))) + ":\\" + file.name;
}

std::vector<tFileInfo> ChartFiles() {
  const auto worth = [](const tFileInfo& file) { return std::pair(IsSound(file), file.time); };
  std::vector<tFileInfo> charts;
  for (const tFileInfo& file : tFlashProxy().Files()) {
    if (file.fileType != kChartFile || file.busy) continue;
    const auto other = std::ranges::find_if(charts, [&](const tFileInfo& chart) {
      return chart.volume == file.volume && chart.name == file.name;
    });
    if (other == charts.end()) {
      charts.push_back(file);
    } else if (worth(file) > worth(*other)) {
      *other = file;
    }
  }
  return charts;
}

tFileInfo FindChartFile(const tString& name) {
  const bool hasDrive = name.FindString(":\\") == 1;
  const tString bareName = hasDrive ? name.Mid(3, name.Length() - 1) : name;
  const std::vector<tFileInfo> charts = ChartFiles();
  const std::function<bool(const tFileInfo&)> wishes[] = {
      [&](const tFileInfo& file) { return ChartNameOf(file) == name; },
      [&](const tFileInfo& file) { return file.name == bareName; },
      [](const tFileInfo&) { return true; },
  };
  for (const auto& isWished : wishes) {
    const auto found = std::ranges::find_if(
        charts, [&](const tFileInfo& file) { return isWished(file) && IsSound(file); });
    if (found != charts.end()) return *found;
  }
  return {};
}

tOpenChart::tOpenChart() : lock(gMutex) { ++gNesting; }

tOpenChart::~tOpenChart() {
  if (--gNesting == 0) gReader.Close();
}

chart::tChartFile* tOpenChart::File() const { return gFile.get(); }

std::int32_t tOpenChart::Id() const { return gInfo.fileId; }

const chart::tObjectTables* tOpenChart::TablesOf(std::int32_t id) const {
  return gFile && id == Id() ? gFile->Tables() : nullptr;
}

void tOpenChart::Choose(const tString& name) {
  Close();
  gInfo = FindChartFile(name);
  if (gInfo.fileId != tFileInfo::kNoFile) gFile = OpenChart(gInfo, gReader);
}

void tOpenChart::Close() {
  gFile.reset();
  gReader.Close();
  gInfo = {};
}

tString FromChartText(std::string_view latin1) {
  tString text;
  for (const char letter : latin1) text += tUnit(letter);
  return text;
}

tString TitleFromChartText(std::string_view latin1) {
  tString text = FromChartText(latin1);
  text.ToTitleCase();
  return text;
}
